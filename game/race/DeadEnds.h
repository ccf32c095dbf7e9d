#pragma once

#include <vector>

class Level;

/// Places of a track from which nobody gets on who is put back there after a fall.
namespace DeadEnds {

/// Puts riders back every so many metres, up to the finish, where they hold the throttle and do nothing else.
/// Gives the places, in metres from the start line, of those who never come to where they would be put back
/// farther on. The bike is from the slowest (0) to the best that parts can make (1).
std::vector<float> Find(const Level& level, double bike, float spacing);

}  // namespace DeadEnds
