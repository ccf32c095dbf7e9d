#pragma once

#include "game/economy/BikePartType.h"

/// What a bike part is good for.
enum class BikePartStat : int32_t { Speed, Acceleration, Traction, Handling, Weight };
BOOST_DESCRIBE_ENUM(BikePartStat, Speed, Acceleration, Traction, Handling, Weight)

namespace BikePartStatTools {

/// Whether parts of this type have anything to do with the stat.
bool HasStat(BikePartType type, BikePartStat stat);

}  // namespace BikePartStatTools
