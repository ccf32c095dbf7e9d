#pragma once

#include <cstdint>
#include <string>

#include <boost/describe/enum.hpp>

enum class BikePartRarity : int32_t { Common, Rare, Epic };
BOOST_DESCRIBE_ENUM(BikePartRarity, Common, Rare, Epic)

namespace BikePartRarityTools {

/// The colour of texts about such parts, as "#RRGGBB".
std::string GetTextColor(BikePartRarity rarity);

}  // namespace BikePartRarityTools
