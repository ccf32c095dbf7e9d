#include "engine/data/Localisation.h"

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/data/Culture.h"
#include "engine/data/Resources.h"
#include "engine/data/TextTable.h"

#include <algorithm>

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

const std::string* Find(std::string_view language, std::string_view term) {
    for (const std::string& path : {PathOf(language), "texts/tables/" + std::string(language)})
        if (const auto texts = Resources::Load<TextTable>(path))
            if (const std::string* text = texts->Find(term)) return text;
    return nullptr;
}

}  // namespace

void SetLanguage(std::string_view name) {
    if (name == state->language) return;
    if (!Resources::Exists<TextTable>(PathOf(name)))
        return Log::Warning("There are no texts in this language: " + std::string(name));
    state->language = name;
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

std::string Text(std::string_view term) {
    const std::string* text = Find(state->language, term);
    if (!text) text = Find(fallbackLanguage, term);
    return text ? *text : "";
}

std::string Text(std::string_view term, const Parameters& parameters) {
    const std::string text = Text(term);
    std::string filled;
    for (std::string_view rest = text;;) {
        const size_t start = rest.find("{["), end = rest.find("]}", start);
        if (end == rest.npos) return filled.append(rest);
        const std::string_view name = rest.substr(start + 2, end - start - 2);
        const auto found = std::ranges::find(parameters, name, &Parameters::value_type::first);
        filled += rest.substr(0, start);
        if (found == parameters.end()) {
            filled += rest.substr(start, end + 2 - start);
        } else {
            const std::string translated = Text(found->second);
            filled += translated.empty() ? found->second : translated;
        }
        rest.remove_prefix(end + 2);
    }
}

}  // namespace Engine::Localisation
