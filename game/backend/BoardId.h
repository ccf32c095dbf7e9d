#pragma once

#include "game/backend/UserNation.h"

/// The names of boards. A track has one for everybody, one for each nation and one for each region. Whoever
/// asks for several tracks at once lists all boards of the first one, then those of the next.
namespace ZarvoNet::Qrux::BoardId {

std::string Create(const std::string& levelId, const UserNation* nation = nullptr,
                   const UserRegion* region = nullptr);

/// For the player's own nation and region: the board for everybody, the nation's and, if he has a region,
/// the region's. Without a nation the second one is the first again.
std::vector<std::string> GetAllBoardIds(const std::string& levelId);
int numBoardsPerTrack();

std::vector<std::string> GetGlobalBoardId(const std::string& levelId);

}  // namespace ZarvoNet::Qrux::BoardId
