/*
 * Keeps the player's times on the device and brings them to the server one at a time. Add writes
 * the run and the record into the unsynced folders and queues the board. OnFrame takes a board
 * from the queue, Upload waits for the answer, and Finish or Delay settles it: the files move to
 * the cached folders, the time is marked as declined, or it is tried again later. Answers may come
 * after a newer time or another account has taken over, so the number of a time and the folder of
 * its account are compared first. The free functions at the end share one Uploader service.
 */
#include "game/simulation/HighscoreManager.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "game/backend/BoardId.h"
#include "game/backend/GamePaths.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/api/Highscores.h"
#include "game/economy/Wallet.h"
#include "game/foundation/FileUtil.h"
#include "game/foundation/PathUtil.h"
#include "game/foundation/TimeUtil.h"
#include "game/simulation/ReplayFinish.h"

#include <algorithm>
#include <cmath>
#include <map>

using Engine::Promise;
using Quorvex::Net::ResponseStatus;
using Utils::Path;

namespace ZarvoNet::HighscoreManager {
namespace {

using API::Qrux::SetHighscore;

constexpr double secondsBetweenSyncAttempts = 5;
// Serves twice: as the first pause of a single refused time, and as the wait of the whole queue
// after a WEBREQUEST_ERROR.
constexpr double secondsBetweenRetries = 8;
constexpr double longestPause = 3600;  // for a time that the server refuses again and again
constexpr std::string_view offersSyncedKey = "OffersSyncedTimes";  // in the preferences

// A time that the server does not have lies in other folders than the one that it tells. That is without a
// run where another device has ridden it.
Path RecordPath(const std::string& boardId, bool isSynced) {
    return (isSynced ? GamePaths::cachedHighscores() : GamePaths::unsyncedHighscores())
        .WithFileName(Utils::PathUtil::FileNameOf(boardId) + ".qrux");
}
Path ReplayPath(const std::string& boardId, bool isSynced) {
    return (isSynced ? GamePaths::cachedReplays() : GamePaths::persistentReplays())
        .WithFileName(Utils::PathUtil::FileNameOf(boardId) + ".replay");
}

// None for a run that is missing, damaged or does not reach the finish.
std::optional<Replay> ReadRun(const Path& path) {
    if (!path.Exists()) return {};
    try {
        Replay run(path.ReadData(), 0);
        if (IsFinishTrue(run)) return run;
    } catch (const std::exception& error) {
        Engine::Log::Warning("A run cannot be read: " + std::string(error.what()));
    }
    return {};
}

bool IsSameTime(double a, double b) {
    // Times pass through float and double on their way, so they are not compared exactly. 62.344
    // and 62.35 count as the same, 62.34 and 62.36 do not.
    constexpr double tolerance = 0.01;  // seconds
    return std::abs(a - b) <= tolerance;
}

std::optional<LocalHighscore> ReadRecord(const Path& path) {
    if (!path.Exists()) return {};
    try {
        return Engine::Json::Read<LocalHighscore>(path.ReadData());
    } catch (const std::exception& error) {
        Engine::Log::Warning("A highscore cannot be read: " + std::string(error.what()));
        return {};
    }
}

bool IsTimeOf(const Replay& run, const LocalHighscore& score) {
    return IsSameTime(run.header.finishTime, score.highscore.time);
}

// The time that the server tells, if it was ridden on this device.
std::optional<LocalHighscore> ReadOwnSynced(const std::string& boardId) {
    const auto score = ReadRecord(RecordPath(boardId, true));
    const auto run = ReadRun(ReplayPath(boardId, true));
    // The record alone proves nothing, since Finish also stores times there that the server told
    // and that have no run here.
    return score && run && IsTimeOf(*run, *score) ? score : std::nullopt;
}

bool Replaces(const LocalHighscore& score, const Qrux::Highscore& old) {
    const int order = score.highscore.CompareTo(old);
    // An order of 0 passes only with both flags set, so equalling the old time with
    // overwriteSlowerScore alone changes nothing.
    return (order < 0 && score.overwriteSlowerScore) || (order > 0 && score.overwriteFasterScore) ||
           (score.overwriteSlowerScore && score.overwriteFasterScore);
}

// Whom times are offered to: the player's account on a server, until that starts anew. Then it may have other
// tracks, or have lost times.
std::string Audience() {
    const auto& account = Engine::Service<GlobalSettings>().credential;
    // Account p7 on server run r2 gives p7@r2. A decline stored under that stops matching as soon
    // as either part changes, and the time is offered again.
    return (account ? account->userId : "") + '@' + Engine::Service<Qrux::Wallet>().serverRun;
}
bool IsDeclined(const LocalHighscore& score) {
    return score.declinedBy == Audience();
}

SetHighscore::Request MakeRequest(const LocalHighscore& score) {
    const bool isGlobal = score.boardSettings == BoardSettings::GlobalOnly;
    // Chosen once for the level and the overall id, so that both go to the same kinds of boards.
    const auto boardsOf = isGlobal ? Qrux::BoardId::GetGlobalBoardId : Qrux::BoardId::GetAllBoardIds;
    SetHighscore::Request request{.boardIds = boardsOf(score.highscore.levelId),
                                  .overallSumIds = score.overallSumIds,
                                  .time = static_cast<double>(score.highscore.time),
                                  .overwriteSlowerScore = score.overwriteSlowerScore,
                                  .overwriteFasterScore = score.overwriteFasterScore};
    // One flag for each board, so boardIds must be filled before.
    if (score.boardSettings == BoardSettings::AllBoardsRanked)
        request.rankedBoards.emplace(request.boardIds.size(), true);
    if (score.overallId) request.overallIds = boardsOf(*score.overallId);
    return request;
}

// Keeps the times that the server does not have, and offers them to it one after the other.
class Uploader : public Engine::Component {
public:
    Promise<> Add(LocalHighscore score, std::string replay, Listener listener);
    std::optional<LocalHighscore> FindLocal(const std::string& boardId);
    void KeepPossible(const std::string& boardId, const std::function<bool(const Replay&)>& isPossible);
    void SyncNow();
    void TellAllAgain();

    void OnFrame() override;

    struct Unsynced {
        LocalHighscore score;
        int number = 0;  // tells two times on one board apart
        // Is not saved with the score, so a restart begins with the short pause again.
        double pause = secondsBetweenRetries;
        double nextTry = 0;
    };
    std::map<std::string, Unsynced>& unsynced();
    std::map<std::string, Listener> listeners;  // by board, as above

private:
    struct Outcome {
        std::optional<double> bestTime;
        bool hasTakenRun = false;
    };

    Promise<> Upload(Unsynced upload);
    Promise<Outcome> Send(const LocalHighscore& score);
    void Finish(const Unsynced& upload, const Outcome& outcome);
    void Delay(const Unsynced& upload, const Engine::Failure& failure);
    static void Decline(LocalHighscore& score);
    std::optional<LocalHighscore> FindBest(const std::string& boardId,
                                           const std::optional<LocalHighscore>& synced);
    void Forget(const std::string& boardId, bool isSynced);
    void OfferSynced();
    bool Correct(const std::string& boardId);
    double now() const { return Engine::Application::Current().clock.unscaledTime; }

    std::filesystem::path folder;  // of the account whose times these are
    std::map<std::string, Unsynced> scores;
    std::vector<std::string> scoresToSync;  // the last one goes first
    // The first flag tells that the synced times have been queued, the second that the offer of
    // one failed without a refusal. Both start anew with another account.
    bool hasOfferedSynced = false, hasMissedOffer = false;
    int lastNumber = 0;
    bool isUploadingScore = false;
    double lastSyncTime = -secondsBetweenSyncAttempts;
    double lastFailureTime = -secondsBetweenRetries;
};

// Reads them when somebody else has signed in. The files tell their boards: names of files are no ids.
std::map<std::string, Uploader::Unsynced>& Uploader::unsynced() {
    const auto current = GamePaths::unsyncedHighscores().unsafePath();
    // The folder serves as the key of the cache: a call after a change of account replaces the
    // whole map and ends references into it. Finish and Delay read scores directly, so the account
    // cannot change under them after Upload has compared it.
    if (folder == current) return scores;
    folder = current;
    scores.clear();
    scoresToSync.clear();
    hasOfferedSynced = hasMissedOffer = false;
    // The numbers go on counting across accounts, so an upload that began earlier cannot be taken
    // for a time read here.
    for (const Path& file : Utils::FileUtil::FilesIn(folder))
        if (file.filename->ends_with(".qrux"))
            if (const auto score = ReadRecord(file))
                scores[score->highscore.levelId] = {*score, ++lastNumber};
    return scores;
}

std::optional<LocalHighscore> Uploader::FindLocal(const std::string& boardId) {
    return FindBest(boardId, ReadRecord(RecordPath(boardId, true)));
}

std::optional<LocalHighscore> Uploader::FindBest(const std::string& boardId,
                                                 const std::optional<LocalHighscore>& synced) {
    const auto found = unsynced().find(boardId);
    if (found == unsynced().end()) return synced;
    const LocalHighscore& mine = found->second.score;
    // When both are equal, the unsynced one is returned.
    return synced && synced->highscore < mine.highscore ? synced : mine;
}

void Uploader::KeepPossible(const std::string& boardId,
                            const std::function<bool(const Replay&)>& isPossible) {
    for (const bool isSynced : {false, true}) {
        const Path path = ReplayPath(boardId, isSynced);
        const auto run = ReadRun(path);
        // Without a readable run there is nothing to judge, and the record stays.
        if (!run || isPossible(*run)) continue;
        const auto synced = isSynced ? ReadRecord(RecordPath(boardId, true)) : std::nullopt;
        // With a run of 62.5 and a cached record of 60.0, the record is not of this run. So only
        // the run goes, and the 60.0 remains known.
        if (synced && !IsTimeOf(*run, *synced))
            Utils::FileUtil::SafeDeleteFile(path);  // another device has been faster since
        else
            Forget(boardId, isSynced);
    }
}

void Uploader::Forget(const std::string& boardId, bool isSynced) {
    // The id is needed for the paths after the erase, so callers must not pass a reference to the
    // levelId inside the entry.
    if (!isSynced) unsynced().erase(boardId);
    Utils::FileUtil::SafeDeleteFile(ReplayPath(boardId, isSynced));
    Utils::FileUtil::SafeDeleteFile(RecordPath(boardId, isSynced));
}

Promise<> Uploader::Add(LocalHighscore score, std::string replay, Listener listener) {
    const std::string boardId = score.highscore.levelId;
    // Set before the time is compared, so the listener also hears of an older time on this board
    // that is still waiting.
    listeners[boardId] = std::move(listener);
    // Only the server can tell whether it still has the time of another device. So such a time holds back
    // none from here.
    const auto old = FindBest(boardId, ReadOwnSynced(boardId));
    if (old && !Replaces(score, old->highscore)) co_return;
    score.lastUpdated = Utils::TimeUtil::serverTime().ticks;
    // The new number makes the answer to an upload of the former time count for nothing.
    unsynced()[boardId] = {score, ++lastNumber};
    scoresToSync.push_back(boardId);
    // The saving of the run begins before that of the record, which is the order that Correct can
    // mend. The promise of Add waits for the run; without a replay it has nothing to wait for.
    auto saved = Promise<>::Resolved();
    if (!replay.empty()) saved = Utils::FileUtil::SaveFile(ReplayPath(boardId, false), std::move(replay));
    Utils::FileUtil::SaveJsonFile(RecordPath(boardId, false), score);
    co_await saved;
}

void Uploader::SyncNow() {
    // Filling the queue only when it is empty and nothing is on its way keeps this from queuing a
    // waiting board again.
    const bool isBusy = isUploadingScore || !scoresToSync.empty();
    if (!Engine::Service<GlobalSettings>().isSyncingAllowed() || isBusy) return;
    // Declined times stay in the map and on disk, and are passed over until Audience changes.
    for (const auto& [boardId, waiting] : unsynced())
        if (now() >= waiting.nextTry && !IsDeclined(waiting.score)) scoresToSync.push_back(boardId);
    if (Engine::Application::Current().preferences.Has(offersSyncedKey)) OfferSynced();
}

void Uploader::TellAllAgain() {
    auto& preferences = Engine::Application::Current().preferences;
    preferences.SetInt(offersSyncedKey, 1);
    preferences.Save();
    hasOfferedSynced = hasMissedOffer = false;
}

// The server asks for the runs of those that it lacks. Nothing changes here, whatever it answers.
void Uploader::OfferSynced() {
    // SyncNow gets here only with no upload running and with a queue that was empty when it began.
    // So the first call queues the synced times, and the next one finds them all dealt with and
    // can drop the preference.
    if (std::exchange(hasOfferedSynced, true)) {
        if (hasMissedOffer) return;  // the next start of the game offers them again
        auto& preferences = Engine::Application::Current().preferences;
        preferences.Remove(offersSyncedKey);
        preferences.Save();
        return;
    }
    // A record without a run is left out, since there would be nothing to send if the server asked
    // for it.
    for (const Path& file : Utils::FileUtil::FilesIn(GamePaths::cachedHighscores().dir))
        if (const auto score = ReadRecord(file); score && ReplayPath(score->highscore.levelId, true).Exists())
            scoresToSync.push_back(score->highscore.levelId);
}

void Uploader::OnFrame() {
    // Called for its effect: it notices a change of account even while nobody is logged in.
    unsynced();
    const GlobalSettings& settings = Engine::Service<GlobalSettings>();
    if (!settings.isSyncingAllowed() || !settings.isLoggedIn()) return;
    if (now() > lastSyncTime + secondsBetweenSyncAttempts) {
        lastSyncTime = now();
        SyncNow();
    }
    if (isUploadingScore || scoresToSync.empty() || now() <= lastFailureTime + secondsBetweenRetries) return;
    const std::string boardId = scoresToSync.back();
    scoresToSync.pop_back();
    // An unsynced time goes before the synced one of its board, and a board that has lost both
    // since it was queued drops out. A synced one is sent with number 0, which no kept time has,
    // as they count from 1.
    if (const auto next = unsynced().find(boardId); next != unsynced().end())
        Upload(next->second);
    else if (const auto synced = ReadRecord(RecordPath(boardId, true)))
        Upload({*synced});
}

// Takes a copy, because the entry in the map may be replaced or erased while the answer is
// awaited.
Promise<> Uploader::Upload(Unsynced upload) {
    const auto account = folder;
    isUploadingScore = true;
    const auto sent = Send(upload.score);
    std::optional<Outcome> outcome;
    Engine::Failure failure;
    try {
        outcome = co_await sent;
    } catch (const Engine::Rejection& rejection) {
        failure = rejection.failure;
    }
    // Cleared after success and failure alike, and before the account is compared. If it stayed
    // set, OnFrame would start no further upload.
    isUploadingScore = false;
    if (account != folder) co_return;  // its account will offer it again
    outcome ? Finish(upload, *outcome) : Delay(upload, failure);
}

Promise<Uploader::Outcome> Uploader::Send(const LocalHighscore& score) {
    // There are two ways to succeed: wantsRun resolves this at once when the answer has no
    // uploadUrl, and Done resolves it after the run has been sent.
    const Engine::Deferred<Outcome> deferred;
    const auto wantsRun = [deferred](const SetHighscore::Response& answer) {
        if (answer.uploadUrl.empty()) deferred.Resolve({answer.bestTime, false});
        return !answer.uploadUrl.empty();
    };
    const std::string& boardId = score.highscore.levelId;
    const auto loadRun = [this, boardId] {
        // The request has already told the old time, so after a correction the run must not follow
        // it.
        if (Correct(boardId)) return Promise<std::vector<ZNFile>>::Rejected("Its run has another time");
        const Path path = ReplayPath(boardId, !scores.contains(boardId));
        return Utils::FileUtil::LoadFile(*this, path).Then([](const std::string& run) {
            return std::vector<ZNFile>{{"blob", run}};
        });
    };
    SetHighscore::SendRequest(*this, MakeRequest(score), wantsRun, loadRun)
        .Done([deferred](const SetHighscore::Response& answer) {
            deferred.Resolve({answer.bestTime, true});
        })
        .Fail([deferred](const Engine::Failure& failure) { deferred.Reject(failure); });
    return deferred.promise();
}

void Uploader::Finish(const Unsynced& upload, const Outcome& outcome) {
    const std::string& boardId = upload.score.highscore.levelId;
    const auto current = scores.find(boardId);
    if (current != scores.end()) {
        if (current->second.number != upload.number) return;  // a newer one waits, and so does its listener
        LocalHighscore synced = upload.score;
        const double told = outcome.bestTime.value_or(0);
        // The server has this time if it took the run, or if its best one is the same, as when an
        // earlier answer got lost. Without a bestTime, told is 0 and matches no real time.
        if (outcome.hasTakenRun || IsSameTime(told, synced.highscore.time)) {
            scores.erase(current);
            Utils::FileUtil::SafeMoveFile(ReplayPath(boardId, false), ReplayPath(boardId, true));
            Utils::FileUtil::SafeDeleteFile(RecordPath(boardId, false));
            Utils::FileUtil::SaveJsonFile(RecordPath(boardId, true), synced);
        } else {
            Decline(current->second.score);  // the run stays: the better one may be of another track
            // If 61.2 was offered and 59.8 is told, the cached record becomes 59.8 and its old run
            // goes, as it belongs to another time. FindBest then returns 59.8, while the 61.2
            // stays declined among the unsynced.
            if (told > 0) {
                synced.highscore.time = static_cast<float>(told);
                synced.lastUpdated = Utils::TimeUtil::serverTime().ticks;
                Utils::FileUtil::SafeDeleteFile(ReplayPath(boardId, true));
                Utils::FileUtil::SaveJsonFile(RecordPath(boardId, true), synced);
            }
        }
    }
    // Taken out of the map before the call, so it is called once and may add a new listener for
    // the same board.
    if (const auto listener = listeners.extract(boardId); listener && listener.mapped())
        listener.mapped()(outcome.bestTime);
}

// A time counts only with the run that proves it. The program may have ended when it had saved a new run and
// not yet its time, or the run is damaged: then the run tells the time, and without one another time may take
// its place. Returns whether anything was wrong.
bool Uploader::Correct(const std::string& boardId) {
    const auto found = scores.find(boardId);
    // Synced times have no entry here and are sent as they are.
    if (found == scores.end()) return false;
    LocalHighscore& score = found->second.score;
    const std::optional<Replay> run = ReadRun(ReplayPath(boardId, false));
    if (run && IsTimeOf(*run, score)) return false;
    if (run) {
        // The entry keeps its number, so Delay still recognises it and sets its pause before the
        // corrected time is offered.
        score.highscore.time = run->header.finishTime;
        Utils::FileUtil::SaveJsonFile(RecordPath(boardId, false), score);
    } else {
        // Erases the entry, so found and score must not be used after this.
        Forget(boardId, false);
    }
    return true;
}

void Uploader::Delay(const Unsynced& upload, const Engine::Failure& failure) {
    Engine::Log::Warning("Highscore failed to upload: " + failure.message);
    const std::string& boardId = upload.score.highscore.levelId;
    // A copy is called, so the listener may remove itself meanwhile. It stays registered and will
    // hear of a later success.
    if (const Listener listener = listeners[boardId]) listener({});
    const auto* answer = failure.As<RequestFailure>();
    const auto refused = scores.find(boardId);
    // This holds up every board, not just this one: OnFrame sends nothing for 8 seconds. The board
    // goes to the end of the queue, which is where the next one is taken from.
    if (answer && answer->status == ResponseStatus::WEBREQUEST_ERROR) {
        lastFailureTime = now();
        scoresToSync.push_back(boardId);
    } else if (refused == scores.end()) {
        // A synced time has no entry to pause. The flag keeps the preference, so that the offer is
        // repeated after a restart.
        hasMissedOffer |= answer && !answer->isRefusal();
    } else if (refused->second.number != upload.number) {
        // A newer one waits.
    } else if (answer && answer->status == ResponseStatus::WRONG_PARAMETERS) {
        Decline(refused->second.score);  // nobody can have ridden this on the track that the server has
    } else {
        // Asking again will hardly help, so it is done less and less often.
        refused->second.nextTry = now() + refused->second.pause;
        // A time refused at second 100 is tried again from 108 on, and the next pause is 16. The
        // pauses double up to 2048 and then stay at 3600.
        refused->second.pause = std::min(2 * refused->second.pause, longestPause);
    }
}

// Expects a score from the unsynced ones, as it writes to their folder. Saving the mark keeps the
// time from being offered again after a restart.
void Uploader::Decline(LocalHighscore& score) {
    score.declinedBy = Audience();
    Utils::FileUtil::SaveJsonFile(RecordPath(score.highscore.levelId, false), score);
}

Uploader& uploader() {
    return Engine::Service<Uploader>();
}

}  // namespace

// Without a replay, Add gets an empty string and writes only the record.
Promise<> AddHighscore(LocalHighscore score, const Replay* replay, Listener listener) {
    return uploader().Add(std::move(score), replay ? replay->Serialize() : "", std::move(listener));
}

void KeepPossible(const std::string& boardId, const std::function<bool(const Replay&)>& isPossible) {
    uploader().KeepPossible(boardId, isPossible);
}

void RemoveHighscoreUpdateListener(const std::string& boardId) {
    // An upload on its way goes on without it.
    uploader().listeners.erase(boardId);
}

Promise<LocalHighscore> LoadLocalHighscore(const std::string& boardId) {
    const auto score = uploader().FindLocal(boardId);
    return score ? Promise<LocalHighscore>::Resolved(*score) : Promise<LocalHighscore>::Rejected("");
}

Promise<std::shared_ptr<Replay>> LoadLocalRun(Engine::Component& listener, std::string boardId) {
    std::shared_ptr<Replay> best;
    // Each folder has its own try, so a failure in one does not hide the run in the other. The
    // times in the runs decide, not the records, and the unsynced run wins a tie.
    for (const bool isSynced : {false, true}) {
        const Path path = ReplayPath(boardId, isSynced);
        try {
            const std::string bytes = co_await Utils::FileUtil::LoadFile(listener, path);
            auto run = std::make_shared<Replay>(bytes, 0.0f);
            const bool isBetter = !best || run->header.finishTime < best->header.finishTime;
            if (isBetter && IsFinishTrue(*run)) best = std::move(run);
        } catch (const std::exception& error) {
            // A missing file is ordinary here, as a board may have a run in just one of the
            // folders, so it gets no warning.
            if (path.Exists()) Engine::Log::Warning("A run cannot be read: " + std::string(error.what()));
        }
    }
    if (!best) throw Engine::Rejection("This device has no run of the player there");
    co_return best;
}

bool HasLocalHighscore(const std::string& boardId) {
    return uploader().FindLocal(boardId).has_value();
}

bool HasUnsyncedScore(const std::string& boardId) {
    const auto& unsynced = uploader().unsynced();
    const auto found = unsynced.find(boardId);
    // A declined time does not count as waiting, although its files are still in the unsynced
    // folders.
    return found != unsynced.end() && !IsDeclined(found->second.score);
}

void SyncNow() {
    uploader().SyncNow();
}

void TellAllAgain() {
    uploader().TellAllAgain();
}

Promise<LeaderboardRank> GetRank(const std::string& /*boardId*/, LeaderboardFilter filter) {
    return Promise<LeaderboardRank>::Rejected(filter == LeaderboardFilter::Friends
                                                  ? "Rank on friend leaderboard has not been implemented yet."
                                                  : "Ranks not yet implemented");
}

}  // namespace ZarvoNet::HighscoreManager
