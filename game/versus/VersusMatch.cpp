#include "game/versus/VersusMatch.h"

#include "engine/core/Application.h"
#include "game/backend/GamePaths.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Accounts.h"
#include "game/backend/records/Stats.h"
#include "game/economy/records/Versus.h"
#include "game/foundation/FileUtil.h"
#include "game/foundation/PathUtil.h"
#include "game/foundation/RandomExt.h"
#include "game/foundation/TimeUtil.h"

#include <utility>

using namespace Engine;
using namespace ZarvoNet::API::Qrux::Versus;
using namespace Utils::FileUtil;
using ZarvoNet::AskWithin;
using ZarvoNet::Outcome;
using ZarvoNet::Qrux::UserData::Stats;
using ZarvoNet::Qrux::UserData::Versus;

namespace {

// In seconds
constexpr double patience = 8;         // with an answer
constexpr double uploadPatience = 20;  // with one to a run
constexpr double retryPause = 2;
constexpr double firstPoll = 4, nextPoll = 3;

constexpr int mostTries = 4;

Utils::Path UnsentRunPath(const Challenge& challenge) {
    return GamePaths::persistentReplays().WithFileName(Utils::PathUtil::FileNameOf("versus " + challenge.id) +
                                                       ".replay");
}

// Whether the server does not want to hear of the match. One that does not know the player may know him again
// later.
bool IsRefused(const auto& outcome) {
    using Status = Quorvex::Net::ResponseStatus;
    return outcome.isRefused() &&
           outcome.failure.template As<ZarvoNet::RequestFailure>()->status != Status::INVALID_CREDENTIALS;
}

// Other kinds of matches answer the same.
Outcome<VersusMatch::Result> AsResult(const auto& outcome) {
    Outcome<VersusMatch::Result> result{.failure = outcome.failure};
    if (!outcome) return result;
    result.answer.emplace();
    result.answer->myChallenge = outcome->myChallenge;
    result.answer->opponentChallenge = outcome->opponentChallenge;
    result.answer->raceCount = outcome->raceCount;
    return result;
}

}  // namespace

VersusMatch& VersusMatch::FromRecord(SceneObject& object) {
    const Versus& record = UserDataManager::Get<Versus>().data;
    VersusMatch* match = nullptr;
    if (record.isRacingBot && record.currentBotChallenge) {
        auto& botMatch = object.Add<BotMatch>();
        botMatch.bot = *record.currentBotChallenge;
        match = &botMatch;
    } else {
        match = &object.Add<PlayerMatch>();
    }
    match->challenge = record.currentChallenge.value_or(Challenge());
    match->opponentChallenge = record.currentOpponentChallenge.value_or(Challenge());
    match->clock.seconds = match->challenge.challengeSeconds;
    match->clock.Start((Utils::TimeUtil::serverTime() - record.timerStartedDate).totalSeconds());
    match->isRiddenElsewhere =
        !record.ridingDevice.empty() && record.ridingDevice != RandomExt::DeviceIdentifier();
    return *match;
}

std::optional<double> VersusMatch::opponentSecondsLeft() const {
    if (!opponentDeadline) return {};
    return std::max(*opponentDeadline - Application::Current().clock.realTime(), 0.0);
}

Promise<> VersusMatch::Play() {
    FollowOpponent();
    if (sendsRuns()) SendRuns();
    if (isAway && isRiddenElsewhere) WaitForOtherDevice();
    co_await Until([this] { return isOver(); });
    co_await Decide();
    const std::string lastBlobKey = opponentChallenge.blobKey;
    if (isAway || lastBlobKey.empty() || lastBlobKey == shownBlobKey) co_return;
    const Run lastRun = co_await FetchRun(lastBlobKey);
    Show(lastRun, lastBlobKey);
}

// The opponent can do nothing about it any more.
bool VersusMatch::hasWon() const {
    return opponentChallenge.isCompleted() && challenge.CompareTo(opponentChallenge) < 0;
}

// All runs are ridden and sent.
bool VersusMatch::isOver() const {
    const bool isRidden = isRiding || (isAway && isRiddenElsewhere);
    return hasGivenUp || (timeLeft() <= 0 && !isRidden && unsentRun.empty() && !isSending);
}

// It may have been switched off.
Promise<> VersusMatch::WaitForOtherDevice() {
    while (isRiddenElsewhere) {
        co_await UnscaledSeconds(nextPoll);
        const auto poll = AskWithin<PollChallenge>(*this, patience, {.challengeId = challenge.id});
        const auto polled = co_await poll;
        if (polled) challenge = polled->challenge;
        TellRecord();
        isRiddenElsewhere =
            !IsRefused(polled) && !challenge.isCompleted() && clock.used() < clock.seconds + longestLastRun;
    }
}

Promise<> VersusMatch::Decide() {
    if (hasGivenUp) {  // what he has ridden does not count, however late the server hears of it
        challenge.finishTime.reset();
        TellRecord();
        SafeDeleteFile(UnsentRunPath(challenge));
    }
    int refusals = 0;
    while (!isDecided) {
        const auto asked = AskForResult();
        const auto result = co_await asked;
        isConnected = result || IsRefused(result);
        if (result) {
            refusals = 0;
            challenge = result->myChallenge;
            isDecided = challenge.status == Challenge::Status::Rewarded;
            if (isDecided) {
                opponentChallenge = result->opponentChallenge;
                raceCount = result->raceCount;
            } else if (!opponentDeadline) {
                opponentDeadline = Application::Current().clock.realTime() +
                                   static_cast<double>(result->secondsToFinishLastRace);
            }
            TellRecord();
        } else if (IsRefused(result) && ++refusals == mostTries) {
            throw Rejection(result.failure);
        }
        if (!isDecided) co_await UnscaledSeconds(retryPause);
    }
}

void VersusMatch::TellRecord() const {
    Versus& record = UserDataManager::Get<Versus>().data;
    if (record.currentChallengeId != challenge.id) return;
    record.currentChallenge = challenge;
    record.currentOpponentChallenge = opponentChallenge;
}

// --- The player's runs

void VersusMatch::TakeRun(const Replay& run) {
    const auto distance = static_cast<double>(run.header.distanceTraveled);
    const auto time = static_cast<double>(run.header.finishTime);
    const bool isBetter = run.header.didFinish
                              ? !challenge.finishTime || time < *challenge.finishTime
                              : !challenge.finishTime && distance > challenge.distance.value_or(0);
    challenge.distance = std::max(challenge.distance.value_or(0), distance);
    challenge.secondsUsed = static_cast<float>(clock.used());
    if (!isBetter) return;
    if (run.header.didFinish) challenge.finishTime = time;
    if (sendsRuns()) {
        unsentRun = run.Serialize();
        SaveFile(UnsentRunPath(challenge), unsentRun);
    }
    TellRecord();
    UserDataManager::Get<Versus>().Save();
}

// The player may have left before his last run was sent. After the next start of the game only that run tells
// what he has reached.
Promise<> VersusMatch::FindUnsentRun() {
    const auto file = LoadFile(*this, UnsentRunPath(challenge));
    const std::vector looked{file};
    isSending = true;
    co_await AllSettled(looked);
    isSending = false;
    if (!file.isResolved() || !unsentRun.empty()) co_return;
    try {
        TakeRun(Replay(file.value(), startLinePosition));
        unsentRun = file.value();
    } catch (const std::exception& error) {
        Log::Warning("The player's last run cannot be read: " + std::string(error.what()));
        SafeDeleteFile(UnsentRunPath(challenge));
    }
}

// A better run that comes meanwhile is sent next; one that could not be sent has to make way for it.
Promise<> VersusMatch::SendRuns() {
    const auto found = FindUnsentRun();
    co_await found;
    const auto isOpen = [this] { return !isDecided && !hasGivenUp; };
    int refusals = 0;
    while (isOpen()) {
        co_await Until([&] { return !unsentRun.empty() || !isOpen(); });
        if (!isOpen()) co_return;
        isSending = true;
        const std::string run = std::exchange(unsentRun, {});
        const auto sending = Send(run);
        const auto sent = co_await sending;
        isConnected = sent || IsRefused(sent);
        refusals = IsRefused(sent) ? refusals + 1 : 0;
        if (!sent && unsentRun.empty() && refusals < mostTries) {
            unsentRun = run;
            isSending = false;
            co_await UnscaledSeconds(retryPause);
        }
        isSending = false;
        if (unsentRun.empty()) SafeDeleteFile(UnsentRunPath(challenge));
    }
}

Promise<Outcome<Nothing>> VersusMatch::Send(std::string run) {
    UpdateChallenge::Request request;
    request.SetChallenge(challenge);
    return ZarvoNet::WithinSeconds(*this, uploadPatience, [&](Component& host) {
        const Deferred<Nothing> sent;
        const auto wantsRun = [sent](const UpdateChallenge::Response& answer) {
            if (!answer.improvedScore) sent.Resolve();
            return answer.improvedScore;
        };
        const std::vector<ZarvoNet::ZNFile> files{{"blob", std::move(run)}};
        const auto upload = UpdateChallenge::SendRequest(host, request, wantsRun, [files] {
            return Promise<std::vector<ZarvoNet::ZNFile>>::Resolved(files);
        });
        upload.Done([sent] { sent.Resolve(); });
        upload.Fail([sent](const Failure& failure) { sent.Reject(failure); });
        return sent.promise();
    });
}

// --- The opponent's runs

Promise<VersusMatch::Run> VersusMatch::FetchRun(std::string blobKey) {
    for (int i = 0; i < mostTries; ++i) {
        if (i > 0) co_await UnscaledSeconds(retryPause);
        const auto request = AskWithin<ZarvoNet::API::GetBlob>(*this, patience, {.blobKey = blobKey});
        const auto file = co_await request;
        if (!file) continue;
        try {
            const auto run = std::make_shared<Replay>(file->data, startLinePosition);
            if (!run->snapshots.empty()) co_return run;
        } catch (const std::exception& error) {
            Log::Warning("A run of the opponent cannot be read: " + std::string(error.what()));
        }
    }
    co_return nullptr;
}

void VersusMatch::Show(const Run& run, const std::string& blobKey) {
    shownBlobKey = blobKey;
    if (run) opponentRun = run;
}

Promise<> PlayerMatch::FollowOpponent() {
    for (double pause = isResumed || isAway ? 0 : firstPoll; !isDecided; pause = nextPoll) {
        co_await UnscaledSeconds(pause);
        const auto poll = AskWithin<PollChallenge>(*this, patience, {.challengeId = opponentChallenge.id});
        const auto polled = co_await poll;
        if (!polled || isDecided) continue;
        const std::string blobKey = polled->challenge.blobKey;
        if (!isAway && !blobKey.empty() && blobKey != shownBlobKey) {
            const Run run = co_await FetchRun(blobKey);
            if (isDecided) co_return;
            Show(run, blobKey);
        }
        opponentChallenge = polled->challenge;
        // While there is time, only he is decided about who gives up.
        hasOpponentGivenUp |= opponentChallenge.status == Challenge::Status::Rewarded && clock.left() > 0;
        TellRecord();
    }
}

Promise<Outcome<VersusMatch::Result>> PlayerMatch::AskForResult() {
    return AskWithin<FinishChallenge>(
        *this, patience, {.challengeId = challenge.id, .opponentChallengeId = opponentChallenge.id});
}

Promise<> BotMatch::FollowOpponent() {
    if (isAway) co_return;
    double end = 0;  // of a run, in seconds after the match has begun
    for (size_t i = isResumed ? bot.numReplays() - 1 : 0; i < bot.numReplays(); ++i) {
        const std::string blobKey = bot.blobKeys[i];
        const Run run = co_await FetchRun(blobKey);
        if (run && !isResumed) end += static_cast<double>(run->recordingLength());
        co_await Until([&] { return isDecided || clock.used() > end; });
        if (isDecided) co_return;
        if (!run || !run->header.didFinish) continue;
        Show(run, blobKey);
        opponentChallenge.blobKey = blobKey;
        opponentChallenge.finishTime = static_cast<double>(run->header.finishTime);
        TellRecord();
    }
}

Promise<Outcome<VersusMatch::Result>> BotMatch::AskForResult() {
    const auto asked =
        AskWithin<FinishBotChallenge>(*this, patience, {.challengeId = challenge.id, .botId = bot.id});
    const auto answer = co_await asked;
    co_return AsResult(answer);
}

Promise<> LessonMatch::FollowOpponent() {
    constexpr double pause = 4.5;  // seconds between the two
    double end = 0;
    for (size_t i = 2; i-- > 0;) {
        end += static_cast<double>(runs[i]->header.finishTime) + (i == 0 ? pause : 0);
        co_await Until([&] { return isDecided || clock.used() > end; });
        if (isDecided) co_return;
        opponentRun = runs[i];
        opponentChallenge.finishTime = static_cast<double>(runs[i]->header.finishTime);
    }
}

// The server counts it once, also when the player has to ride it again.
Promise<Outcome<VersusMatch::Result>> LessonMatch::AskForResult() {
    const auto asked = AskWithin<FinishOnboardingChallenge>(
        *this, patience,
        {.raceIndex = UserDataManager::Get<Stats>().data.versusMatchesPlayed,
         .result = challenge.CompareTo(opponentChallenge)});
    const auto answer = co_await asked;
    auto result = AsResult(answer);
    if (result) {
        result.answer->myChallenge.finishTime = challenge.finishTime;
        result.answer->opponentChallenge.finishTime = opponentChallenge.finishTime;
    }
    co_return result;
}
