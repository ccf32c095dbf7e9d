/*
 * Drives the UI controls as a player would, with touches, keys and controller parts, and checks
 * what they report, which one is chosen and in places what the screen shows. The tests share a
 * fixture whose helpers put controls on one canvas and run a frame after each step of input, so
 * that the controls can react to it. Where keys are to choose and press something, the canvas gets
 * takesKeys and as a rule the Chooser is told to begin. Time matters as much as order, since
 * several rules depend on how soon one press follows another, so tests run the clock on by set
 * amounts between them.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Template.h"
#include "engine/draw/Screen.h"
#include "engine/input/Controllers.h"
#include "engine/input/Keys.h"
#include "engine/input/Touches.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Chooser.h"
#include "engine/ui/Control.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/GridScroller.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Plate.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScrollKeys.h"
#include "engine/ui/Slab.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// An overlay on the screen of 1280 x 720 pixels, on which a finger presses and drags.
class Controls : public testing::Test {
protected:
    // Makes an object with a Rectangle and a Plate before it adds the T that is returned. The
    // corner {0, 0} makes the position the lower left one, so {100, 100, 200, 80} reaches from 100
    // to 300 across and from 100 to 180 upwards, measured from the parent or, without one, from
    // the canvas.
    template <class T>
    T& Add(const Rect& place, SceneObject* parent = nullptr) {
        SceneObject& object = SceneObject::Create("control", parent ? parent : &canvas.object());
        Rectangle& rectangle = object.Add<Rectangle>();
        rectangle.SetCorner({0, 0});
        rectangle.SetPosition({place.x, place.y});
        rectangle.SetSize(place.size());
        object.Add<Plate>();
        return object.Add<T>();
    }

    void Press(const Vector2& position) {
        Touches::Begin(position);
        application.RunFrame();
    }
    void Drag(const Vector2& position) {
        Touches::Move(position);
        application.RunFrame();
    }
    // Takes no position, because the finger is lifted wherever the last Press or Drag has put it.
    void Release() {
        Touches::End();
        application.RunFrame();
    }
    void Click(const Vector2& position) {
        Press(position);
        Release();
    }
    // Down and up fall into separate frames. Tests about slow frames call Keys directly instead,
    // to get both into one.
    void Tap(Key key) {
        Keys::Press(key);
        application.RunFrame();
        Keys::Release(key);
        application.RunFrame();
    }
    // Moves the part to 1 and back to 0 with a frame for each, so that the engine sees it both
    // pressed and let go.
    void Tap(ControllerPart part) {
        for (const float value : {1.0f, 0.0f}) {
            Controllers::Move(part, value);
            application.RunFrame();
        }
    }
    /// All ways to press a button at {100, 100, 200, 80}.
    const std::vector<std::function<void()>> presses{[this] {
                                                         Click({200, 140});
                                                     },
                                                     [this] { Tap(Key::Enter); },
                                                     [this] { Tap(ControllerPart::SouthButton); }};

    // Members are made in the order in which they stand here, so the application is there before
    // the service is fetched and the canvas is created. The lambdas above only keep this and use
    // the other members when they are called, later.
    Application application;
    EventSystem& events = Service<EventSystem>();
    Canvas& canvas = SceneObject::Create("canvas").Add<Canvas>();
};

// Clicks one pixel on either side of the left edge at 100, then lets go at 500, beyond the right
// edge at 300, which must release the button without a click.
TEST_F(Controls, AButtonIsClickedWhereItIsSeen) {
    int clicks = 0;
    Button& button = Add<Button>({100, 100, 200, 80});
    button.onClick.Add([&] { ++clicks; });
    application.RunFrame();
    Click({99, 140});
    EXPECT_EQ(clicks, 0);
    Click({101, 140});
    EXPECT_EQ(clicks, 1);

    Press({200, 140});
    EXPECT_TRUE(button.isPressed());
    Drag({500, 140});
    Release();
    EXPECT_FALSE(button.isPressed());
    EXPECT_EQ(clicks, 1);  // it was let go beside it

    // Lies on the same place as the button and was added after it, so it takes the click.
    Plate& cover = Add<Plate>({100, 100, 200, 80});
    application.RunFrame();
    Click({200, 140});
    EXPECT_EQ(clicks, 1);
    // There are two plates on this object, the one that Add gives to every control and the one it
    // returns. Both have to let the finger through before the button gets it again.
    cover.isTouchable = cover.object().Find<Plate>()->isTouchable = false;
    Click({200, 140});
    EXPECT_EQ(clicks, 2);
}

// One page of a screen leads to the next one, whose button stands where the first one's did.
TEST_F(Controls, ADoubleClickIsForWhatItsFirstHalfHasPressed) {
    canvas.takesKeys = true;
    int steps = 0, ends = 0;
    Button& onward = Add<Button>({100, 100, 200, 80});
    Button& end = Add<Button>({100, 100, 200, 80});
    Button& step = Add<Button>({310, 100, 60, 80});
    // Shows one of the two buttons that share a place and hides the other, as a change of page
    // does, then runs a frame with the new state.
    const auto begin = [&](bool isAtStart) {
        onward.object().SetActive(isAtStart);
        end.object().SetActive(!isAtStart);
        application.RunFrame();
    };
    onward.onClick.Add([&] { begin(false); });
    end.onClick.Add([&] { ++ends; });
    step.onClick.Add([&] { ++steps; });
    const auto tap = [&] {
        Keys::Press(Key::Enter);
        application.RunFrame();
        Keys::Release(Key::Enter);
        application.RunFrame();
    };
    // Hides the fixture's list of the same name. The click is at 290, inside the button that ends
    // at 300 but only 30 pixels from the click at 320 on its neighbour further down, so nearness
    // alone cannot decide what belongs to a double click.
    const std::vector<std::function<void()>> presses{[&] { Click({290, 140}); }, tap};
    for (const double frame : {Clock::fixedStep, 0.12})  // also where few pictures come in a second
        for (const auto& press : presses) {
            begin(true);
            Service<Chooser>().Begin();
            Service<Chooser>().GoOn(onward);
            ends = 0;
            // The first press is for onward, whose handler puts end in its place. The other two
            // come so soon that they still belong to the first, and end must not count them.
            for (int i = 0; i < 3; ++i) press();
            EXPECT_TRUE(end.isActive());
            EXPECT_EQ(ends, 0);
            // Waits a little longer than a double click may take, measured in unscaled time, so
            // that the next press stands for itself and counts.
            const double later = application.clock.unscaledTime + EventSystem::doubleClickTime + 0.1;
            while (application.clock.unscaledTime < later) application.loop.RunFrame(frame);
            press();
            EXPECT_EQ(ends, 1);
        }
    // What stays gets every press, and so does its neighbour.
    Click({290, 140});
    for (int i = 0; i < 3; ++i) Click({320, 140});
    // One from the last round of the loop and one from the click at 290, which follows at once and
    // counts all the same, because the button had not just come into its place.
    EXPECT_EQ(ends, 2);
    EXPECT_EQ(steps, 3);
}

TEST_F(Controls, WhatComesUnaskedTakesNoPressBeforeItIsSeen) {
    // Counts the way back in the same number as the button's clicks, so that one check serves
    // every way to press, Escape included.
    struct Page : Component, BackTarget {
        int presses = 0;
        void OnBack() override { ++presses; }
    };
    canvas.takesKeys = true;
    Button& button = Add<Button>({100, 100, 200, 80});
    Page& page = canvas.object().Add<Page>();
    button.onClick.Add([&] { ++page.presses; });
    // A copy, since the fixture's list is const and Escape has to be added to it.
    auto ways = presses;
    ways.emplace_back([&] { Tap(Key::Escape); });
    for (const auto& press : ways) {
        Service<Chooser>().Begin();
        button.object().SetActive(false);  // a race has none
        application.RunFrame();
        button.object().SetActive(true);
        page.presses = 0;
        events.BeginUnasked();
        // Events stay off for as long as this handle is held, and assigning nullptr to it switches
        // them on again. The second spent that way does not count as time in which the page was
        // seen, so a press right afterwards is still ignored, while one that comes 0.6 seconds
        // later is taken.
        auto loading = events.SwitchOff();
        application.RunFor(1);
        loading = nullptr;
        press();
        EXPECT_EQ(page.presses, 0);
        application.RunFor(0.6);
        press();
        EXPECT_EQ(page.presses, 1);
        application.RunFor(1);
    }
}

// Whoever is ignored presses again, and some press everything twice.
TEST_F(Controls, WhatSpendsSomethingTakesNoHastySecondPress) {
    canvas.takesKeys = true;
    int purchases = 0;
    Button& price = Add<Button>({100, 100, 200, 80});
    price.onClick.Add([&] { ++purchases; });
    KeyHint& hint = price.object().Add<KeyHint>();
    hint.isFirst = hint.isFinal = true;
    // Another thing to press, at which the click at 500 and the key Right arrive further down.
    Add<Button>({400, 100, 200, 80});
    for (const auto& press : presses) {
        purchases = 0;
        events.BeginUnasked();
        application.RunFor(0.4);
        // Five presses with 0.2 seconds after each go on until 1.4 seconds after BeginUnasked.
        // That is well past the 0.6 after which a plain button reacts in the test above, and still
        // none counts, so an ignored press has to begin the wait anew.
        for (int i = 0; i < 5; ++i) {
            press();
            application.RunFor(0.2);
        }
        EXPECT_EQ(purchases, 0);
        // Together with the 0.2 seconds after the last press this makes a pause of 0.5. Then the
        // first press buys and the second, which follows at once, does not.
        application.RunFor(0.3);
        for (int i = 0; i < 2; ++i) press();
        EXPECT_EQ(purchases, 1);
        for (int i = 0; i < 3; ++i) {  // three times a second
            application.RunFor(0.3);
            press();
        }
        // The one from before and three more, since presses 0.3 seconds apart are no longer hasty.
        EXPECT_EQ(purchases, 4);
        application.RunFor(0.5);
    }
    // The wait begins when a finger comes down, not when it is lifted.
    Press({200, 140});
    application.RunFor(0.3);
    Release();
    Click({200, 140});
    // Two more than the 4 of the last round: the press that was held for 0.3 seconds and the click
    // right after it. Were the wait counted from the release, that click would be ignored and this
    // would be 5.
    EXPECT_EQ(purchases, 6);
    application.RunFor(0.5);
    purchases = 1;
    // Who has just pressed something else means it.
    Click({500, 140});
    Click({200, 140});
    EXPECT_EQ(purchases, 2);
    application.RunFor(0.5);
    // Right leads to the other button and Enter presses that one, then Left leads back and Enter
    // buys. The presses go to different buttons in turn, so the second Enter is not a hasty repeat
    // of the first.
    Tap(Key::Right);
    Tap(Key::Enter);
    Tap(Key::Left);
    Tap(Key::Enter);
    EXPECT_EQ(purchases, 3);
}

TEST_F(Controls, AWayThatSeveralScreensHaveIsNobodysChoiceOnTheNextOne) {
    canvas.takesKeys = true;
    Button& way = Add<Button>({100, 100, 200, 80});
    way.object().Add<KeyHint>().isLast = true;
    const Button& row = Add<Button>({100, 300, 200, 80});
    auto& chooser = Service<Chooser>();
    chooser.Begin();
    chooser.GoOn(way);
    application.RunFrame();
    EXPECT_EQ(chooser.chosen(), &way);
    // The button with isLast was chosen and is still active, so nothing but the new screen makes
    // the choice pass to the row.
    events.BeginScreen();
    application.RunFrame();
    EXPECT_EQ(chooser.chosen(), &row);
}

TEST_F(Controls, AListCutsNothingOffTheRingAroundItsRow) {
    canvas.takesKeys = true;
    ClipArea& list = Add<ClipArea>({540, 320, 200, 80});
    Add<Button>({0, 0, 200, 80}, &list.object());
    // Reads the red of a pixel 6 below the lower edge of the list, halfway along it. The button
    // fills the list exactly, so its ring can only be seen there if it is drawn beyond the area
    // that clips the row.
    const auto beside = [&] {
        application.RunFrame();
        return Screen::Capture().At(640, 320 - 6)[0];
    };
    // Has to be read before the Chooser begins, as the picture without a ring to compare with.
    const auto without = beside();
    Service<Chooser>().Begin();
    EXPECT_NE(beside(), without);
}

TEST_F(Controls, WhatCoversTheScreenCoversWhatAListHasBeyondItToo) {
    // Begins at 1400, beyond the right edge of the screen at 1280, like a row that a list has
    // scrolled away.
    const Button& beyond = Add<Button>({1400, 100, 200, 80});
    application.RunFrame();
    EXPECT_TRUE(beyond.isInReach());
    Add<Button>({100, 100, 1000, 80});
    application.RunFrame();
    EXPECT_TRUE(beyond.isInReach());
    // Only this one covers the whole screen. The button before it is 1000 wide and 80 high, and
    // leaves what lies outside in reach.
    Add<Button>({0, 0, 1280, 720});
    application.RunFrame();
    EXPECT_FALSE(beyond.isInReach());
}

TEST_F(Controls, NothingReactsWhileItsGroupOrAllEventsAreOff) {
    int clicks = 0;
    CanvasGroup& group = Add<CanvasGroup>({0, 0, 400, 400});
    Button& button = Add<Button>({100, 100, 200, 80}, &group.object());
    button.onClick.Add([&] { ++clicks; });
    application.RunFrame();
    group.isInteractable = false;
    Click({200, 140});
    EXPECT_EQ(clicks, 0);
    group.isInteractable = true;

    Press({200, 140});
    // The button lets go at once, without a frame in between. The release and the click that
    // follow while events are off must not count either.
    auto off = events.SwitchOff();
    EXPECT_FALSE(button.isPressed());
    Release();
    Click({200, 140});
    EXPECT_EQ(clicks, 0);
    off = nullptr;
    // Without this wait the next click could pass for the second half of a double click with the
    // ones before.
    application.RunFor(EventSystem::doubleClickTime);
    Click({200, 140});
    EXPECT_EQ(clicks, 1);
}

// The slider is 200 wide and starts at 100, so the finger at 201 stands for 101 / 200 of 10, or
// 5.05, which becomes 5. At 204 it would be 5.2, again 5, so nothing is reported. At 900 the value
// stops at 10, and setting it to 10 once more is no change.
TEST_F(Controls, ASliderFollowsTheFingerBeyondItsEnds) {
    Slider& slider = Add<Slider>({100, 100, 200, 40});
    slider.most = 10;
    slider.isWhole = true;
    std::vector<float> changes;
    slider.onChange.Add([&](float value) { changes.push_back(value); });
    application.RunFrame();
    Press({201, 120});
    Drag({204, 120});
    Drag({900, 300});
    slider.SetValue(10);
    EXPECT_EQ(changes, (std::vector<float>{5, 10}));
}

struct Tip : Component, HoverTarget {
    int enters = 0, exits = 0;
    void OnPointerEnter() override { ++enters; }
    void OnPointerExit() override { ++exits; }
};

TEST_F(Controls, AFieldShowsWhereThePlayerTypes) {
    SceneObject& object = Resources::Load<Template>("Interface/Field")->Instantiate(&canvas.object());
    InputField& field = *object.Find<InputField>();
    application.RunFrame();
    // Long enough not to fit into the line, so the text has to be shifted for its end to be seen.
    field.SetText(std::string(60, 'm'));
    field.Select();
    application.RunFrame();
    const Rectangle& line = field.label->rectangle();
    // Where a character is seen within the line: its place in the text plus the shift of the line.
    // Character 60 is the place behind the last letter, where typing goes on.
    const auto placeInRoom = [&](size_t character) { return field.label->PlaceOf(character) + line.shift.x; };
    EXPECT_LT(placeInRoom(60), line.size().x);
    EXPECT_GT(placeInRoom(60), line.size().x / 2);

    // Control and A were up again before a slow frame began.
    Keys::Press(Key::Home);
    application.RunFrame();
    application.RunFrame();
    EXPECT_EQ(placeInRoom(0), 0);
    Keys::Press(Key::LeftControl);
    Keys::Press(Key::A);
    Keys::Release(Key::A);
    Keys::Release(Key::LeftControl);
    application.RunFrame();
    Keys::Type("x");
    application.RunFrame();
    application.RunFrame();
    // One letter is left of the 60 only if Control and A have selected them all, although both
    // keys were up again when the frame began. The shift must be gone as well, since so short a
    // text fits.
    EXPECT_EQ(field.text(), "x");
    EXPECT_EQ(placeInRoom(0), 0);

    // Enter ends typing, shows what the next one would press, and leads back to it.
    canvas.takesKeys = true;
    for (const bool isTyping : {false, false, true}) {
        Keys::Press(Key::Enter);
        application.RunFrame();
        Keys::Release(Key::Enter);
        application.RunFrame();
        EXPECT_EQ(field.hasKeyboard(), isTyping);
    }
}

TEST_F(Controls, NobodyNeedsAKeyboardToLeaveAField) {
    canvas.takesKeys = true;
    // Moves an object to a height and hands it back, so that the field can be placed and looked up
    // in one expression.
    const auto place = [&](SceneObject& object, float y) {
        object.Find<Rectangle>()->SetPosition({0, y});
        return &object;
    };
    const auto fields = Resources::Load<Template>("Interface/Field");
    InputField& field = *place(fields->Instantiate(&canvas.object()), 100)->Find<InputField>();
    Button& below = Add<Button>({540, 100, 200, 80});
    application.RunFrame();
    const auto tap = [&](ControllerPart part) {
        Controllers::Move(part, 1);
        application.RunFrame();
        Controllers::Move(part, 0);
        application.RunFrame();
    };
    Chooser& chooser = Service<Chooser>();
    chooser.Begin();
    application.RunFor(1);
    const std::vector<std::function<void()>> waysOut{[&] { tap(ControllerPart::EastButton); },
                                                     [&] { tap(ControllerPart::PadDown); },
                                                     [&] {
                                                         Click({20, 20});
                                                     }};
    for (const auto& leave : waysOut) {
        chooser.Begin();
        // Every round starts from the chosen field, whatever the way out before has left chosen.
        // The South button then begins the typing.
        chooser.GoOn(field);
        application.RunFor(1);
        tap(ControllerPart::SouthButton);
        EXPECT_TRUE(field.hasKeyboard());
        leave();
        EXPECT_FALSE(field.hasKeyboard());
        EXPECT_FALSE(field.isPressed());
        // Only the second way, PadDown, moves on to the button below. Functions cannot be compared
        // with each other, so their addresses are, which works because the loop takes them by
        // reference and not as copies.
        EXPECT_EQ(chooser.chosen() == &below, &leave == &waysOut[1]);
    }
}

TEST_F(Controls, TheEnterThatPressesAButtonIsNotForAFieldThatComesWithIt) {
    canvas.takesKeys = true;
    InputField& field =
        *Resources::Load<Template>("Interface/Field")->Instantiate(&canvas.object()).Find<InputField>();
    Button& button = Add<Button>({540, 100, 200, 80});
    // The field gets the keyboard while the button is handling Enter. As Enter also ends typing in
    // a field, the same key press would take the keyboard away again if it were passed on.
    button.onPointerDown.Add(button, [&] { field.Select(); });
    application.RunFrame();
    Service<Chooser>().Begin();
    Service<Chooser>().GoOn(button);
    Keys::Press(Key::Enter);
    application.RunFrame();
    EXPECT_TRUE(field.hasKeyboard());
}

TEST_F(Controls, TabLeadsFromFieldToFieldHoweverSlowTheFrameIs) {
    const auto field = Resources::Load<Template>("Interface/Field");
    InputField* fields[] = {field->Instantiate(&canvas.object()).Find<InputField>(),
                            field->Instantiate(&canvas.object()).Find<InputField>()};
    application.RunFrame();
    fields[0]->Select();
    // All of this comes before a single frame, so the input has to be worked off in its order. The
    // letter a goes to the first field, b to the second, c replaces a, and d replaces b after the
    // third Tab.
    for (const char* text : {"a", "b", "c"}) {
        Keys::Type(text);
        Keys::Press(Key::Tab);
        Keys::Release(Key::Tab);
    }
    Keys::Type("d");
    application.RunFrame();
    EXPECT_EQ(fields[0]->text(), "c");  // all that stood there was selected
    EXPECT_EQ(fields[1]->text(), "d");
}

TEST_F(Controls, AListThatDropsDownBeginsWithTheChoice) {
    canvas.takesKeys = true;
    DropDown& dropDown = Add<DropDown>({100, 500, 300, 50});
    // Gives Aa to Za the numbers 0 to 25, so that Sweden behind them is 26 and the value 12 is Ma.
    for (char letter = 'A'; letter <= 'Z'; ++letter) dropDown.choices.push_back({letter, 'a'});
    dropDown.choices.emplace_back("Sweden");
    dropDown.SetValue(12);
    Service<Chooser>().Begin();
    const auto tap = [&](Key key) {
        Keys::Press(key);
        application.RunFrame();
        Keys::Release(key);
        application.RunFor(0.5);
    };
    application.RunFrame();
    // The first Enter opens the list and the second takes what it begins with, which must be the
    // current choice and not the first row.
    for (int i = 0; i < 2; ++i) tap(Key::Enter);
    EXPECT_FALSE(dropDown.isOpen());
    EXPECT_EQ(dropDown.value(), 12);
    tap(Key::Enter);
    // The letters have to count as one word, though they come 0.2 seconds apart. S alone would do
    // for Sa, number 18, and a w taken by itself would lead to Wa, number 22.
    for (const char* text : {"S", "w", "e"}) {
        Keys::Type(text);
        application.RunFor(0.2);
    }
    tap(Key::Enter);
    EXPECT_EQ(dropDown.value(), 26);
}

TEST_F(Controls, TheMouseEntersAndLeaves) {
    Tip& tip = Add<Tip>({100, 100, 200, 80});
    application.RunFrame();
    // Outside, inside, inside and outside again, with no finger down. The step from 110 to 120
    // stays on the control and must not count as another entry.
    for (const Vector2 place : {Vector2(90, 140), Vector2(110, 140), Vector2(120, 140), Vector2(310, 140)}) {
        Touches::Move(place);
        application.RunFrame();
    }
    EXPECT_EQ(tip.enters, 1);
    EXPECT_EQ(tip.exits, 1);
}

TEST_F(Controls, ArrowsScrollAListWithNothingToPress) {
    canvas.takesKeys = true;
    ScrollView& list = Add<ScrollView>({400, 100, 200, 200});
    list.object().Add<ScrollKeys>();
    list.content = SceneObject::Create("content", &list.object()).Add<Rectangle>();
    // Three times as high as the list, so there are 400 pixels to scroll through.
    list.content->SetSize({200, 600});
    Button& above = Add<Button>({400, 400, 200, 80});
    application.RunFrame();
    Service<Chooser>().Begin();
    Service<Chooser>().GoOn(above);
    const auto press = [&](Key key, int count) {
        for (int i = 0; i < count; ++i) {
            Keys::Press(key);
            application.RunFrame();
            Keys::Release(key);
            application.RunFor(1);
        }
    };
    // The choice starts on the button above, so Down first has to lead into the list and then
    // scrolls it to its end.
    press(Key::Down, 8);
    EXPECT_EQ(list.scrolled(), list.farthest());
    press(Key::Up, 8);
    EXPECT_EQ(list.scrolled().y, 0);
    // Up has scrolled the list back to its top first and then led out of it, to the button.
    EXPECT_EQ(Service<Chooser>().chosen(), &above);

    // Whoever scrolls it goes on with it, also where keys have begun with it by themselves.
    above.object().SetActive(false);
    application.RunFrame();
    press(Key::Down, 1);
    above.object().SetActive(true);
    above.object().Add<KeyHint>().isFirst = true;
    application.RunFrame();
    EXPECT_EQ(Service<Chooser>().chosen(), list.object().Find<ScrollKeys>());
}

TEST_F(Controls, ARowIsNoPartOfAButton) {
    Slab& free = Add<Slab>({100, 100, 200, 80});
    ScrollView& list = Add<ScrollView>({400, 100, 200, 80});
    list.object().Add<ScrollKeys>();
    list.content = SceneObject::Create("content", &list.object()).Add<Rectangle>();
    Slab& row = Add<Slab>({0, 0, 200, 80}, &list.content->object());
    // Holds the row to the top of the content, so that it fills the list's view whether the
    // content is 80 or 600 high.
    row.rectangle().SetCorner({0, 1});
    free.look = row.look = Slab::Look::Go;
    // The view is 80 high, so with 80 there is nothing to scroll and with 600 there is.
    for (const float height : {80, 600}) {  // its keys are out of use, or not
        list.content->SetCorner({0, 1});
        list.content->SetSize({200, height});
        application.RunFrame();
        Press({500, 140});
        application.RunFor(0.2);
        const Image screen = Screen::Capture();
        // Compares the middle of the pressed row with the middle of the free slab, 4 pixels from
        // the lower and the upper edge. The finger is on the row alone, so any effect it had on
        // the row's look there would make the two differ.
        for (const int y : {104, 176}) EXPECT_EQ(screen.At(500, y), screen.At(200, y)) << height;
        Release();
    }
}

TEST_F(Controls, ArrowsReachEachRowOfAListHoweverSmallItsButtonsAre) {
    canvas.takesKeys = true;
    ScrollView& list = Add<ScrollView>({100, 100, 300, 460});
    list.object().Add<ClipArea>();
    list.content = SceneObject::Create("content", &list.object()).Add<Rectangle>();
    // Eight places of 116 each, 928 in all, of which the list shows 460. A button takes only 72 of
    // its place, and the empty place widens the gap between its neighbours from 44 to 160, which
    // the arrows must not take for the end of the list.
    list.content->SetSize({300, 8 * 116});
    std::vector<Button*> rows;  // the lowest first
    for (float i = 0; i < 8; ++i)
        if (i != 4)  // the player's own on a board has none
            rows.push_back(&Add<Button>({100, i * 116 + 22, 84, 72}, &list.content->object()));
    list.SetScrolled({0, 0});
    application.RunFrame();
    Service<Chooser>().Begin();
    Service<Chooser>().GoOn(*rows.back());
    // The key is held for 2 seconds and not tapped, so its repeats have to make the six steps
    // between the seven buttons.
    for (const auto& [key, last] : {std::pair(Key::Down, rows.front()), std::pair(Key::Up, rows.back())}) {
        Keys::Press(key);
        application.RunFor(2);
        Keys::Release(key);
        application.RunFrame();
        EXPECT_EQ(Service<Chooser>().chosen(), last);
    }
}

// Offers 1000 rows of one height and has the scroller provide a view for each from the same
// template, which lets it hand out again one that has become free.
struct Rows : GridScroller::Source {
    int count = 1000;
    int made = 0;
    int GetNumberOfCells(GridScroller&) override { return count; }
    float GetCellViewSize(GridScroller&, int) override { return 50; }
    CellView& GetCellView(GridScroller& scroller, int) override {
        ++made;
        return scroller.TakeCellView(*row);
    }
    std::shared_ptr<Template> row = Resources::Load<Template>("Interface/Button");
};

TEST_F(Controls, AListHasViewsOnlyForTheRowsThatAreSeen) {
    GridScroller& list = Add<GridScroller>({100, 100, 200, 200});
    list.content = SceneObject::Create("content", &list.object()).Add<Rectangle>();
    list.spacing = 10;
    Rows rows;
    list.SetSource(&rows);
    application.RunFrame();
    // A row takes 50 and a gap of 10, so row 3 begins at 180, within the 200 that are seen, and
    // row 4 at 240, below them.
    EXPECT_TRUE(list.CellViewAt(0) && list.CellViewAt(3));
    EXPECT_FALSE(list.CellViewAt(4));

    list.SetScrolled({0, list.ScrollPositionOf(500)});
    application.RunFrame();
    EXPECT_FALSE(list.CellViewAt(499));
    EXPECT_TRUE(list.CellViewAt(500) && list.CellViewAt(501));
    EXPECT_LE(list.content->object().children().size(), 5u);

    // Each row keeps its view when all are filled anew, also while there is one to spare.
    for (const float beyond : {45, 0}) {
        // At 45 beyond its top, row 500 still shows its last 5 pixels and row 504, which begins at
        // 240, has come in before 245, so five views are needed. Back at 0 four are enough and one
        // is to spare.
        list.SetScrolled({0, list.ScrollPositionOf(500) + beyond});
        application.RunFrame();
    }
    const CellView* const view = list.CellViewAt(500);
    list.ReloadInPlace();
    application.RunFrame();
    // Compares the objects themselves, since a view swapped with the spare one would show the same
    // row and yet be another.
    EXPECT_EQ(list.CellViewAt(500), view);

    // A button in a row loses the finger to the list, and the list does not come to rest past its end.
    list.SetScrolled(list.farthest());
    application.RunFrame();
    Press({200, 150});
    Drag({200, 170});
    EXPECT_TRUE(list.isDragged());
    Drag({200, 270});
    // The finger has gone up by 120 since it came down, but past its end the list follows only
    // part of the way. After the release it has 2 seconds to return.
    EXPECT_GT(list.scrolled().y, list.farthest().y + 20);
    EXPECT_LT(list.scrolled().y, list.farthest().y + 90);
    Release();
    application.RunFor(2);
    EXPECT_FLOAT_EQ(list.scrolled().y, list.farthest().y);

    list.object().Find<Rectangle>()->SetWidth(300);  // as in a window that a player pulls wider
    application.RunFrame();
    EXPECT_FLOAT_EQ(list.content->size().x, 300);
}

}  // namespace
