/*
 * Decides which characters and lengths a name may have, and repairs names that break the rules.
 * IsPossible and Clean both rest on Validate, so a change to its set of characters moves both.
 * Lengths are counted in characters after decoding, not in bytes.
 */
#include "game/levels/TrackName.h"

#include "engine/data/Unicode.h"
#include "game/foundation/StringExt.h"

#include <algorithm>

using Engine::ToCharacters;

namespace {

constexpr char32_t softHyphen = U'\u00AD';  // is not seen

}  // namespace

char32_t TrackName::Validate(char32_t character) {
    const bool isPlain = character >= U' ' && character <= U'~';
    const bool isWestern = character >= U'À' && character <= U'ÿ';
    const bool isSign = std::u32string_view(U"£¤¥§´¿–—‘’‚„€").find(character) != std::u32string_view::npos;
    return isPlain || isWestern || isSign || character == softHyphen ? character : U'?';
}

// The blanks go first, so they use up none of the 60 characters. Cutting the decoded text cannot
// split a character of several bytes.
std::string TrackName::Trim(std::string_view trackName) {
    return Engine::ToText(ToCharacters(StringExt::Trim(trackName)).substr(0, maxLength));
}

bool TrackName::IsLongEnough(std::string_view trackName) {
    std::u32string seen = ToCharacters(Trim(trackName));
    // Four soft hyphens alone would otherwise pass for a name of four characters.
    std::erase(seen, softHyphen);
    return seen.size() >= minLength;
}

bool TrackName::IsTooShort(std::string_view trackName) {
    return !Trim(trackName).empty() && !IsLongEnough(trackName);
}

bool TrackName::IsPossible(std::string_view trackName) {
    return IsLongEnough(trackName) && Trim(trackName) == trackName &&
           std::ranges::all_of(ToCharacters(trackName),
                               [](char32_t character) { return Validate(character) == character; });
}

std::string TrackName::Clean(std::string_view trackName) {
    std::u32string characters = ToCharacters(Trim(trackName));
    std::ranges::transform(characters, characters.begin(), Validate);
    // A name of nothing but soft hyphens ends up empty here and becomes "?".
    std::erase(characters, softHyphen);
    return characters.empty() ? "?" : Engine::ToText(characters);
}
