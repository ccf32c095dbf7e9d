/*
 * Compares the English and Swedish texts with each other and with the terms and sentences that
 * templates, game code and server code contain, then measures whether labels fit their rectangles.
 * TextsOf parses a language file, ForEachFile walks a folder, and FindAll collects what a pattern
 * captures; the first three tests are set comparisons built from these. They read source files as
 * plain text, so the folders "server" and "game" have to lie beside the assets folder. The last
 * test alone needs an Application, as it instantiates and lays out templates.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/ui/Layout.h"
#include "engine/ui/LocalisedText.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Text.h"

#include <map>
#include <set>
#include <sstream>

#include <boost/regex.hpp>
#include <gtest/gtest.h>

using namespace Engine;

namespace {

std::filesystem::path assets() {
    return Application::Options().assetsFolder;
}

// By term.
std::map<std::string, std::string> TextsOf(const std::string& language) {
    std::map<std::string, std::string> texts;
    std::istringstream lines(ReadFile(assets() / "texts" / (language + ".txt")));
    // Splits at the first " = ", so "a = b = c" gives the term "a" and the text "b = c". Lines
    // without that sign or with a leading # are skipped, and of a term that occurs twice the first
    // text stays.
    for (std::string line; std::getline(lines, line);)
        if (const size_t sign = line.find(" = "); sign != std::string::npos && line[0] != '#')
            texts.emplace(line.substr(0, sign), line.substr(sign + 3));
    return texts;
}

std::set<std::string> TermsOf(const std::string& language) {
    std::set<std::string> terms;
    for (const auto& [term, text] : TextsOf(language)) terms.insert(term);
    return terms;
}

// The ending is compared with the whole path, so it may be longer than an extension. Subfolders
// are searched too.
template <class Function>
void ForEachFile(const std::filesystem::path& folder, std::string_view ending, Function function) {
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.path().string().ends_with(ending)) function(file.path());
}

// Everything in a text that a pattern's first group matches.
std::set<std::string> FindAll(const std::string& text, const boost::regex& pattern) {
    // The pattern needs a group, since group 1 is what gets stored. Matches are copied, so callers
    // can pass a temporary text and loop over the result.
    std::set<std::string> found;
    for (boost::sregex_iterator match(text.begin(), text.end(), pattern), end; match != end; ++match)
        found.insert((*match)[1]);
    return found;
}

// What the server tells players stands in its code, in English; only other languages have a text for it.
std::set<std::string> SayingsOfServer() {
    std::set<std::string> terms;
    ForEachFile(assets().parent_path() / "server", ".cpp", [&](const std::filesystem::path& file) {
        // Joins literals that are split over lines, as the compiler does: "Wait a " followed on
        // the next line by "moment" becomes "Wait a moment". Otherwise the pattern below would see
        // just the first piece.
        const std::string code = boost::regex_replace(ReadFile(file), boost::regex("\"\\s*\n\\s*\""), "");
        const boost::regex sayings("(?:USER_MESSAGE|INVALID_RESPONSE),\\s*\"([^\"]+)\"");
        for (const std::string& saying : FindAll(code, sayings)) terms.insert("Server/" + saying);
    });
    return terms;
}

// The table of nations has their English names.
std::set<std::string> Nations() {
    std::set<std::string> terms;
    // In Boost ^ also matches after a line break, so each row counts: one that begins with "SE,"
    // gives "Nation/SE". A first cell of another length than two is passed over.
    for (const std::string& id : FindAll(ReadFile(assets() / "data/Nations.csv"), boost::regex("^(\\w\\w),")))
        terms.insert("Nation/" + id);
    return terms;
}

// By a share, as another language could have it.
void MakeLonger(Text& label, float share) {
    const boost::regex tags("<[^>]*>");
    // Tags are removed first, so that the added piece cannot end in the middle of one. For 12
    // plain bytes and a share of 0.3 the product 3.6 is rounded up, and the first 4 bytes are
    // added once more. A share of 0 changes nothing.
    const std::string plain = boost::regex_replace(label.text, tags, "");
    size_t more = static_cast<size_t>(std::ceil(share * static_cast<float>(plain.size())));
    while (more < plain.size() && (plain[more] & 0xC0) == 0x80) ++more;  // within a letter
    label.text += plain.substr(0, more);
}

// One unit of slack is granted in each direction. With an ellipsis the drawn text is already cut
// to its room, so the uncut size is asked instead. Height matters just for labels that wrap.
bool Fits(const Text& label) {
    const Vector2 room = label.object().Find<Rectangle>()->size() + Vector2(1);
    const Vector2 wanted =
        label.fit == TextFormat::Fit::Ellipsis ? label.preferredSize() : label.renderedSize();
    return wanted.x <= room.x && (!label.wraps || wanted.y <= room.y);
}

}  // namespace

TEST(Texts, ExistInAllLanguages) {
    const std::set<std::string> english = TermsOf("English");
    // The English file is kept apart from this union, because sentences of the server and names of
    // nations may be missing there, while the terms checked further down have to stand in it.
    std::set<std::string> all = english;
    all.merge(SayingsOfServer());
    all.merge(Nations());
    const std::set<std::string> swedish = TermsOf("Swedish");
    for (const std::string& term : all) EXPECT_TRUE(swedish.contains(term)) << "Swedish.txt lacks " << term;
    for (const std::string& term : swedish)
        EXPECT_TRUE(all.contains(term)) << "only Swedish.txt has " << term;
    const std::string rules = ReadFile(assets().parent_path() / "game/levels/TrackRules.cpp");
    for (const std::string& reason : FindAll(rules, boost::regex("FormatError\\(\"([^\"]+)\"")))
        EXPECT_TRUE(english.contains("Server/" + reason)) << reason;
    ForEachFile(assets() / "templates", ".xml", [&](const std::filesystem::path& file) {
        for (const std::string& term : FindAll(ReadFile(file), boost::regex("term=\"([^\"]+)\"")))
            EXPECT_TRUE(english.contains(term)) << file << ": " << term;
    });
    // A literal that ends in a slash or underscore is taken for a prefix that code completes:
    // "Menus/Shop/Title" is checked, "Menus/Shop/Item_" is not.
    const boost::regex codeTerms("\"((?:Menus/[^\"/]+|General|Errors)/[^\"]*[^\"/_])\"");
    ForEachFile(assets().parent_path() / "game", ".cpp", [&](const std::filesystem::path& file) {
        for (const std::string& term : FindAll(ReadFile(file), codeTerms))
            EXPECT_TRUE(english.contains(term)) << file << ": " << term;
    });
}

// Who changes one of them in English alone leaves other players with a rule that is no longer true.
TEST(Texts, HaveTheSameNumbersTagsAndParametersInAllLanguages) {
    // The facts are compared as sets, so a translation may change their order or repeat them.
    const boost::regex facts(R"((\{\[\w+\]\}|</?(?:color|size|sprite|b|i|br)\b[^>]*>|\d+))");
    for (const std::string folder : {"", "tables/"}) {
        auto swedish = TextsOf(folder + "Swedish");
        // A term that Swedish lacks reads as an empty text here and fails if the English one has
        // any facts.
        for (const auto& [term, text] : TextsOf(folder + "English"))
            EXPECT_EQ(FindAll(swedish[term], facts), FindAll(text, facts))
                << term << " says something else in Swedish.txt than in English.txt";
    }
}

// Pages, tips and questions write the name of a button or a screen in capitals.
TEST(Texts, NameButtonsAsTheyReadInTheGame) {
    // Finds capitals after a lower-case letter and a space: "press PLAY NOW" gives "PLAY NOW". The
    // first word needs two capitals, later ones may have one. Å, Ä and Ö are alternatives instead
    // of part of the class, because each takes two bytes in UTF-8.
    const boost::regex names("[a-z] ((?:[A-Z]|Å|Ä|Ö){2,}(?: (?:[A-Z]|Å|Ä|Ö)+)*)\\b");
    for (const std::string language : {"English", "Swedish"}) {
        std::set<std::string> known{"JPEG", "PNG", "XP"};
        std::string sentences;
        for (const auto& [term, text] : TextsOf(language)) {
            // A name has to equal a whole text of the same language; being a part of one is not
            // enough.
            known.insert(text);
            sentences += text + '\n';
        }
        ForEachFile(assets() / "pages", ".html", [&](const std::filesystem::path& page) {
            // Takes the pages ending in "-sv.html" for Swedish and all others for English.
            if (page.string().ends_with("-sv.html") == (language == "Swedish")) sentences += ReadFile(page);
        });
        for (const std::string& name : FindAll(sentences, names))
            EXPECT_TRUE(known.contains(name)) << language << " has no " << name;
    }
}

// What the templates say, on every screen and popup, also on pages that are hidden at first.
TEST(Texts, FitTheirPlacesWithRoomForLongerLanguages) {
    for (const auto& [language, more] : {std::pair("English", 0.f), std::pair("Swedish", 0.3f)}) {
        Application application;
        Localisation::SetLanguage(language);
        ForEachFile(assets() / "templates" / "Menu", ".xml", [&](const std::filesystem::path& file) {
            SceneObject& screen = SceneObject::Create("Screen");
            auto& room = screen.Add<Rectangle>();
            room.SetSize({1280, 720});
            Template::LoadAsset(file)->Instantiate(&screen);
            std::vector<Text*> labels;
            screen.ForEach<LocalisedText>(
                [&](LocalisedText& text) {
                    // Opens everything between the label and the screen, so that the layout gives
                    // hidden pages a size too.
                    for (SceneObject* object = &text.object(); object != &screen; object = object->parent())
                        object->SetActive(true);
                    if (!text.term.empty()) labels.push_back(text.object().Find<Text>());
                },
                true);
            // Has to come before the layout, which then reckons with the longer text.
            for (Text* label : labels) MakeLonger(*label, more);
            LayOut(room);
            for (const Text* label : labels)
                EXPECT_TRUE(Fits(*label)) << language << ", " << file.filename() << ": " << label->text;
            // The labels point into this screen, so it goes after they are measured and before the
            // next template is loaded.
            screen.RemoveNow();
        });
    }
}
