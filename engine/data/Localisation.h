#pragma once

#include "engine/core/Event.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// The texts that players read, by term ("Menus/MainMenu/Start"), in the language that they chose. They stand
/// in texts/English.txt and its like in the assets folder, one to a line:
///
///     # A remark
///     Menus/MainMenu/Start = Race!
///     Store/Tier = {[RARITY]} part\nTier {[TIER]}
///
/// "\n" stands for a line break, "{[TIER]}" for a parameter. Texts that a program writes have files of their
/// own in texts/tables.
namespace Engine::Localisation {

/// The language by its name, as its file has it: "English" at first. Numbers and dates follow it (Culture).
/// An unknown one changes nothing.
void SetLanguage(std::string_view name);
const std::string& language();
/// "en", "sv": the text of the term "LanguageCode".
std::string languageCode();
/// Tells of a new language: whoever shows a text asks for it again.
Event<>& onLanguageChange();

using Parameters = std::vector<std::pair<std::string, std::string>>;

/// The text of a term with its parameters filled in; the English one where the language lacks it, an empty
/// one where English does, too. A value that is itself a term gives that term's text. Parameters without a
/// value are left as they stand.
std::string Text(std::string_view term, const Parameters& parameters = {});

/// A parameter that every text can have, such as a figure of the rules. Whoever knows it adds it by a line in
/// his .cpp:
///
///     [[maybe_unused]] static const bool isTold = Localisation::AddParameter("LAPS", CountLaps);
bool AddParameter(std::string name, std::string (*value)());

}  // namespace Engine::Localisation
