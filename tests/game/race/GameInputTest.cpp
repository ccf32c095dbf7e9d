/*
 * Checks how keys, controllers and on-screen buttons become the controls of a race. A small
 * component stands in for the race: in each fixed step it clears the buttons, reads the bound
 * input and counts the requests to restart and to pause. The tests press something, run frames of
 * a chosen length and then look at the controls or the counts. One test sets the input directly,
 * without the component, to see what the permissions let through.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Service.h"
#include "game/race/GameInput.h"
#include "game/race/HudInputDevice.h"
#include "game/race/PlayerInput.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

/// Reads the keys in every fixed step, as a race does.
struct Race : Component {
    // Public, so that a test can switch on the automatic throttle or report a respawn between
    // frames.
    GameInput input;
    int restarts = 0, pauses = 0;

    void OnFixedStep() override {
        input.ClearRaceButtons();
        input.UpdateBoundInput(Service<PlayerInput>());
        restarts += input.restart();
        pauses += input.pause();
        // Whoever acts on a request takes it back. A request counted in this step is therefore no
        // longer set when the step ends.
        input.SetRestart(false);
        input.SetPause(false);
    }
};

struct GameInputTest : testing::Test {
    Application application;
    Race& race = SceneObject::Create("Race").Add<Race>();

    // By default a frame is as long as one fixed step, so a count of frames can be read as a count
    // of steps.
    void RunFrames(int count, double length = Clock::fixedStep) {
        for (int i = 0; i < count; ++i) application.loop.RunFrame(length);
    }
};

}  // namespace

TEST_F(GameInputTest, RidesByKeysAndControllers) {
    RunFrames(1);
    Keys::Press(Key::X);
    Controllers::Move(ControllerPart::LeftStickRight, 0.8f);
    RunFrames(1);
    EXPECT_TRUE(race.input.controls().throttle && race.input.controls().leanRight);
    EXPECT_FALSE(race.input.controls().brake || race.input.controls().leanLeft);
    Keys::Release(Key::X);
    RunFrames(1);
    EXPECT_FALSE(race.input.controls().throttle);
}

TEST_F(GameInputTest, TheFirstPressOfTheAutomaticThrottleDrivesAndTheNextHoldsBack) {
    race.input.hasAutoThrottle = true;
    RunFrames(1);
    // In the frame of the press, go tells whether this was the first press. Five frames later go
    // is off again in both cases, and the throttle is off after a first press but on after a later
    // one.
    const auto press = [&](bool isFirst) {
        Keys::Press(Key::Up);
        RunFrames(1);
        EXPECT_EQ(race.input.controls().go, isFirst);
        RunFrames(5);
        EXPECT_EQ(race.input.controls().throttle, !isFirst) << "held back";
        EXPECT_FALSE(race.input.controls().go);
        Keys::Release(Key::Up);
        RunFrames(1);
        EXPECT_FALSE(race.input.controls().throttle);
    };
    press(true);
    press(false);
    // A respawn begins the count anew, so the next press is a first one again.
    race.input.OnRespawn();
    press(true);
}

TEST_F(GameInputTest, DropsWhatIsForbidden) {
    PlayerPermissions permissions{.allowPlayerToThrottle = false};
    GameInput input;
    const auto pressAll = [&] {
        input.SetThrottle(true);
        input.SetGo(true);
        input.SetBrake(true);
        input.SetLeanLeft(true);
        input.SetRestart(true);
    };
    input.permissions = &permissions;
    pressAll();
    EXPECT_FALSE(input.startRace());
    EXPECT_TRUE(input.controls().brake && input.controls().leanLeft && input.restart());
    // The assignment replaces the whole struct, so allowPlayerToThrottle is back at its default.
    // Brake, lean and restart were on after the first call and have to read false now, while
    // throttle and go still pass.
    permissions = {.allowPlayerInput = false};
    pressAll();
    EXPECT_TRUE(input.controls().throttle && input.controls().go);
    EXPECT_FALSE(input.controls().brake || input.controls().leanLeft || input.restart());
}

TEST_F(GameInputTest, RestartsOnceForEachPressOnEveryScreen) {
    RunFrames(1);
    // Seven frames last about 29 ms at 240 frames per second and 350 ms at 20. A short press must
    // not get lost between two steps, and a long one must not count twice.
    for (const double frame : {1.0 / 240, 1.0 / 60, 1.0 / 20}) {
        race.restarts = 0;
        for (int press = 0; press < 5; ++press) {
            Keys::Press(Key::R);
            RunFrames(7, frame);
            Keys::Release(Key::R);
            RunFrames(7, frame);
        }
        EXPECT_EQ(race.restarts, 5) << frame;
    }
}

TEST_F(GameInputTest, DoesNotPauseAgainByTheKeyThatEndedThePause) {
    RunFrames(1);
    application.clock.timeScale = 0;
    Keys::Press(Key::Escape);
    // The key goes down while time stands still and is still held when time runs again, yet it
    // must not count as a new press.
    RunFrames(1);
    application.clock.timeScale = 1;
    RunFrames(5);
    EXPECT_EQ(race.pauses, 0);
}

TEST_F(GameInputTest, KeepsThePlayersBindings) {
    PlayerInput& input = Service<PlayerInput>();
    input.Listen(input.throttle);
    // Escape ends the listening without becoming a binding, so the throttle keeps its four.
    Keys::Press(Key::Escape);
    RunFrames(1);
    EXPECT_FALSE(input.isListening());
    EXPECT_EQ(input.throttle.bindings.size(), 4u);

    input.brake.bindings = {Key::B};
    input.SaveBindings();
    // With the service removed, the next access creates a new one, which can know the key B only
    // from what was saved.
    input.RemoveNow();
    EXPECT_EQ(Service<PlayerInput>().brake.bindings, std::vector<Binding>{Key::B});
    PlayerInput::ClearBindings();
    EXPECT_EQ(Service<PlayerInput>().brake.bindings.size(), 5u);
}

TEST_F(GameInputTest, ButtonsOfAnOverlayActLikeAController) {
    EXPECT_FALSE(HudInputDevice::instance());
    HudInputDevice::Enable();
    // Both buttons stay on for three frames. The pause counts once, while the lean lasts until the
    // state is cleared.
    HudInputDevice::instance()->pause = HudInputDevice::instance()->leanLeft = true;
    RunFrames(3);
    EXPECT_EQ(race.pauses, 1);
    EXPECT_TRUE(race.input.controls().leanLeft);
    HudInputDevice::instance()->ClearInputState();
    RunFrames(2);
    EXPECT_FALSE(race.input.controls().leanLeft);
}
