#pragma once

#include <string_view>
#include <vector>

namespace Engine {

/// Characters of a line that are all read in the same direction.
struct Stretch {
    size_t start, end;  ///< the first one, and the one behind the last
    bool isLeftwards;   ///< read from right to left, as Arabic and Hebrew are

    /// Takes a line apart; the stretches come as they stand, from the left. Our own languages go to the
    /// right, so the line as a whole does.
    static std::vector<Stretch> Of(std::u32string_view line);
};

}  // namespace Engine
