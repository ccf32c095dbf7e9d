#include "engine/ui/LocalisedText.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Text.h"

#include <algorithm>

namespace Engine {

ENGINE_TYPE(LocalisedText)

void LocalisedText::OnCreate() {
    Localisation::onLanguageChange().Add(*this, [this] { Write(); });
}

void LocalisedText::SetTerm(const std::string& term) {
    ownTerm = term;
    Write();
}

void LocalisedText::SetParameter(const std::string& name, const std::string& value) {
    const auto known = std::ranges::find(parameters, name, &Localisation::Parameters::value_type::first);
    if (known == parameters.end())
        parameters.emplace_back(name, value);
    else
        known->second = value;
    Write();
}

void LocalisedText::Write() {
    if (isActive() && !ownTerm.empty())
        object().FindOrAdd<Text>().text = Localisation::Text(ownTerm, parameters);
}

}  // namespace Engine
