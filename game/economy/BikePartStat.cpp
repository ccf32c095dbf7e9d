#include "game/economy/BikePartStat.h"

#include <array>
#include <cstddef>

bool BikePartStatTools::HasStat(BikePartType type, BikePartStat stat) {
    // By type; the columns follow BikePartStat: speed, acceleration, traction, handling, weight.
    static constexpr std::array<std::array<bool, 5>, 8> table{{
        {false, false, true, true, true},   // HandleBar
        {true, true, true, false, false},   // Engine
        {true, true, true, false, false},   // Ecu
        {false, true, true, true, false},   // Suspension
        {true, true, false, false, true},   // Exhaust
        {false, false, false, true, true},  // Plastic
        {false, true, true, true, false},   // Tires
        {true, false, false, true, true},   // Wheels
    }};
    return table.at(static_cast<size_t>(type)).at(static_cast<size_t>(stat));
}
