#pragma once

#include "engine/core/Log.h"

#include <deque>

#include <boost/describe/enum.hpp>

namespace Engine {

BOOST_DESCRIBE_ENUM(LogType, Error, Assert, Warning, Log, Exception)

namespace Log {

/// The newest 50 entries of all threads, the oldest first.
std::deque<Entry> Recent();

}  // namespace Log
}  // namespace Engine
