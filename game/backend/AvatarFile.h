#pragma once

#include <cstddef>
#include <string_view>

/// What the picture of a player may be, for the server that stores it and for all who show it: a small PNG
/// file.
namespace ZarvoNet::AvatarFile {

inline constexpr size_t mostBytes = 2'000'000;
inline constexpr unsigned longestSide = 1024;  ///< in pixels

/// Looks at its size and its parts alone, before anybody makes room for the pixels.
bool IsPossible(std::string_view file);

}  // namespace ZarvoNet::AvatarFile
