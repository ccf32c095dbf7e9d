/*
 * Rides a real level by script, records the sound output and measures pitch, loudness and peak in
 * chosen stretches of it. Music and engine are made to sound alone in turn, by a pause or by
 * fading the music out, so that they can be compared. The steps build on each other, and all the
 * sound is measured before the first expectation.
 */
#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Service.h"
#include "engine/sound/AudioOutput.h"
#include "game/developer/GameModes.h"
#include "game/levels/LevelFinder.h"
#include "game/race/GameMode.h"
#include "game/services/Audio.h"
#include "tests/engine/sound/Hearing.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(RaceSound, IsClearAndNeitherTooLoudNorTooSoft) {
    Application application;
    AudioOutput& output = Service<AudioOutput>();
    output.Record();
    // Unscaled time also runs while the time scale is 0, so stretches can be cut from the
    // recording in a pause too.
    const auto now = [&] { return application.clock.unscaledTime; };
    /// What is heard from now on for so long.
    const auto hear = [&](double seconds) {
        const double start = now();
        application.RunFor(seconds);
        return Hearing{output.recording(), start, now()};
    };

    const auto level = LevelFinder::Find(application.helper(), "zone1-01");
    while (level.isPending()) application.RunFrame();
    const Promise<> loaded = GameModes::Start("TrackRace", level.value());
    while (loaded.isPending()) application.RunFrame();
    auto& race = *FindInScenes<GameMode>();
    // Nothing is pressed for 180 steps, which is 3 s at 60 steps a second. That leaves 2.5 s to
    // settle and 0.5 s of idling to hear before the script presses t.
    race.script = InputScript("0 -\n180 t", "script");
    // Without music the pitch measured below is the engine's own.
    Service<Audio>().MusicFadeToVolume(0, 0);
    application.RunFor(2.5);
    const double idle = hear(0.5).Pitch(20, 60);
    Service<Audio>().MusicFadeToVolume(1, 0);
    const double start = now();
    while (!race.currentPlayer()->hasCrossedFinishLine) application.RunFrame();
    const Hearing ride{output.recording(), start, now()};
    const double loudness = ride.loudness();
    const float peak = ride.peak();

    application.clock.timeScale = 0;  // the music goes on in a pause
    application.RunFor(0.1);
    const double music = hear(2).loudness();
    application.clock.timeScale = 1;
    Service<Audio>().MusicFadeToVolume(0, 0);
    race.Restart();
    application.RunFor(0.5);
    const double engine = hear(2).loudness();
    Service<Audio>().SetMuted(true);
    application.RunFor(0.05);
    const float rest = hear(1).peak();
    // Paused before the sound returns, so that the music is heard without the engine, as in the
    // first measurement.
    application.clock.timeScale = 0;
    Service<Audio>().SetMuted(false);
    Service<Audio>().MusicFadeToVolume(1, 0);
    application.RunFor(0.5);
    const double musicAgain = hear(2).loudness();

    std::printf("idle %.1f Hz, engine %.1f LUFS, music %.1f LUFS, ride %.1f LUFS with a peak of %.2f\n", idle,
                engine, music, loudness, static_cast<double>(peak));
    // 2100 turns a minute are 35 a second, so the pitch must lie between 32 and 38 Hz, well inside
    // the searched range of 20 to 60.
    EXPECT_NEAR(idle, 2100.0 / 60, 3) << "a two-stroke engine fires at every turn";
    EXPECT_GT(engine - music, 6);
    EXPECT_LT(engine - music, 10);
    EXPECT_GT(loudness, -18);
    EXPECT_LT(loudness, -14);
    EXPECT_LT(peak, 1);
    EXPECT_LT(rest, 0.001f);
    EXPECT_NEAR(musicAgain, music, 4);
}
