#pragma once

#include "game/backend/BasicScore.h"

#include <string>

namespace ZarvoNet::Qrux {

/// A time on a board.
struct Highscore : BasicScore {
    std::string levelId;  ///< of the board: see BoardId

    ENGINE_DESCRIBE(Highscore, (BasicScore), levelId)
};

}  // namespace ZarvoNet::Qrux
