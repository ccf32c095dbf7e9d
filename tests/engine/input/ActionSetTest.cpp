/*
 * Defines a small set of actions and plays keys and controllers to it, to check presses, axes,
 * rebinding and saving as text. Input is queued by Keys and Controllers and takes effect in the
 * next frame, so the tests run a frame before they look. The set lives as a component on the
 * application's helper object.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/input/ActionSet.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// The axis takes the two actions by name, so it is declared after them. The first one is its
// negative side: close at 0.4 gives -0.4.
struct DoorInput : ActionSet {
    Action open{*this, "Open", {Key::O, Key::Up, Key::F1, ControllerPart::SouthButton}};
    Action close{*this, "Close", {Key::C, ControllerPart::LeftStickLeft}};
    AxisAction turn{close, open};
};

struct ActionSetTest : testing::Test {
    Application application;
    DoorInput& input = application.helper().object().Add<DoorInput>();

    // Down and up fall within one frame, and the action must still count as pressed in it.
    void Tap(Key key) {
        Keys::Press(key);
        Keys::Release(key);
        application.RunFrame();
    }
};

}  // namespace

TEST_F(ActionSetTest, ActsOnEveryBinding) {
    Tap(Key::O);
    EXPECT_TRUE(input.open.isPressed());
    application.RunFrame();
    EXPECT_FALSE(input.open.isPressed());

    // The last argument is the controller. A stick at 0.4 moves the axis but is too little for a
    // press.
    Controllers::Move(ControllerPart::LeftStickLeft, 0.4f, 1);
    application.RunFrame();
    EXPECT_FALSE(input.close.isPressed());
    EXPECT_FLOAT_EQ(input.turn.value(), -0.4f);
    Controllers::Move(ControllerPart::LeftStickLeft, 1, 2);
    application.RunFrame();
    EXPECT_TRUE(input.close.isPressed());
    // Controller 2 held the stick at 1; without it the 0.4 of controller 1 counts again.
    Controllers::Remove(2);
    application.RunFrame();
    EXPECT_FLOAT_EQ(input.turn.value(), -0.4f) << "the other controller stays";
}

TEST_F(ActionSetTest, NoStepHearsWhatWasForSomebodyElse) {
    struct Listener : Component {
        const Action* action = nullptr;
        int heard = 0;
        // Adds up over all steps, so a press that were new in two of them would count twice.
        void OnFixedStep() override { heard += action->isNewInStep(); }
    };
    Listener& listener = SceneObject::Create("listener").Add<Listener>();
    listener.action = &input.open;
    bool isForMenu = false;
    application.loop.AddWork(FrameLoop::Phase::Interface, [&] {
        if (isForMenu && Keys::wentDown(Key::O)) input.ForgetPresses();
    });
    // The first and third press reach the listener and the second is forgotten for the menu, hence
    // 1, 1, 2. However many steps run while the key is held, it counts once.
    for (const int heard : {1, 1, 2}) {
        Keys::Press(Key::O);
        application.RunFor(0.1);
        Keys::Release(Key::O);
        application.RunFor(0.1);
        EXPECT_EQ(listener.heard, heard);
        isForMenu = !isForMenu;
    }
}

TEST_F(ActionSetTest, BindsWhatIsPressedNext) {
    std::string refused;
    input.accepts = [](const Binding& binding) { return binding != Key::Escape; };
    input.onRefused = [&](Action&, const Binding& binding, std::string_view) { refused += binding.ToText(); };
    Tap(Key::X);
    input.Listen(input.open);
    Tap(Key::Escape);
    Tap(Key::C);
    // Escape is refused by accepts, C because close has it already. Neither ends the listening.
    EXPECT_EQ(refused, "Keyboard: EscapeKeyboard: C");
    Controllers::Move(ControllerPart::RightTrigger, 0.9f);
    application.RunFrame();
    EXPECT_FALSE(input.isListening());
    Tap(Key::Y);
    // The new binding goes to the end and the first one, O, drops out. Y came after the listening
    // had ended and changes nothing.
    EXPECT_EQ(input.open.bindings, (std::vector<Binding>{Key::Up, Key::F1, ControllerPart::SouthButton,
                                                         ControllerPart::RightTrigger}));
}

TEST_F(ActionSetTest, DoesNotBindTheKeyThatMadeItListen) {
    Tap(Key::X);
    // Listen is called in the very frame in which Enter went down, so that press is still fresh
    // and must be passed over.
    application.loop.AddWork(FrameLoop::Phase::Input, [this] {
        if (Keys::wentDown(Key::Enter)) input.Listen(input.open);
    });
    Tap(Key::Enter);
    EXPECT_TRUE(input.isListening());
    Tap(Key::Y);
    EXPECT_EQ(input.open.bindings.back(), Binding(Key::Y));
}

TEST_F(ActionSetTest, KeepsBindingsAsText) {
    input.open.bindings = {Key::PadPlus, ControllerPart::PadUp};
    const std::string text = input.ToText();
    DoorInput& other = application.helper().object().Add<DoorInput>();
    other.Load(text);
    EXPECT_EQ(other.open.bindings, input.open.bindings);
    EXPECT_EQ(other.close.bindings, input.close.bindings);

    // Unknown actions, keys and devices are skipped one by one, so P survives. Close is not
    // mentioned and keeps what it had.
    other.Load(R"({"Lock":["Keyboard: L"],"Open":["Keyboard: Hyper","Joystick: 1","Keyboard: P"]})");
    EXPECT_EQ(other.open.bindings, std::vector<Binding>{Key::P});
    EXPECT_EQ(other.close.bindings, input.close.bindings);
    // Text that cannot be read at all leaves the bindings alone.
    other.Load("no bindings");
    EXPECT_EQ(other.open.bindings, std::vector<Binding>{Key::P});
}
