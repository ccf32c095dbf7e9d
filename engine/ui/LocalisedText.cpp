/*
 * Writes a translated term into the Text on the same object. A change of term, parameter or
 * language ends in Update, which fills in the parameters once all that the term names are known
 * and leaves the Text empty until then.
 */
#include "engine/ui/LocalisedText.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Text.h"

#include <algorithm>

namespace Engine {

ENGINE_TYPE(LocalisedText)

namespace {

// A text shows as soon as it has all that it is to tell.
bool IsComplete(std::string_view text, const Localisation::Parameters& parameters) {
    for (size_t start = text.find("{["); start != text.npos; start = text.find("{[", start + 1)) {
        // Cuts ORDER out of "{[ORDER]}"; without a closing "]}" the whole rest of the text counts
        // as the name.
        const std::string_view name = text.substr(start + 2, text.find("]}", start) - start - 2);
        if (std::ranges::find(parameters, name, &Localisation::Parameters::value_type::first) ==
            parameters.end())
            return false;
    }
    return true;
}

}  // namespace

void LocalisedText::SetTerm(std::string newTerm) {
    term = std::move(newTerm);
    Update();
}

void LocalisedText::SetParameter(std::string_view name, std::string value) {
    // Each name is stored once, and its value outlives a change of term.
    const auto known = std::ranges::find(parameters, name, &Localisation::Parameters::value_type::first);
    if (known != parameters.end())
        known->second = std::move(value);
    else
        parameters.emplace_back(name, std::move(value));
    Update();
}

void LocalisedText::OnCreate() {
    Localisation::onLanguageChange().Add(*this, [this] { Update(); });
}

void LocalisedText::OnShow() {
    // Catches up with what Update passed over while this was disabled.
    Update();
}

void LocalisedText::Update() {
    if (!isEnabled() || term.empty()) return;
    if (Text* text = object().Find<Text>())
        text->text =
            IsComplete(Localisation::Text(term), parameters) ? Localisation::Text(term, parameters) : "";
}

}  // namespace Engine
