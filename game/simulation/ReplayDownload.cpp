/*
 * Fetches the runs of several players on one board, with files as a cache. Download chooses a way
 * for each player: DownloadOne goes through the cache entry and reads the run from its file, and
 * DownloadOwn also weighs the player's local run against that one. OnCacheRefresh fills an entry
 * by requesting the run, checking it and saving it.
 */
#include "game/simulation/ReplayDownload.h"

#include "engine/data/Service.h"
#include "game/backend/GamePaths.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/api/Highscores.h"
#include "game/foundation/PathUtil.h"
#include "game/simulation/HighscoreManager.h"
#include "game/simulation/ReplayFinish.h"

using Engine::Component;
using Engine::Promise;

namespace ZarvoNet::ReplayDownload {
namespace {

// The ids come by value, because a coroutine may outlive what its caller's references point to.
Promise<std::shared_ptr<Replay>> DownloadOne(Component& listener, std::string boardId, std::string userId) {
    const Cached<ReplayBlob> wanted{.data = {std::move(userId), std::move(boardId)}};
    const ReplayBlob blob = co_await wanted.Get(listener);
    const std::string run = co_await Utils::FileUtil::LoadFile(listener, blob.replayPath());
    // With the start line at 0 the run's places on the course are counted from that line.
    auto replay = std::make_shared<Replay>(run, 0.0f);
    Cached<ReplayBlob>{.data = blob}.Store();  // whoever is raced against again and again stays
    co_return replay;
}

// Of the player's own runs the one on this device counts when it is no slower, or the only one.
Promise<std::shared_ptr<Replay>> DownloadOwn(Component& listener, std::string boardId, std::string userId) {
    const std::vector runs{HighscoreManager::LoadLocalRun(listener, boardId),
                           DownloadOne(listener, boardId, userId)};
    // Waits until both runs have succeeded or failed, so that one failure does not hide the other
    // run.
    co_await Engine::AllSettled(runs);
    const auto &local = runs[0], &downloaded = runs[1];
    // Equal times favour the local run. If neither was found, the download is awaited, so its
    // failure is the one that is passed on.
    const bool takesLocal =
        local.isResolved() && (!downloaded.isResolved() ||
                               local.value()->header.finishTime <= downloaded.value()->header.finishTime);
    co_return co_await (takesLocal ? local : downloaded);
}

}  // namespace

Utils::Path ReplayBlob::replayPath() const {
    using Utils::PathUtil::FileNameOf;
    // Both ids are in the name, since a player can have a run on each board.
    return GamePaths::cachedReplays().WithFileName(FileNameOf(userId) + "-" + FileNameOf(boardId) +
                                                   ".replay");
}

Utils::Path ReplayBlob::cachedPath() const {
    const Utils::Path replay = replayPath();
    // Differs from the replay's name only in the extension, so the two files of an entry lie side
    // by side.
    return replay.WithFileName(std::filesystem::path(*replay.filename).stem().string() + ".qrux");
}

Promise<> ReplayBlob::OnCacheRefresh(Component& listener) {
    const Utils::Path path = replayPath();
    // The request takes the board first, while ReplayBlob begins with the user.
    const auto download = API::Qrux::GetHighscoreBlob::SendRequest(listener, {boardId, userId});
    const ZNFile run = co_await download;
    // What is no run shall not take the place of one.
    if (!IsFinishTrue(Replay(run.data, 0))) throw Engine::Rejection("The run does not reach the finish");
    // It can be raced against at once, also while the disk is full.
    Utils::FileUtil::SaveFile(path, run.data);
}

Promise<Replays> Download(Component& listener, std::string boardId, std::vector<std::string> userIds) {
    std::vector<Promise<std::shared_ptr<Replay>>> downloads;
    // Without an account every run takes the plain download. The reference is used only before the
    // first co_await.
    const auto& account = Engine::Service<GlobalSettings>().credential;
    for (const std::string& userId : userIds)
        downloads.push_back(account && account->userId == userId ? DownloadOwn(listener, boardId, userId)
                                                                 : DownloadOne(listener, boardId, userId));
    Replays replays;
    // All downloads were begun above, so waiting for them in order does not hold back the later
    // ones.
    for (size_t i = 0; i < userIds.size(); ++i) replays[userIds[i]] = co_await downloads[i];
    co_return replays;
}

}  // namespace ZarvoNet::ReplayDownload
