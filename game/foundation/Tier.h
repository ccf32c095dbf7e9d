#pragma once

#include <algorithm>
#include <array>
#include <string>

/// The classes of bikes, from 1 up.
namespace Tier {

inline constexpr std::array<const char*, 7> tierNames{"Beginner", "Novice", "Intermediate", "Expert",
                                                      "Pro-Am",   "Pro",    "Factory"};

inline std::string GetTierName(int tier) {
    return tierNames[static_cast<size_t>(std::clamp(tier - 1, 0, 6))];
}

}  // namespace Tier
