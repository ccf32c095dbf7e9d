#pragma once

#include "game/foundation/Cached.h"
#include "game/simulation/Replay.h"

/// Gets the runs that other players have on boards, to race against them. They are kept for ten minutes.
namespace ZarvoNet::ReplayDownload {

/// One player's run on one board. Its bytes lie in a file beside the one that says how old they are.
struct ReplayBlob {
    std::string userId;
    std::string boardId;

    Utils::Path replayPath() const;

    // --- For Cached

    static constexpr float cachedDefaultDuration = 600;
    Utils::Path cachedPath() const;
    bool IsCacheValid(const ReplayBlob& loaded) const {
        return loaded.userId == userId && loaded.boardId == boardId;
    }
    Engine::Promise<> OnCacheRefresh(Engine::Component& listener);

    ENGINE_DESCRIBE(ReplayBlob, (), userId, boardId)
};

/// By the ids of the players; of the one who is signed in, a run of this device may be faster. Rejected with
/// a text when one of them has no run there. The runs do not know where the start line of their level lies:
/// set it before they are shown.
using Replays = Engine::OrderedMap<std::string, std::shared_ptr<Replay>>;
Engine::Promise<Replays> Download(Engine::Component& listener, std::string boardId,
                                  std::vector<std::string> userIds);

}  // namespace ZarvoNet::ReplayDownload
