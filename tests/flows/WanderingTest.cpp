/*
 * Sends a random but repeatable series of touches, keys and controller buttons through the game
 * and checks that it does not get stuck. The Wanderer does one action at a time and lets a few
 * frames pass; after each the test looks for menus that exist twice, counts which screen is on
 * top, leaves any race that has loaded and makes sure that there is soon something to press again.
 * The counts at the end show that the wandering really got around.
 */
#include "engine/core/Application.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/data/Service.h"
#include "engine/data/TypeName.h"
#include "engine/input/Controllers.h"
#include "engine/input/Keys.h"
#include "engine/input/Touches.h"
#include "engine/ui/Control.h"
#include "game/editor/Editor.h"
#include "game/hub/MainMenu.h"
#include "game/menus/Popup.h"
#include "game/play/PlayMode.h"
#include "game/services/GameABTests.h"
#include "game/shell/EntryPoint.h"
#include "tests/TemporaryFolder.h"
#include "tests/flows/Hand.h"
#include "tests/flows/Reach.h"

#include <map>

#include <gtest/gtest.h>

using namespace Engine;

namespace {

/// Wanders through the game and presses whatever is there, as a child does. Every screen that can be reached
/// from the main menu takes part.
class Wanderer {
public:
    // Rolls 0 to 9: six of ten actions are touches, two are keys and two are controller parts.
    // Then 1 to 11 frames pass, so that the next action may also come in the middle of a
    // transition.
    void Act() {
        const int what = random.Int(0, 10);
        if (what < 6)
            Touch();
        else if (what < 8)
            Tap(keys[static_cast<size_t>(random.Int(0, std::size(keys)))]);
        else
            Tap(parts[static_cast<size_t>(random.Int(0, std::size(parts)))]);
        const int frames = random.Int(1, 12);
        for (int i = 0; i < frames; ++i) Application::Current().RunFrame();
    }

private:
    // Touches the centre of a random control and holds it for one frame, so that the game sees the
    // touch begin before it ends. The control may be destroyed in that frame, so its pointer must
    // not be used afterwards.
    void Touch() {
        const auto controls = FindControls();
        if (controls.empty()) return;
        const Control* one = controls[static_cast<size_t>(random.Int(0, static_cast<int>(controls.size())))];
        Touches::Begin(one->placeOnScreen().centre());
        Application::Current().RunFrame();
        Touches::End();
    }
    // Press and release come without a frame between them, unlike a touch.
    static void Tap(Key key) {
        Keys::Press(key);
        Keys::Release(key);
    }
    static void Tap(ControllerPart part) {
        Controllers::Move(part, 1);
        Controllers::Move(part, 0);
    }

    static constexpr Key keys[]{Key::Left, Key::Right, Key::Up, Key::Down, Key::Enter, Key::Escape};
    static constexpr ControllerPart parts[]{ControllerPart::PadLeft,     ControllerPart::PadRight,
                                            ControllerPart::LeftStickUp, ControllerPart::LeftStickDown,
                                            ControllerPart::SouthButton, ControllerPart::EastButton};
    // The fixed seed keeps the rolls the same, so that a failure comes again at the same press as
    // long as the game behaves the same.
    Random random{7};
};

}  // namespace

TEST(WanderingFlow, TwoThousandPressesLeadIntoNoDeadEnd) {
    // Declared before the application, so the folder outlives the game that writes into it.
    TemporaryFolder folder;
    Application application({.dataFolder = folder.path});
    application.preferences.SetInt("AgreedToTOS", 1);
    GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::NoOnboarding);
    SceneObject::Create("EntryPoint").Add<EntryPoint>();
    while (!Menu<>::current()) application.RunFrame();

    Wanderer wanderer;
    std::map<std::string, int> visits;
    // The first counts rounds of the loop rather than frames; a round usually lasts several.
    int framesWithoutInput = 0, races = 0;
    for (int i = 0; i < 2000; ++i) {
        wanderer.Act();
        std::map<std::string, int> menus;
        // Counts by the class of the object itself, so that two different menus may be open
        // together, but not two of a kind.
        ForEachInScenes<Menu<>>([&](Menu<>& menu) { ++menus[TypeName(typeid(menu))]; }, true);
        for (const auto& [name, count] : menus) ASSERT_EQ(count, 1) << name << " after " << i << " presses";
        // A popup covers the menu below it, so the round is booked for the popup.
        ++visits[Popup<>::current() ? Popup<>::current()->object().name : Menu<>::current()->object().name];

        // Races are another story: the way out of them is all that counts here.
        GameMode* race = FindInScenes<GameMode>();
        // The check of isExiting keeps him from leaving the same race again in the rounds that the
        // exit takes. At the third race the Career buttons are switched off, and the &= leaves
        // buttons alone that were off already.
        if (race && race->gameCore.isLoaded && !race->isExiting) {
            if (auto* play = dynamic_cast<PlayMode*>(race))
                play->ExitToMenu();
            else
                race->OnPauseWanted();
            // Each takes a while to load, so a few are enough; but a track that is edited loads at once.
            if (!FindInScenes<LevelEditor::Editor>() && ++races == 3)
                ForEachInScenes<Button>(
                    [](Button& button) { button.isInteractable &= button.object().name != "Career"; }, true);
        }

        // Short spells without any control are normal, as while a scene loads. Only 100 rounds in
        // a row count as a dead end, and one control is enough to start again from 0.
        framesWithoutInput = FindControls().empty() ? framesWithoutInput + 1 : 0;
        ASSERT_LT(framesWithoutInput, 100) << "stuck after " << i << " presses";
    }
    // Without these lower bounds, a walk that hung about on one screen with a working button would
    // pass as well.
    EXPECT_GT(visits["MainMenu"], 100);
    EXPECT_GT(visits["AlertPopup"], 5);
    EXPECT_GE(races, 3);  // the map that the third leads back to has more
}
