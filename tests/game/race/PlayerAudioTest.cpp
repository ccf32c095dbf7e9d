/*
 * Rides one racer over a table by pressing the throttle key and follows the sound of his engine
 * through its states. The helper runs frames until a wanted state comes, so each check begins
 * where the one before it ended, and their order matters. At the end the sound must fall silent in
 * a pause, come back after it and stop at a restart.
 */
#include "engine/core/Application.h"
#include "engine/input/Keys.h"
#include "game/race/EngineAudio.h"
#include "game/race/PlayerAudio.h"
#include "tests/game/race/RaceTest.h"

using namespace Engine;
using State = EngineAudio::EngineState;

TEST(PlayerAudio, TheEngineDoesWhatTheRacerDoes) {
    Application application;
    TestRace race{
        {{.length = 40}, {.kind = TrackObstacle::Kind::Table, .length = 8, .height = 2}, {.length = 90}}};
    const Player& player = race.AddPlayer();
    EngineAudio& engine = *player.audio->engine;
    // Gives up after 600 frames. It also asks whether the sound is playing, so the right state in
    // silence fails too.
    const auto runUntil = [&](State state) {
        for (int i = 0; i < 600 && engine.engineState() != state; ++i) application.RunFrame();
        return engine.engineState() == state && engine.isPlaying();
    };
    EXPECT_EQ(engine.engineState(), State::Void);
    EXPECT_TRUE(runUntil(State::Startup));
    EXPECT_TRUE(runUntil(State::Idle));
    // Kept as a copy, because engine refers to the live sound and its pitch is read again under
    // load.
    const float slowPitch = engine.speedPitch;
    Keys::Press(Key::Up);
    EXPECT_TRUE(runUntil(State::Load));
    EXPECT_TRUE(runUntil(State::Decelerate)) << "he jumps, on a two-stroke bike";
    EXPECT_TRUE(runUntil(State::Load));
    EXPECT_GT(engine.speedPitch, slowPitch + 0.1f);
    Keys::Release(Key::Up);
    EXPECT_TRUE(runUntil(State::Decelerate));
    EXPECT_TRUE(runUntil(State::Idle));

    application.clock.timeScale = 0;
    application.RunFrame();
    EXPECT_FALSE(engine.isPlaying());
    application.clock.timeScale = 1;
    application.RunFrame();
    EXPECT_TRUE(engine.isPlaying());
    Keys::Press(Key::Up);
    EXPECT_TRUE(runUntil(State::Load));
    application.clock.timeScale = 0;
    application.RunFrame();
    application.clock.timeScale = 1;
    application.RunFor(0.1);
    EXPECT_EQ(engine.engineState(), State::Load) << "he still holds the throttle";
    race.core.Restart();
    EXPECT_FALSE(engine.isPlaying());
}
