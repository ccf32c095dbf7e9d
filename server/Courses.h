#pragma once

#include "game/levels/RunRules.h"
#include "server/Storage.h"

#include <memory>
#include <string>

/// What can be ridden on the tracks that the server has. Reading one takes long, so the last ones are kept.
namespace BackEnd::Courses {

/// Refuses a level that nobody has. May be used from any thread.
std::shared_ptr<const RunRules> RulesOf(Storage& storage, const std::string& levelId);

}  // namespace BackEnd::Courses
