/*
 * Plays with popups through keys, controller parts and clicks in a running application, and checks
 * which popup is on top and which control is chosen. The name of the chosen control is what most
 * tests look at, because it tells where the next Enter would go. Time matters throughout: popups
 * need a frame to become current and a while to come and go, so each input is followed by a
 * stretch of frames. Choices are also followed across popups that open and close above them.
 */
#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Service.h"
#include "engine/input/Controllers.h"
#include "engine/input/Keys.h"
#include "engine/ui/Chooser.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Rectangle.h"
#include "game/hub/MainMenu.h"
#include "game/menus/ActionSuccessPopup.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/GenericActivitySpinnerPopup.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/menus/Popup.h"
#include "tests/flows/Hand.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// Gives a name for the empty choice as well, so a failed comparison is readable and no test has to
// check for null.
std::string chosen() {
    const Control* control = Service<Chooser>().chosen();
    return control ? control->object().name : "nothing";
}

class Popups : public testing::Test {
protected:
    void Tap(Key key) {
        // Down and up again before a frame has run: the event system has to notice the press
        // although the key is no longer held when it looks.
        Keys::Press(key);
        Keys::Release(key);
        application.RunFor(0.4);
    }
    void Tap(ControllerPart part) {
        // Unlike a key, the part is held for a tenth of a second, so that frames see it at 1
        // before it goes back to 0.
        Controllers::Move(part, 1);
        application.RunFor(0.1);
        Controllers::Move(part, 0);
        application.RunFor(0.4);
    }

    Application application;
};

}  // namespace

TEST_F(Popups, LieOverEachOtherAndCloseOnce) {
    int closings = 0;
    Popup<>* first = ActionSuccessPopup::Open();
    // An opened popup counts as showing at once, but becomes the current one only with the next
    // frame.
    EXPECT_EQ(Popup<>::current(), nullptr);
    EXPECT_TRUE(Popup<>::isShowingPopup());
    application.RunFrame();
    EXPECT_EQ(Popup<>::current(), first);
    const auto open = [&] {
        Popup<>* popup = ActionSuccessPopup::Open();
        application.RunFrame();
        return popup;
    };
    Popup<>* second = open();
    first->onClose = [&] { ++closings; };
    // Closes the lowest popup while another lies over it, and twice: the callback must still run
    // once. The third one opens while this is going on and has to lie above the second.
    first->Close();
    first->Close();
    Popup<>* third = open();
    EXPECT_GT(third->canvas->canvas->depth, second->canvas->canvas->depth);
    application.clock.timeScale = 0;  // a pause holds no popup up
    application.RunFor(0.3);
    EXPECT_EQ(closings, 1);
    // The blur belongs to the topmost popup.
    EXPECT_EQ(third->canvas->blur(), 1);

    // Takes effect at once: no frame runs before the check below.
    Popup<>::DestroyAll();
    EXPECT_FALSE(Popup<>::isShowingPopup());
}

TEST_F(Popups, CoverWhatAListBelowThemHasBeyondTheScreen) {
    MainMenu::Open();
    application.RunFor(1);
    Rectangle& career = Hand::Find<Rectangle>("MainMenu/Career");
    // Far off to the right, but still in reach, as a list could scroll there. Only the popup over
    // it takes it out of reach, so being covered must also count for what lies outside the screen.
    career.SetPosition(career.position() + Vector2(1400, 0));
    application.RunFrame();
    const Control& button = *career.object().Find<Control>();
    EXPECT_TRUE(button.isInReach());
    ActionSuccessPopup::Open();
    application.RunFor(0.5);
    EXPECT_FALSE(button.isInReach());
}

TEST_F(Popups, OneThatIsNotNeededAnyMoreNeverShows) {
    bool hasEnded = false;
    auto* spinner = GenericActivitySpinnerPopup::Open();
    // The work is already done when the popup is told about it. The callback is set only
    // afterwards and is still called, so the end comes with the frame and not inside Init.
    spinner->Init("Saving", Promise<>::Resolved());
    spinner->onClose = [&] { hasEnded = true; };
    application.RunFrame();
    EXPECT_TRUE(hasEnded);
    EXPECT_EQ(FindInScenes<PopupCanvas>(), nullptr);
}

TEST_F(Popups, AnAlertPromisesTheAnswer) {
    using Alert = AlertPopup;
    // Each row opens one kind of alert and leaves it by a button or the back key. The back key
    // gives the mildest answer that the kind has: Cancel before No, and Ok where there is nothing
    // else.
    const struct {
        Alert::Type type;
        const char* button;  // none for the back key
        std::optional<Alert::Button> answer;
    } cases[] = {{Alert::Type::Ok, "Panel/Ok", Alert::Button::Ok},
                 {Alert::Type::YesNo, "Panel/No", Alert::Button::No},
                 {Alert::Type::YesNoCancel, "Panel/Yes", Alert::Button::Yes},
                 {Alert::Type::OkCancel, "Panel/Close", Alert::Button::Cancel},
                 {Alert::Type::OkCancel, nullptr, Alert::Button::Cancel},
                 {Alert::Type::YesNo, nullptr, Alert::Button::No},
                 {Alert::Type::Ok, nullptr, Alert::Button::Ok}};
    for (const auto& [type, button, answer] : cases) {
        const auto promise = Alert::ShowNonLocalized(type, "<b>Leave?</b>", "Really?");
        application.RunFor(0.5);
        if (button)
            Hand::Click(button);
        else
            Tap(Key::Escape);
        // A pending promise becomes an empty optional, which equals none of the answers in the
        // table, so a missing answer fails the check and its value is not asked for.
        EXPECT_EQ(promise.isResolved() ? std::optional(promise.value()) : std::nullopt, answer);
        Popup<>::DestroyAll();
    }
}

TEST_F(Popups, KeysGoToWhatIsPressedNextAlsoWhenItComesLater) {
    auto& popup = *AlertPopup::Open();
    // Leaves only the close button to choose. The others appear one by one below, and the choice
    // moves on to each, from Close to No to Yes, until the player moves it himself.
    for (MenuButton* button : {&*popup.okButton, &*popup.yesButton, &*popup.noButton})
        button->object().SetActive(false);
    application.RunFor(0.5);
    Tap(Key::Right);
    EXPECT_EQ(chosen(), "Close");
    popup.noButton->object().SetActive(true);
    application.RunFrame();
    EXPECT_EQ(chosen(), "No");
    popup.yesButton->object().SetActive(true);
    application.RunFrame();
    EXPECT_EQ(chosen(), "Yes");
    popup.yesButton->object().SetActive(false);
    application.RunFrame();
    // From here on the choice is the player's own, so the button that comes back must not take it
    // away.
    Tap(Key::Up);
    popup.yesButton->object().SetActive(true);
    application.RunFrame();
    EXPECT_EQ(chosen(), "Close");  // where the player has gone himself
}

TEST_F(Popups, KeysAndControllersGoThroughScreens) {
    MainMenu::Open();
    application.RunFor(1);
    EXPECT_EQ(chosen(), "nothing");
    // The first arrow only makes a choice visible; the second one moves it.
    Tap(Key::Right);
    EXPECT_EQ(chosen(), "Career");  // it has the sun
    Tap(Key::Right);
    EXPECT_EQ(chosen(), "Versus");
    Tap(ControllerPart::LeftStickRight);
    EXPECT_EQ(chosen(), "Events");
    const auto warn = [&] {
        AlertPopup::Show(AlertPopup::Type::Ok, "Menus/Events/EndedTitle", "Menus/Events/Ended");
        application.RunFor(0.5);
    };
    warn();
    EXPECT_EQ(chosen(), "Ok");
    // Opens over the alert. The east button must close this one alone and bring the choice back to
    // the alert's Ok, which the Enter after it then presses.
    GenericErrorPopup::Open()->Init("Error", "<size=99>of outside</size>");
    application.RunFor(0.6);  // nobody has asked for it
    Tap(ControllerPart::EastButton);
    EXPECT_EQ(chosen(), "Ok");
    Tap(Key::Enter);
    EXPECT_FALSE(Popup<>::isShowingPopup());
    // The choice returns to where it was before both popups, not to where it first began.
    EXPECT_EQ(chosen(), "Events");
    warn();
    Tap(ControllerPart::SouthButton);
    EXPECT_FALSE(Popup<>::isShowingPopup());
    Tap(Key::Escape);
    EXPECT_EQ(Menu<>::current()->object().name, "MainMenu");
}

TEST_F(Popups, KeysNeverBeginWithWhatEndsSomethingForGood) {
    const auto answer =
        AlertPopup::Show(AlertPopup::Type::Warning, "General/Confirm", "Menus/MyTracksMenu/DeleteTrack");
    application.RunFor(0.5);
    Tap(Key::Enter);  // shows what the next one would press
    // The first Enter has chosen No and answered nothing. The second one presses it, so two hasty
    // presses still delete nothing.
    EXPECT_EQ(chosen(), "No");
    EXPECT_TRUE(answer.isPending());
    Tap(Key::Enter);
    ASSERT_TRUE(answer.isResolved());
    EXPECT_EQ(answer.value(), AlertPopup::Button::No);
}

// After a purchase, for one: Enter does not buy again, but the player goes on from where he was.
TEST_F(Popups, OnlyAnArrowLeadsBackToWhatEndsSomethingForGood) {
    AlertPopup::Show(AlertPopup::Type::Warning, "General/Confirm", "Menus/MyTracksMenu/DeleteTrack");
    application.RunFor(0.5);
    Tap(Key::Up);
    Tap(Key::Up);
    EXPECT_EQ(chosen(), "Yes");
    ActionSuccessPopup::Open();
    application.RunFor(0.5);
    Tap(Key::Escape);
    // The choice was on Yes before the other popup came, but falls back to No when that one
    // closes. An arrow then brings Yes back.
    EXPECT_EQ(chosen(), "No");
    Tap(Key::Down);
    EXPECT_EQ(chosen(), "Yes");
}

TEST_F(Popups, AHastySecondEnterCallsNothingOff) {
    MainMenu::Open();
    application.RunFor(1);
    Tap(Key::Right);
    auto* spinner = GenericActivitySpinnerPopup::Open();
    application.RunFor(0.5);
    // Must neither close the spinner nor press the menu button beneath it, which is still the
    // chosen one once the spinner is gone.
    Tap(Key::Enter);
    EXPECT_EQ(Popup<>::current(), spinner);
    spinner->Close();
    application.RunFor(0.5);
    EXPECT_EQ(chosen(), "Career");
}

TEST_F(Popups, AHastySecondPressOfTheBackKeyIsForTheSamePopup) {
    auto* const below = AlertPopup::Open();
    GenericErrorPopup::Open()->Init("Error", "Try again.");
    application.RunFor(0.5);
    // The second press begins 0.15 seconds after the first, when the upper popup is already on its
    // way out. It must not pass on to the alert below, which only a press after a longer pause may
    // close.
    for (int i = 0; i < 2; ++i) {
        Keys::Press(Key::Escape);
        application.RunFor(0.07);
        Keys::Release(Key::Escape);
        application.RunFor(0.08);
    }
    application.RunFor(0.5);
    EXPECT_EQ(Popup<>::current(), below);
    Tap(Key::Escape);
    EXPECT_NE(Popup<>::current(), below);
}

// The throttle is an arrow, too.
TEST_F(Popups, AnArrowThatIsHeldDoesNothingToAScreenThatComes) {
    Service<EventSystem>();
    Keys::Press(Key::Down);
    application.RunFor(1);
    AlertPopup::Show(AlertPopup::Type::YesNo, "General/Confirm", "Menus/MyTracksMenu/DeleteTrack");
    // The arrow has been down since before the alert and stays down for two seconds more, yet Yes
    // remains chosen. Only letting go and pressing anew moves on to No.
    application.RunFor(2);
    EXPECT_EQ(chosen(), "Yes");
    Keys::Release(Key::Down);
    application.RunFor(0.1);
    Keys::Press(Key::Down);
    application.RunFor(0.1);
    EXPECT_EQ(chosen(), "No");
    // Keys are set through static functions and not through the fixture, so the key is let go
    // before the test ends.
    Keys::Release(Key::Down);
}
