/*
 * Finds the reading direction of each character with ICU's bidirectional algorithm, and maps the
 * result from UTF-16 units back to whole characters.
 */
#include "engine/ui/Directions.h"

#include <algorithm>
#include <memory>

#include <unicode/ubidi.h>
#include <unicode/unistr.h>

namespace Engine {

std::vector<uint8_t> DirectionsOf(std::u32string_view text) {
    constexpr char32_t firstHebrew = 0x590;  // of all characters that are read from right to left
    std::vector<uint8_t> directions(text.size(), 0);
    // Most western text ends here without any work for the library, and so does an empty one.
    if (std::ranges::all_of(text, [](char32_t character) { return character < firstHebrew; }))
        return directions;
    const auto units = icu::UnicodeString::fromUTF32(reinterpret_cast<const UChar32*>(text.data()),
                                                     static_cast<int32_t>(text.size()));
    const std::unique_ptr<UBiDi, decltype(&ubidi_close)> order(ubidi_open(), &ubidi_close);
    UErrorCode error = U_ZERO_ERROR;
    ubidi_setPara(order.get(), units.getBuffer(), units.length(), UBIDI_DEFAULT_LTR, nullptr, &error);
    const UBiDiLevel* levels = ubidi_getLevels(order.get(), &error);
    if (U_FAILURE(error)) return directions;
    int32_t unit = 0;  // the library counts in UTF-16
    for (uint8_t& direction : directions) {
        // A character beyond U+FFFF takes two units, so the index moves by two there while the
        // result moves by one.
        direction = levels[unit];
        unit = units.moveIndex32(unit, 1);
    }
    return directions;
}

}  // namespace Engine
