/*
 * Writes small text files and reads them back through the static Localisation calls. Each test
 * replaces the texts it needs before the first lookup. The chosen language is shared state, so the
 * order of SetLanguage and Text decides what is found.
 */
#include "engine/data/Format.h"
#include "engine/data/FormatError.h"
#include "engine/data/Localisation.h"
#include "tests/engine/data/AssetsTest.h"

using namespace Engine;

namespace {

class LocalisationTest : public AssetsTest {};

}  // namespace

TEST_F(LocalisationTest, FallsBackToEnglishThenToNothing) {
    // Only the first " = " parts key and value. The doubled backslash puts \n as two characters
    // into the file, and Text turns them into a line break.
    Write("texts/English.txt",
          "# Main menu\nMenu/Start = Race = fun!\nMenu/Exit = Leave\\nnow\n\nLanguageCode = en");
    Write("texts/Swedish.txt", "Menu/Start = Kör!\nLanguageCode = sv\n");
    EXPECT_EQ(Localisation::Text("Menu/Start"), "Race = fun!");

    std::string told;
    Localisation::onLanguageChange().Add(
        [&] { told += Format("{0} {1:N1}", Localisation::languageCode(), 4.5); });
    Localisation::SetLanguage("Swedish");
    // No texts have this name, so the language stays Swedish and the handler isn't called again.
    Localisation::SetLanguage("Klingon");
    EXPECT_EQ(told, "sv 4,5");  // numbers are written as in the language
    EXPECT_EQ(Localisation::language(), "Swedish");
    EXPECT_EQ(Localisation::Text("Menu/Start"), "Kör!");
    EXPECT_EQ(Localisation::Text("Menu/Exit"), "Leave\nnow");
    EXPECT_EQ(Localisation::Text("Menu/Nothing"), "");
}

TEST_F(LocalisationTest, FillsParameters) {
    Write("texts/English.txt", "Title = {[ORDER]} {[NAME]}, {[0]}{[1]} {[\nAscending = up");
    EXPECT_EQ(Localisation::Text("Title"), "{[ORDER]} {[NAME]}, {[0]}{[1]} {[");
    // "Ascending" is itself a key and becomes "up", but the "{[0]}" that NAME brings in isn't
    // filled again.
    EXPECT_EQ(Localisation::Text("Title", {{"0", "7"}, {"ORDER", "Ascending"}, {"NAME", "{[0]}"}}),
              "up {[0]}, 7{[1]} {[");
}

TEST_F(LocalisationTest, SaysWhichLineIsWrong) {
    // The second line lacks its equals sign, repeats a key or has an empty value.
    for (const char* texts : {"A = a\nB: b", "A = a\nA = b", "A = a\nB = "}) {
        Write("texts/English.txt", texts);
        try {
            Localisation::Text("A");
            ADD_FAILURE() << texts;
        } catch (const FormatError& error) {
            EXPECT_NE(std::string(error.what()).find("English.txt:2: "), std::string::npos);
        }
    }
}
