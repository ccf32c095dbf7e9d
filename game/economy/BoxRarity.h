#pragma once

#include <cstdint>

#include <boost/describe/enum.hpp>

namespace LootBoxManager {

/// How fine a gear bag is.
enum class BoxRarity : int32_t { Scrappy, Common, Rare, Epic, Ultra };
BOOST_DESCRIBE_ENUM(BoxRarity, Scrappy, Common, Rare, Epic, Ultra)

}  // namespace LootBoxManager
