/*
 * Finds the text of a term in the chosen language, then in English, and puts values in place of
 * its parameters. The language and its event belong to the run, whereas the common parameters are
 * static and outlast it. A change of language passes through the culture before the listeners hear
 * of it.
 */
#include "engine/data/Localisation.h"

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/data/Culture.h"
#include "engine/data/Resources.h"
#include "engine/data/TextTable.h"

#include <algorithm>
#include <functional>
#include <map>
#include <optional>

namespace Engine::Localisation {
namespace {

constexpr std::string_view fallbackLanguage = "English";

struct State {
    std::string language{fallbackLanguage};
    Event<> onChange;
};

PerRun<State> state;

std::string PathOf(std::string_view language) {
    return "texts/" + std::string(language);
}

// A term that stands in both files gives the text of the first, so the table only fills gaps.
const std::string* Find(std::string_view language, std::string_view term) {
    for (const std::string& path : {PathOf(language), "texts/tables/" + std::string(language)})
        if (const auto texts = Resources::Load<TextTable>(path))
            if (const std::string* text = texts->Find(term)) return text;
    return nullptr;
}

std::string RawText(std::string_view term) {
    const std::string* text = Find(state->language, term);
    if (!text) text = Find(fallbackLanguage, term);
    return text ? *text : "";
}

// Being made at the first call, the map is ready for static initialisers in other .cpp files,
// whatever order they run in.
std::map<std::string, std::string (*)(), std::less<>>& commonParameters() {
    static std::map<std::string, std::string (*)(), std::less<>> parameters;
    return parameters;
}

std::optional<std::string> ValueOf(std::string_view name, const Parameters& parameters) {
    const auto given = std::ranges::find(parameters, name, &Parameters::value_type::first);
    if (given != parameters.end()) return given->second;
    const auto common = commonParameters().find(name);
    return common == commonParameters().end() ? std::nullopt : std::optional(common->second());
}

}  // namespace

void SetLanguage(std::string_view name) {
    if (name == state->language) return;
    if (!Resources::Exists<TextTable>(PathOf(name)))
        return Log::Warning("There are no texts in this language: " + std::string(name));
    state->language = name;
    // The language must be set by now, as languageCode() looks its text up in it; listeners then
    // already find the new culture.
    Culture::SetCurrent(Culture::Of(languageCode()));
    state->onChange();
}

const std::string& language() {
    return state->language;
}
std::string languageCode() {
    return Text("LanguageCode");
}
Event<>& onLanguageChange() {
    return state->onChange;
}

// The first value under a name stays; adding another gives false.
bool AddParameter(std::string name, std::string (*value)()) {
    return commonParameters().emplace(std::move(name), value).second;
}

std::string Text(std::string_view term, const Parameters& parameters) {
    const std::string text = RawText(term);
    std::string filled;
    for (std::string_view rest = text;;) {
        // In "Tier {[TIER]}" start is 5 and end 11, so the name is the 4 characters from 7.
        // Without "{[" both are npos, and the rest is taken as it stands.
        const size_t start = rest.find("{["), end = rest.find("]}", start);
        if (end == rest.npos) return filled.append(rest);
        const std::string_view name = rest.substr(start + 2, end - start - 2);
        filled += rest.substr(0, start);
        if (const auto value = ValueOf(name, parameters)) {
            // RawText leaves parameters inside the inserted text unfilled, so values that name
            // each other cannot loop.
            const std::string translated = RawText(*value);
            filled += translated.empty() ? *value : translated;
        } else {
            filled += rest.substr(start, end + 2 - start);
        }
        rest.remove_prefix(end + 2);
    }
}

}  // namespace Engine::Localisation
