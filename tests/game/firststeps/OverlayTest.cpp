/*
 * Checks the overlay that explains the game on top of the main menu: what it leaves to press, how
 * keys move on it, and when it goes. The fixture loads the tables, opens the menu and finds the
 * goals button, and Explain puts up a typical lesson that points at it. Overlay and Chooser are
 * services shared by the running application, so a test acts, lets time run for animations to
 * finish, and then asks the services for their state.
 */
#include "engine/data/Service.h"
#include "engine/input/Keys.h"
#include "engine/ui/Chooser.h"
#include "game/firststeps/Overlay.h"
#include "game/firststeps/Settings.h"
#include "game/hub/MainMenu.h"
#include "game/menus/TopBar.h"
#include "game/missions/DailyGoalsMenu.h"
#include "game/missions/MissionManager.h"
#include "game/store/ShowStoreOffersPopup.h"
#include "tests/flows/CurrentMenu.h"
#include "tests/flows/Hand.h"
#include "tests/game/economy/EconomyTest.h"
#include "tests/game/economy/SmallTables.h"

using namespace Engine;
using Onboarding::AnchorPresets;
using Onboarding::Overlay;

namespace {

class OnboardingOverlay : public EconomyTest {
protected:
    OnboardingOverlay() {
        // The tables come first, then the bar and the menu. Their objects are looked up after a
        // second of running, when the menu is there.
        EXPECT_EQ(LoadTables(MissionManager::Load), "");
        TopBar::SetActive(true);
        MainMenu::Open();
        application->RunFor(1);
        goals = *TopBar::instance()->mainMenuRoot->FindDescendant("Goals");
    }
    void Explain() {
        Overlay::Show()
            .ShowText(Onboarding::Settings::Text("Career/MainMenu"))
            .SetPosition(AnchorPresets::BottomCenter, {0, 0})
            .BlockScreen()
            .CloneOnTop(*goals, true)
            .ShowArrowAtRelativeOffset(*goals, 0, {-0.1f, 0.5f});
        application->RunFor(1);
    }

    Ref<SceneObject> goals;
};

}  // namespace

TEST_F(OnboardingOverlay, LeavesOnlyWhatItPointsAtToPress) {
    Explain();
    EXPECT_THROW(Hand::Click("MainMenu/Career"), std::runtime_error);
    // Arrow keys find the same, and the way out of all lessons.
    std::set<Control*> chosen;
    for (const Key key : {Key::Up, Key::Down, Key::Left, Key::Right, Key::Up, Key::Left}) {
        // A pause after the release makes the next key a new press, even where the same key comes
        // again.
        Keys::Press(key);
        application->RunFor(0.1);
        Keys::Release(key);
        application->RunFor(0.1);
        chosen.insert(Service<Chooser>().chosen());
    }
    // Six presses reach two controls. One of them is the control of the real button, not that of
    // its copy on the overlay.
    EXPECT_EQ(chosen.size(), 2u);
    EXPECT_TRUE(chosen.contains(goals->FindInChildren<Control>()));

    Hand::Click("Main/Goals");
    application->RunFor(1);
    EXPECT_TRUE(CurrentMenu<DailyGoalsMenu>());
    EXPECT_FALSE(FindService<Overlay>());
}

TEST_F(OnboardingOverlay, LeavesNothingToKeysThatComeLater) {
    Service<Chooser>().Begin();
    auto& career = *Hand::Find("MainMenu/Career").Find<Control>();
    // Marks the control that keys should choose first once the menu is free again.
    career.object().FindOrAdd<KeyHint>().isFirst = true;
    const auto close = [&] {
        ShowStoreOffersPopup::Open();
        application->RunFor(1);
        Popup<>::current()->Close();
        application->RunFor(1);
    };
    Explain();
    EXPECT_EQ(Service<Chooser>().chosen(), goals->FindInChildren<Control>());
    // Shown and hidden without a frame between, so the arrow's target is given up before it was
    // ever displayed. The popup that follows makes the chooser choose anew, and nothing of the
    // lesson may have a say in that.
    Overlay::Show().ShowArrow(career.object(), 0, {0, 0});
    Overlay::Hide();
    application->RunFor(1);
    close();
    EXPECT_EQ(Service<Chooser>().chosen(), &career);
}

TEST_F(OnboardingOverlay, GoesWithItsScreen) {
    Overlay::Show().ShowText("Look around.");
    ShowStoreOffersPopup::Open();
    application->RunFor(1);
    Popup<>::current()->Close();
    application->RunFor(1);
    // A popup comes and goes above the same screen, so the lesson outlasts it; opening another
    // menu ends it.
    EXPECT_TRUE(FindService<Overlay>());
    DailyGoalsMenu::Open();
    application->RunFor(1);
    EXPECT_FALSE(FindService<Overlay>());
}

TEST_F(OnboardingOverlay, ANewStepTakesOverFromOneThatFades) {
    Explain();
    int ends = 0;
    Service<Overlay>().onEnd = [&ends] { ++ends; };
    Overlay::Hide();
    // Long enough for the fade to begin, too short for it to end.
    application->RunFor(0.1);
    Overlay::Show();
    application->RunFor(1);
    // The old step ends once, although its fade was cut short, and the new one is fully visible
    // instead of fading on.
    EXPECT_EQ(ends, 1);
    ASSERT_TRUE(FindService<Overlay>());
    EXPECT_EQ(Service<Overlay>().group->alpha, 1);
    EXPECT_THROW(Hand::Click("MainMenu/Career"), std::runtime_error);

    Hand::Click("Skip");
    application->RunFor(1);
    // Skipping asks first: No keeps the lesson, while Yes removes it and is remembered in
    // skipOnboarding.
    Hand::Click("Panel/No");
    application->RunFor(1);
    ASSERT_TRUE(FindService<Overlay>());
    Hand::Click("Skip");
    application->RunFor(1);
    Hand::Click("Panel/Yes");
    application->RunFor(1);
    EXPECT_FALSE(FindService<Overlay>());
    EXPECT_TRUE(Onboarding::skipOnboarding());
}
