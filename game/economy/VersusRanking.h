#pragma once

#include "engine/core/Promise.h"

#include <string>

/// The leagues that trophies lead through. Which one a player is in is decided by the server.
namespace VersusRanking {

struct Ranking {
    int tierNumber = 0;  ///< from 1
    std::string name;    ///< the designer's
    std::string localizationKey;
    std::string badgeAsset;
};

Engine::Promise<> LoadRankings(Engine::Component& listener);

/// The highest league's number; 0 before they are loaded.
int maxRank();
/// The highest league, which is logged, when there is none of this number.
const Ranking& GetRanking(int tier);

}  // namespace VersusRanking
