/*
 * Works the debug popups as a user would, by clicking rows by their path in the scene, and checks
 * what the callbacks, the game mode or the sound recording got from it. Popups need some frames
 * before they can be clicked, and rows can only be clicked after the title of their category. The
 * last test lists the levels of a server that runs inside the test, starts one and asks for a pack
 * that does not exist.
 */
#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/sound/AudioOutput.h"
#include "engine/ui/Text.h"
#include "game/developer/DebugSettingsPopup.h"
#include "game/developer/DebugTracksPopup.h"
#include "game/developer/DeveloperSettings.h"
#include "game/levels/LevelManager.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/race/BikeOverride.h"
#include "game/race/GameMode.h"
#include "tests/engine/sound/Hearing.h"
#include "tests/flows/Hand.h"
#include "tests/flows/RunUntil.h"
#include "tests/server/ServerInside.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(DebugSettings, RowsStandBelowTheirCategoryAndTellChanges) {
    Application application;
    DebugSettingsList& list = *DebugSettingsPopup::Open()->list;
    std::vector<std::string> told;
    const auto tell = [&](const std::string& name) {
        // The name is captured by value because the parameter is gone when the callback runs; only
        // the list outlives it and is captured by reference. Numbers go through to_string, so
        // false becomes "0" and 0.25 becomes "0.250000".
        return [&told, name](const auto& value) {
            if constexpr (std::is_arithmetic_v<std::decay_t<decltype(value)>>)
                told.push_back(name + std::to_string(value));
            else
                told.push_back(name + value);
        };
    };
    list.AddBoolean("Race", "Ghosts", true, tell("ghosts "));
    Slider& laps = list.AddInteger("race", "Laps", -3, 9, 2, tell("laps "));
    list.AddAction("", "Restart", [&] { told.emplace_back("restart"); });
    Slider& share = list.AddFloat("", "Share", 0, 1, 0.5f, tell("share "));
    application.RunFor(1);
    EXPECT_TRUE(told.empty());  // nothing has changed yet
    EXPECT_EQ(Hand::Find<Text>("Share/Value").text, "0.500");
    // The category is still closed, so its rows cannot be clicked.
    EXPECT_THROW(Hand::Click("Rows/Ghosts/Control"), std::runtime_error);

    Hand::Click("Race/Title");
    application.RunFor(0.5);
    Hand::Click("Rows/Ghosts/Control");
    // An integer row rounds to the nearest whole number: -2.7 becomes -3, where cutting off would
    // give -2.
    laps.SetValue(-2.7f);
    Hand::Click("Rows/Restart");
    share.SetValue(0.25f);
    // Each change is told once and in the order it was made.
    EXPECT_EQ(told, (std::vector<std::string>{"ghosts 0", "laps -3", "restart", "share 0.250000"}));
    EXPECT_EQ(Hand::Find<Text>("Rows/Laps/Value").text, "-3");
}

TEST(DebugSettings, ChangeTheRunningGame) {
    Application application;
    DeveloperSettings::Open();
    application.RunFor(1);
    Hand::Click("RACE/Title");
    application.RunFor(0.5);
    Hand::Click("Hide the racers' names/Control");
    EXPECT_TRUE(GameMode::debug().hidePlayerNames);
}

TEST(DebugSettings, LetOneHearTheEngine) {
    Application application;
    // Recording has to start before the sound does, since the check listens to the recording
    // afterwards.
    Service<AudioOutput>().Record();
    DeveloperSettings::Open();
    application.RunFor(1);
    Hand::Click("ENGINE SOUND/Title");
    application.RunFor(0.5);
    Hand::Click("Rows/Under load");
    const double start = application.clock.unscaledTime;
    application.RunFor(3);
    // Only the third second after the click is measured, so the sound has two seconds to build up.
    const Hearing load{Service<AudioOutput>().recording(), start + 2, start + 3};
    EXPECT_GT(load.loudness(), -25);
}

TEST(DebugTracks, ListAPackOfTheServer) {
    Application application;
    ServerInside server;
    // The levels load over several frames, and the loop runs them until the result is settled.
    const auto levels = LevelManager::LoadBundledLevels(application.helper());
    while (levels.isPending()) application.RunFrame();
    auto& popup = *DebugTracksPopup::Open();
    popup.Init("zone1");
    application.RunFor(2);
    const auto& rows = popup.tracks->object().children();
    ASSERT_GT(rows.size(), 5u);
    Hand::Click(*rows[0]);
    // Loading the race takes an unknown number of frames, so the wait ends with the loaded game
    // and not after a fixed time.
    RunUntil([] { return FindInScenes<GameMode>() && FindInScenes<GameMode>()->gameCore.isLoaded; });
    EXPECT_FALSE(Popup<>::current());

    DebugTracksPopup::Open()->Init("nothing");
    application.RunFor(2);
    // The cast gives null if another popup is open, and the assertion then stops the test before
    // the pointer is used.
    auto* error = dynamic_cast<GenericErrorPopup*>(Popup<>::current());
    ASSERT_TRUE(error);
    EXPECT_EQ(error->details->text, "There is no such pack");
}
