#pragma once

#include "game/simulation/Replay.h"

#include <functional>
#include <vector>

class GameMode;
class Player;
struct LevelData;

/// A race of computer drivers alone, as fast as the machine can: to record ghosts, and to see how a track
/// rides. The same level and drivers always give the same runs. Nobody is shown.
namespace DriverRace {

struct Driver {
    double skill = 1;    ///< see FuzzyAI
    double courage = 1;  ///< see FuzzyAI
    double bike = 0.5;   ///< from the slowest (0) to the best bike that parts can make (1)
    bool leans = true;   ///< else he rides as fast as he dares, and does nothing else
};

struct Run {
    Replay replay;    ///< goes on behind the finish line until he stands
    int crashes = 0;  ///< up to the finish line
};

/// The bike, as a Driver has it, that a level of a tier is made for.
inline double BikeOfTier(int tier) {
    return 0.1 + 0.13 * (tier - 1);
}

/// Rides to the end; who is not there after four minutes gives up. The runs are in the order of the drivers.
/// Raises an Engine::Rejection when nobody could ride the track.
std::vector<Run> Ride(const LevelData& level, const std::vector<Driver>& drivers);

/// Puts a racer with a driver of his own behind the gate, as GameMode::AddAI does.
using Entry = std::function<Player&(GameMode& race)>;
/// The same with any drivers, who give up after so many seconds.
std::vector<Run> Race(const LevelData& level, const std::vector<Entry>& entries, float longest);

}  // namespace DriverRace
