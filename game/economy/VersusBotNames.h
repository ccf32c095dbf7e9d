#pragma once

#include <string_view>
#include <vector>

namespace VersusBotNames {

/// What opponents in versus call themselves when the computer plays them.
const std::vector<std::string_view>& names();

}  // namespace VersusBotNames
