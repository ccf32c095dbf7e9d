/*
 * Fetches published tracks page by page, with one coroutine for the first page and the later ones.
 * The cursor from each answer goes out with the next request, and once an answer brings none,
 * LoadMore resolves without asking. isOwn picks the request and the cache file, so it has to be
 * set before either is used. The player's id is kept with the list, so that IsCacheValid turns
 * down a list stored for another account.
 */
#include "game/tracks/LevelList.h"

#include "engine/data/Service.h"
#include "game/backend/GamePaths.h"
#include "game/backend/GlobalSettings.h"
#include "game/levels/LevelManager.h"

#include <algorithm>

using namespace Engine;
using namespace ZarvoNet::API::Qrux;

namespace {

std::string playerId() {
    const auto& credential = Service<ZarvoNet::GlobalSettings>().credential;
    return credential ? credential->userId : "";
}

}  // namespace

Utils::Path LevelList::cachedPath() const {
    return GamePaths::cacheDir().WithFileName(isOwn ? "MyPublishedTracks.qrux" : "NewestTracks.qrux");
}

bool LevelList::IsCacheValid(const LevelList& loaded) const {
    return loaded.isOwn == isOwn && loaded.userId == playerId();
}

Promise<> LevelList::OnCacheRefresh(Component& listener) {
    return Refresh(listener);
}

Promise<> LevelList::LoadMore(Component& listener) {
    return cursor ? Load(listener, false) : Promise<>::Resolved();
}

Promise<> LevelList::Load(Component& listener, bool isFirst) {
    if (isFirst) cursor.reset();
    if (isOwn && playerId().empty()) {  // who has no account has published nothing
        *this = {.isOwn = true, .order = order};
        co_return;
    }
    GetPublishedLevelsFromUser::Response page;
    if (isOwn) {
        const auto request =
            GetPublishedLevelsFromUser::SendRequest(listener, {.order = order, .cursor = cursor});
        page = co_await request;
        usedSlots = page.usedSlots;
        maxSlots = page.maxSlots;
    } else {
        const auto request = GetPublishedLevels::SendRequest(listener, {.order = order, .cursor = cursor});
        // This fills just the base part of page, so that the code below reads cursor and levels
        // the same way for both requests.
        static_cast<GetPublishedLevels::Response&>(page) = co_await request;
    }
    userId = playerId();
    cursor = page.cursor;
    // The old rows stay until the answer is here, so a refresh does not blank the list while it
    // runs.
    if (isFirst) levelMetas.clear();
    for (const PublishedLevel& level : page.levels) {
        // When somebody has published a track since, the next page begins with the end of the last one.
        if (std::ranges::find(levelMetas, level.id, &LevelMeta::id) != levelMetas.end()) continue;
        auto meta = std::make_shared<LevelMeta>(level);
        LevelManager::Cache(meta);
        levelMetas.push_back(std::move(meta));
    }
}
