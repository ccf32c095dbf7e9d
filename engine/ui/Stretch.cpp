/*
 * Splits a line into visual runs with ICU's bidirectional algorithm and gives them as ranges of
 * UTF-32 characters; if ICU fails, the whole line is one stretch to the right.
 */
#include "engine/ui/Stretch.h"

#include <algorithm>
#include <memory>

#include <unicode/ubidi.h>
#include <unicode/unistr.h>

namespace Engine {

std::vector<Stretch> Stretch::Of(std::u32string_view line) {
    constexpr char32_t firstHebrew = 0x590;  // of all characters that are read from right to left
    const std::vector<Stretch> whole{{0, line.size(), false}};
    if (std::ranges::all_of(line, [](char32_t character) { return character < firstHebrew; })) return whole;
    const auto text = icu::UnicodeString::fromUTF32(reinterpret_cast<const UChar32*>(line.data()),
                                                    static_cast<int32_t>(line.size()));
    const std::unique_ptr<UBiDi, decltype(&ubidi_close)> order(ubidi_open(), &ubidi_close);
    UErrorCode error = U_ZERO_ERROR;
    // Level 0 makes left to right the direction of the line, whatever its first letter is.
    ubidi_setPara(order.get(), text.getBuffer(), text.length(), 0, nullptr, &error);
    const int32_t count = ubidi_countRuns(order.get(), &error);
    if (U_FAILURE(error)) return whole;
    std::vector<Stretch> stretches;
    for (int32_t i = 0; i < count; ++i) {
        int32_t start = 0, length = 0;  // the library counts in UTF-16
        const bool isLeftwards = ubidi_getVisualRun(order.get(), i, &start, &length) == UBIDI_RTL;
        // A character beyond U+FFFF takes two units in UTF-16 but counts once here: right behind
        // one at the beginning, start is 2 and first is 1.
        const auto first = static_cast<size_t>(text.countChar32(0, start));
        stretches.push_back(
            {first, first + static_cast<size_t>(text.countChar32(start, length)), isLeftwards});
    }
    return stretches;
}

}  // namespace Engine
