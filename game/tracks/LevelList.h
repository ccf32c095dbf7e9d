#pragma once

#include "game/backend/api/Tracks.h"
#include "game/foundation/Path.h"
#include "game/levels/LevelMeta.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

/// Published tracks, which the server lists page by page: the player's own, or those of everybody. It is kept
/// in a file for a while, with all pages that are there: see Cached.
struct LevelList {
    using Order = ZarvoNet::API::Qrux::PublishedLevel::Order;

    bool isOwn = false;
    std::string userId;  ///< whose list it is: what others have tried does not count for him
    Order order{};
    std::optional<std::string> cursor;  ///< of the next page; none when there is no further one
    std::vector<std::shared_ptr<LevelMeta>> levelMetas;
    std::optional<int64_t> usedSlots, maxSlots;  ///< how many tracks the player has published, and may

    /// Asks for the first page, which takes the place of all that is there when it comes.
    Engine::Promise<> Refresh(Engine::Component& listener) { return Load(listener, true); }
    /// Appends the next page, if there is one.
    Engine::Promise<> LoadMore(Engine::Component& listener);

    // --- For Cached

    static constexpr float cachedDefaultDuration = 20;
    Utils::Path cachedPath() const;
    bool IsCacheValid(const LevelList& loaded) const;
    Engine::Promise<> OnCacheRefresh(Engine::Component& listener);

    ENGINE_DESCRIBE(LevelList, (), isOwn, userId, order, cursor, levelMetas, usedSlots, maxSlots)

private:
    Engine::Promise<> Load(Engine::Component& listener, bool isFirst);
};
