#pragma once

#include <string>
#include <string_view>

/// Recorded runs as the server keeps them, at about 60 % of their size.
namespace BackEnd::Packing {

/// Packs any bytes; those of a run get smaller.
std::string Pack(std::string_view run);
/// Gives the same bytes again. What was never packed stays as it is.
std::string Unpack(std::string_view stored);

}  // namespace BackEnd::Packing
