#pragma once

#include <string>
#include <string_view>

/// Recorded runs at about 60 % of their size, or at a quarter when their numbers are rounded.
namespace Utils::Packing {

/// Packs any bytes; those of runs, one after the other, get smaller.
std::string Pack(std::string_view run);
bool isPacked(std::string_view stored);
/// Gives the same bytes again. What was never packed stays as it is.
std::string Unpack(std::string_view stored);

}  // namespace Utils::Packing
