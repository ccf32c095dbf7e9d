#pragma once

#include <cstdint>

#include <boost/describe/enum.hpp>

/// The garments of a rider, and the page of the garage that shows whole sets.
enum class RiderGearType : int32_t { Helmet, Goggles, Gloves, Jersey, Pants, Boots, Set };
BOOST_DESCRIBE_ENUM(RiderGearType, Helmet, Goggles, Gloves, Jersey, Pants, Boots, Set)
