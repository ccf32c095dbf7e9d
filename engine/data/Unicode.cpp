/*
 * Converts between UTF-8 and code points. ToCharacters calls TakeCharacter until the view is
 * empty; each call takes off at least one byte, so broken input cannot stall it. ToText builds its
 * result through AppendCharacter.
 */
#include "engine/data/Unicode.h"

#include <algorithm>

namespace Engine {

namespace {

constexpr char32_t unknown = U'\uFFFD';

}  // namespace

char32_t TakeCharacter(std::string_view& text) {
    const auto first = static_cast<unsigned char>(text[0]);
    const size_t length = first < 0x80       ? 1
                          : first >> 5 == 6  ? 2
                          : first >> 4 == 14 ? 3
                          : first >> 3 == 30 ? 4
                                             : 0;
    // A stray or unknown first byte, or a sequence cut off by the end of the text, costs just one
    // byte.
    if (length <= 1 || length > text.size()) {
        text.remove_prefix(1);
        return length == 1 ? first : unknown;
    }
    // Keeps the payload bits: C3 A9 gives 3, then 3 * 64 + 41 = 233.
    char32_t character = first & (0xFFu >> (length + 1));
    for (size_t i = 1; i < length; ++i) {
        const auto next = static_cast<unsigned char>(text[i]);
        // The byte that breaks the sequence stays in the text, as it may begin the next character.
        if (next >> 6 != 2) {
            text.remove_prefix(i);
            return unknown;
        }
        character = character << 6 | (next & 0x3Fu);
    }
    text.remove_prefix(length);
    return character;
}

std::u32string ToCharacters(std::string_view text) {
    std::u32string characters;
    while (!text.empty()) characters.push_back(TakeCharacter(text));
    return characters;
}

size_t CountCharacters(std::string_view text) {
    // Bytes of the form 10xxxxxx continue a character and are not counted.
    const auto isFirstByte = [](char byte) { return (byte & 0xC0) != 0x80; };
    return static_cast<size_t>(std::ranges::count_if(text, isFirstByte));
}

std::string ToText(std::u32string_view characters) {
    std::string text;
    for (const char32_t character : characters) AppendCharacter(text, character);
    return text;
}

void AppendCharacter(std::string& text, char32_t character) {
    const auto more = [&](int shift) { text += static_cast<char>(0x80 | (character >> shift & 0x3F)); };
    if (character < 0x80) {
        text += static_cast<char>(character);
    } else if (character < 0x800) {
        text += static_cast<char>(0xC0 | character >> 6);
        more(0);
    } else if (character < 0x10000) {
        // Surrogates stand for no character; numbers from 0x110000 on match no branch and are left
        // out too.
        if (character >= 0xD800 && character < 0xE000) return;
        text += static_cast<char>(0xE0 | character >> 12);
        more(6);
        more(0);
    } else if (character < 0x110000) {
        text += static_cast<char>(0xF0 | character >> 18);
        more(12);
        more(6);
        more(0);
    }
}

}  // namespace Engine
