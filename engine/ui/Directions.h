#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace Engine {

/// In which direction each character of a text is read. What has an even number is read to the right. Arabic
/// and Hebrew have odd ones and are read to the left; numbers and western names within them have the next
/// higher one. A paragraph as a whole goes as its first word does.
std::vector<uint8_t> DirectionsOf(std::u32string_view text);

}  // namespace Engine
