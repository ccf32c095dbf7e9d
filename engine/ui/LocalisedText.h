#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "engine/data/Localisation.h"

#include <string>

namespace Engine {

/// Writes a text of the game into the Text beside it, in the language of the moment. While it is disabled, or
/// has no term, it leaves that text alone.
class LocalisedText : public Component {
public:
    /// The name of the text: "Menus/MainMenu/Start".
    const std::string& term() const { return ownTerm; }
    void SetTerm(const std::string& term);
    /// What stands in the place of "{[ORDER]}" or "{[0]}". Another term gives its text. What players wrote
    /// goes through RichText::Literal.
    void SetParameter(const std::string& name, const std::string& value);

    void OnCreate() override;
    void OnShow() override { Write(); }

    ENGINE_DESCRIBE(LocalisedText, (Component), term, SetTerm)

private:
    void Write();

    std::string ownTerm;
    Localisation::Parameters parameters;
};

}  // namespace Engine
