#pragma once

#include <string_view>

/// Which build this is.
namespace BuildInfo {

inline constexpr std::string_view version = "0.5.1059";
inline constexpr std::string_view branch = "release";

}  // namespace BuildInfo
