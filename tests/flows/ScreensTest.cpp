/*
 * Opens the game's screens one after another and lets FindFlaws look for things that a player
 * could not read or press. ScreensFlow does so for each Sight, on the views of ShopScreens and in
 * a race; the tests named Flaws turn this round and check FindFlaws itself on scenes built by
 * hand. ShopScreens::Start needs an Application, and the tests of ScreensFlow set the size of the
 * hidden window before they create it.
 */
#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/draw/Window.h"
#include "engine/input/Keys.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Plate.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "game/backend/GlobalSettings.h"
#include "game/career/CareerRaces.h"
#include "game/economy/VersusBotNames.h"
#include "game/graphics/NickCanvas.h"
#include "game/graphics/PlayerGraphics.h"
#include "game/menus/LoadingScreen.h"
#include "game/menus/Popup.h"
#include "game/options/OptionsPopup.h"
#include "game/race/GameMode.h"
#include "game/race/Player.h"
#include "game/services/GameABTests.h"
#include "tests/flows/Flaws.h"
#include "tests/flows/RunUntil.h"
#include "tests/flows/ShopScreens.h"

#include <algorithm>

#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct Sight {
    const char *player, *language;
    glm::ivec2 pixels;
};

struct ScreensFlow : testing::TestWithParam<Sight> {
    // The size belongs to the whole program and not to one test, so it is put back for the tests
    // that follow.
    ~ScreensFlow() override { Window::hiddenSize = usualSize; }

    // Read while the fixture is built, before a test body sets another size.
    const glm::ivec2 usualSize = Window::hiddenSize;
};

// Moves all lists there. Says whether any of them goes on.
bool ScrollTo(float place) {
    bool goesOn = false;
    ForEachInScenes<ScrollView>([&](ScrollView& list) {
        const float farthest = list.farthest().y;
        // Leaves only this list out; the others are still moved.
        if (!list.isVertical || farthest <= 0) return;
        // A short list stays at its end while a longer one goes on, so one place serves lists of
        // different lengths.
        list.SetScrolled({0, std::min(place, farthest)});
        goesOn |= place < farthest;
    });
    return goesOn;
}

}  // namespace

// All players in all languages on all screens would take minutes. These have the longest texts, the fullest
// lists, and the narrowest and the widest room.
TEST_P(ScreensFlow, AllCanBeReadAndPressed) {
    const auto& [player, language, pixels] = GetParam();
    Window::hiddenSize = pixels;
    Application application;
    ShopScreens::Start(player, language);
    for (const ShopScreens::View& view : ShopScreens::All()) {
        view.open();
        application.RunFor(1);
        bool goesOn = true;
        // Looks at least once, even where nothing scrolls. A list whose farthest place is 700 is
        // seen at 0, 300, 600 and 700: at 900 ScrollTo stops it at its end and says that nothing
        // goes on, and that end is still checked.
        for (float place = 0; goesOn; place += 300) {
            goesOn = ScrollTo(place);
            application.RunFor(0.05);
            for (const std::string& flaw : FindFlaws()) ADD_FAILURE() << view.name << ": " << flaw;
        }
        // Without this, the next view would be judged with the popups of this one over it.
        Popup<>::DestroyAll();
    }
}

// Who waits at the gate sees his bike, and then all riders and their names while they drive off.
TEST_P(ScreensFlow, NothingLiesOverARace) {
    const auto& [player, language, pixels] = GetParam();
    Window::hiddenSize = pixels;
    Application application;
    ShopScreens::Start(player, language);
    GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::NoOnboarding);
    CareerManager::StartRace(1, 1);
    // Waits for the loading screen to go as well, since it would cover what the checks look at.
    RunUntil([] {
        const auto* race = FindInScenes<GameMode>();
        return race && race->gameCore.isLoaded && !Service<LoadingScreen>().object().isActive();
    });
    // All riders get the longest of the names, so the result does not hang on which names the race
    // has drawn. The length is counted in bytes, and the list must not be empty.
    const std::string longest(std::ranges::max(VersusBotNames::names(), {}, &std::string_view::size));
    for (Player* rider : FindInScenes<GameMode>()->gameCore.players())
        rider->graphics->nickCanvas->Init(longest, rider->isPlayersOwn());
    const auto look = [](double when) {
        for (const std::string& flaw : FindFlaws()) ADD_FAILURE() << when << " s: " << flaw;
    };
    application.RunFor(4);  // until somebody tells him how to start
    look(0);
    Keys::Press(Key::Up);
    // Twelve looks while the key is held. A quarter has an exact binary form, so the sum reaches 3
    // without an error and the last look is not lost.
    for (double time = 0.25; time <= 3; time += 0.25) {
        application.RunFor(0.25);
        look(time);
    }
    Keys::Release(Key::Up);
    // The start is looked at a second time, after the same four seconds, because a restart has to
    // set it up again.
    FindInScenes<GameMode>()->Restart();
    application.RunFor(4);
    look(0);
}

// The options open over menus, and over races and the editor, behind which a menu waits; never over the
// store.
TEST(Screens, TakeANewLanguageWhileTheyShow) {
    Application application;
    ShopScreens::Start("rich", "English");
    for (const ShopScreens::View& view : ShopScreens::All()) {
        // The view before may have left another language. Only what is opened in English can show
        // a text that fails to follow the change.
        Localisation::SetLanguage("English");
        view.open();
        application.RunFor(0.5);
        if (!Popup<>::current() && !view.name.starts_with("store")) {
            OptionsPopup::Open()->OnChangeLanguage(1);
            Popup<>::DestroyAll();
            application.RunFor(1.1);  // many texts are written anew each second
            // Other flaws are the business of ScreensFlow; here only texts that stayed behind
            // count.
            for (const std::string& flaw : FindFlaws())
                if (flaw.ends_with("is English")) ADD_FAILURE() << view.name << ": " << flaw;
        }
        Popup<>::DestroyAll();
    }
}

INSTANTIATE_TEST_SUITE_P(Players, ScreensFlow,
                         testing::Values(Sight{"new", "Swedish", {1680, 720}},
                                         Sight{"all", "Swedish", {1024, 768}},
                                         Sight{"all", "English", {1280, 720}}),
                         [](const auto& sight) {
                             // Gives names such as "allSwedish". GoogleTest wants them unique and
                             // made of letters, digits and underscores, so a second Sight with the
                             // same player and language would need more in its name.
                             return std::string(sight.param.player) + sight.param.language;
                         });

TEST(Flaws, AreFoundWhereAPlayerStumbles) {
    Application application;
    auto& canvas = SceneObject::Create("Canvas").Add<Canvas>();
    // Puts a text into a room of 200 by 40 and returns it, so that the caller can change it or add
    // a Button to its object.
    const auto write = [&](std::string name, const Vector2& place, std::string words) -> Text& {
        SceneObject& object = SceneObject::Create(name, &canvas.object());
        auto& room = object.Add<Rectangle>();
        room.SetSize({200, 40});
        room.SetPosition(place);
        auto& text = object.Add<Text>();
        text.text = std::move(words);
        return text;
    };
    write("Right", {0, 0}, "Fits");
    write("Wide", {0, 100}, "This says more than there is any room for");
    write("Below", {0, 200}, "Something");
    // Only four away from Below in each direction, so the two texts overlap almost wholly. It is
    // made later and lies on top, and the flaw is told of Below.
    write("Above", {4, 204}, "Something else");
    // A single word offers no gap to wrap at, so it can only be split.
    write("Broken", {0, -100}, "Popcornmaskinernas").wraps = true;
    write("Outside", {700, -200}, "Gone").object().Add<Button>();
    write("Beside", {-300, 0}, "Beside an icon");
    SceneObject& icon = SceneObject::Create("Icon", &canvas.object());
    icon.Add<Rectangle>().SetSize({40, 40});
    // With places as centres, the icon reaches from -410 to -370 and the room of Beside begins at
    // -400, so the text starts on the icon.
    icon.Find<Rectangle>()->SetPosition({-390, 0});
    icon.Add<Picture>().texture = Resources::Load<Texture>("Icons/lock");
    write("Covered", {300, 0}, "").object().Add<Button>();
    write("Behind", {300, 200}, "Through glass");
    auto& above = SceneObject::Create("Above").Add<Canvas>();
    // Puts this canvas in front, so that its plates lie over the things on the first one.
    above.depth = 1;
    const auto cover = [&](std::string name, const Vector2& place) -> Plate& {
        SceneObject& object = SceneObject::Create(name, &above.object());
        object.Add<Rectangle>().SetSize({200, 40});
        object.Find<Rectangle>()->SetPosition(place);
        // The plates take no touches, so Covered has to be found because it is hidden, not because
        // a press would miss it.
        object.Add<Plate>().isTouchable = false;
        return *object.Find<Plate>();
    };
    cover("Cover", {300, 0});
    // At 0.7 the text still shines through, which has to give "lies below" and not the "cannot be
    // seen" of the full Cover.
    cover("Glass", {300, 200}).colour.a = 0.7f;
    // Reaches from -590 to -390 and so covers only the left 20 of the icon's 40.
    cover("Tag", {-490, 15});
    application.RunFor(0.1);
    const std::vector<std::string> flaws = FindFlaws();
    // Counts the flaws that contain the words. A bare "/Right" matches whatever is said of that
    // text, so 0 means no flaw at all; the longer ones also pin down the wording, and 1 rules out
    // a repeat.
    const auto count = [&](std::string_view name) {
        return std::ranges::count_if(flaws,
                                     [&](const std::string& flaw) { return flaw.find(name) != flaw.npos; });
    };
    EXPECT_EQ(count("/Right"), 0);
    EXPECT_EQ(count("/Wide \"This says more than there is any room for\" is larger than its place"), 1);
    EXPECT_EQ(count("/Below \"Something\" lies below"), 1);
    EXPECT_EQ(count("/Beside \"Beside an icon\" crosses"), 1);
    EXPECT_EQ(count("/Behind \"Through glass\" lies below Above/Glass"), 1);
    EXPECT_EQ(count("/Icon lies below Above/Tag"), 1);
    EXPECT_EQ(count("/Outside \"Gone\" goes beyond the screen"), 1);
    EXPECT_EQ(count("/Covered \"\" cannot be seen behind Above/Cover"), 1);
    EXPECT_EQ(count("/Broken \"Popcornmaskinernas\" breaks within a word"), 1);
}

TEST(Flaws, AreEnglishWordsInAnotherLanguage) {
    Application application;
    Localisation::SetLanguage("Swedish");
    auto& canvas = SceneObject::Create("Canvas").Add<Canvas>();
    SceneObject& label = SceneObject::Create("Name", &canvas.object());
    label.Add<Rectangle>().SetSize({200, 40});
    auto& text = label.Add<Text>();
    const auto isEnglish = [&](const std::string& words) {
        text.text = words;
        // The new words need some frames before FindFlaws can meet them on the screen.
        application.RunFor(0.1);
        return std::ranges::any_of(FindFlaws(),
                                   [](const std::string& flaw) { return flaw.ends_with("is English"); });
    };
    EXPECT_TRUE(isEnglish("You"));
    // A player's name is shown as it stands in any language, so it must not count as a text that
    // nobody translated.
    EXPECT_FALSE(isEnglish(Service<ZarvoNet::GlobalSettings>().playerUsername()));
}
