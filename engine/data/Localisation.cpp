#include "engine/data/Localisation.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/data/FormatError.h"
#include "engine/data/Resources.h"

#include <algorithm>
#include <unordered_map>

namespace Engine::Localisation {
namespace {

constexpr std::string_view fallbackLanguage = "English";

struct Texts {
    static constexpr std::string_view assetFiles = "texts/*.txt";
    static std::shared_ptr<Texts> LoadAsset(const std::string& file);

    std::unordered_map<std::string, std::string> byTerm;
};

struct State {
    std::string language{fallbackLanguage};
    Event<> onChange;
};

PerRun<State> state;

std::shared_ptr<Texts> Texts::LoadAsset(const std::string& file) {
    auto texts = std::make_shared<Texts>();
    const std::string content = ReadFile(file);
    std::string_view rest = content;
    for (int number = 1; !rest.empty(); ++number) {
        const std::string_view line = rest.substr(0, rest.find('\n'));
        rest.remove_prefix(std::min(line.size() + 1, rest.size()));
        if (line.empty() || line.starts_with('#')) continue;

        const size_t sign = line.find(" = ");
        std::string text(sign == line.npos ? "" : line.substr(sign + 3));
        for (size_t at = text.find("\\n"); at != text.npos; at = text.find("\\n", at))
            text.replace(at, 2, "\n");
        if (text.empty() || !texts->byTerm.emplace(line.substr(0, sign), text).second)
            throw FormatError(file + ":" + std::to_string(number) +
                              ": neither \"term = text\" nor a new term");
    }
    return texts;
}

const std::string* Find(std::string_view language, std::string_view term) {
    const auto texts = Resources::Load<Texts>(language);
    if (!texts) return nullptr;
    const auto found = texts->byTerm.find(std::string(term));
    return found == texts->byTerm.end() ? nullptr : &found->second;
}

}  // namespace

void SetLanguage(std::string_view name) {
    if (name == state->language) return;
    if (!Resources::Exists<Texts>(name))
        return Log::Warning("There are no texts in this language: " + std::string(name));
    state->language = name;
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
