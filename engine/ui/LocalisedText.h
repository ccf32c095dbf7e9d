#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "engine/data/Localisation.h"

namespace Engine {

/// Gives the Text beside it the text of a term in the player's language, also when that changes. While it is
/// disabled or has no term, the Text keeps what it has.
class LocalisedText : public Component {
public:
    std::string term;

    void SetTerm(std::string newTerm);
    /// Fills "{[ORDER]}" in the text. Names of players go through RichText::Literal.
    void SetParameter(std::string_view name, std::string value);

    void OnCreate() override;
    void OnShow() override;

    ENGINE_DESCRIBE(LocalisedText, (Component), term)

private:
    void Update();

    Localisation::Parameters parameters;
};

}  // namespace Engine
