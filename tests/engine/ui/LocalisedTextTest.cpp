/*
 * Checks that a label follows its term, its parameters and the language as they change, but keeps
 * a text of its own while the component is disabled.
 */
#include "engine/core/SceneObject.h"
#include "engine/ui/LocalisedText.h"
#include "engine/ui/Text.h"
#include "tests/engine/data/AssetsTest.h"

using namespace Engine;

namespace {

class LocalisedTextTest : public AssetsTest {};

}  // namespace

TEST_F(LocalisedTextTest, SpeaksThePlayersLanguageUntilItIsDisabled) {
    // Nick is also a term here, so the literal name would come out as Nicholas if it were looked
    // up.
    Write("texts/English.txt", "Win = {[NAME]} wins {[0]}\nNick = Nicholas");
    Write("texts/Swedish.txt", "Win = {[NAME]} vinner {[0]}");
    Text& label = SceneObject::Create("label").Add<Text>();
    LocalisedText& localised = label.object().Add<LocalisedText>();
    // Reads the label as rich text, so that only the characters a player sees are compared.
    const auto shown = [&] {
        RichText rich;
        rich.Read(label.text, true, TextStyle::Body, 20);
        return rich.characters;
    };
    label.text = "Placeholder";
    localised.SetParameter("NAME", RichText::Literal("Nick"));
    EXPECT_EQ(shown(), U"Placeholder");
    localised.SetTerm("Win");
    EXPECT_EQ(shown(), U"") << "he wins nothing yet";
    localised.SetParameter("0", "3");
    EXPECT_EQ(shown(), U"Nick wins 3");
    Localisation::SetLanguage("Swedish");
    EXPECT_EQ(shown(), U"Nick vinner 3");

    localised.SetEnabled(false);
    label.text = "Plain";
    // Not shown while disabled, but kept: the label says 4 once it is enabled again.
    localised.SetParameter("0", "4");
    Localisation::SetLanguage("English");
    EXPECT_EQ(shown(), U"Plain");
    localised.SetEnabled(true);
    EXPECT_EQ(shown(), U"Nick wins 4");
}
