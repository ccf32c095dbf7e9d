#pragma once

#include <string>
#include <string_view>

namespace Engine {

/// The characters of a text in UTF-8. Bytes that are none become the sign for an unknown character.
std::u32string ToCharacters(std::string_view text);
/// The text in UTF-8. Numbers that stand for no character are left out.
std::string ToText(std::u32string_view characters);

/// How many characters a text in UTF-8 has.
size_t CountCharacters(std::string_view text);
/// Takes the first character off a text in UTF-8, which must not be empty.
char32_t TakeCharacter(std::string_view& text);
/// Adds a character to a text in UTF-8, unless the number stands for none.
void AppendCharacter(std::string& text, char32_t character);

}  // namespace Engine
