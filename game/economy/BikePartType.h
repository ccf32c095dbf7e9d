#pragma once

#include <cstdint>

#include <boost/describe/enum.hpp>

/// The parts that a bike is made of.
enum class BikePartType : int32_t { HandleBar, Engine, Ecu, Suspension, Exhaust, Plastic, Tires, Wheels };
BOOST_DESCRIBE_ENUM(BikePartType, HandleBar, Engine, Ecu, Suspension, Exhaust, Plastic, Tires, Wheels)
