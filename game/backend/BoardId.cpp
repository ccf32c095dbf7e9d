/*
 * Builds board names by joining track, nation and region with bars, and lists those that concern
 * the player according to GlobalSettings. The order and number of the names matter, since lists
 * for several tracks are laid end to end.
 */
#include "game/backend/BoardId.h"

#include "engine/core/Log.h"
#include "engine/data/Service.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserNation.h"

namespace ZarvoNet::Qrux::BoardId {

std::string Create(const std::string& levelId, const UserNation* nation, const UserRegion* region) {
    if (!nation) {
        if (region) Engine::Log::Error("A board id can't have a region without having a nation.");
        return levelId;
    }
    // Level "A" with nation "SE" gives "A|SE"; a region "X" makes it "A|SE|X".
    return levelId + "|" + nation->id + (region ? "|" + region->id : "");
}

std::vector<std::string> GetAllBoardIds(const std::string& levelId) {
    const GlobalSettings& settings = Engine::Service<GlobalSettings>();
    const UserNation* const nation = settings.nation();
    std::vector<std::string> ids{levelId, Create(levelId, nation)};
    if (const UserRegion* const region = settings.region()) ids.push_back(Create(levelId, nation, region));
    return ids;
}

int numBoardsPerTrack() {
    // Must agree with the length of GetAllBoardIds, or a list for several tracks is split in the
    // wrong places.
    return Engine::Service<GlobalSettings>().hasRegion() ? 3 : 2;
}

std::vector<std::string> GetGlobalBoardId(const std::string& levelId) {
    return {levelId};
}

}  // namespace ZarvoNet::Qrux::BoardId
