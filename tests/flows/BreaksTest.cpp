/*
 * Rides three career races in a row with three riders each and checks what comes between race and
 * menu. A poster is expected after the third race alone, and sound is paused just as long as it
 * shows. Each round goes from the loaded race through the end menu back to the career menu, where
 * the music must play again.
 */
#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Service.h"
#include "engine/input/Keys.h"
#include "engine/sound/AudioOutput.h"
#include "game/career/CareerMenu.h"
#include "game/career/CareerRaces.h"
#include "game/career/EndRaceMenu.h"
#include "game/hub/MainMenu.h"
#include "game/race/GameMode.h"
#include "game/services/Audio.h"
#include "game/services/GameABTests.h"
#include "game/services/RemoteConfigurableObject.h"
#include "game/shell/EntryPoint.h"
#include "game/shell/Poster.h"
#include "tests/TemporaryFolder.h"
#include "tests/flows/CurrentMenu.h"
#include "tests/flows/Hand.h"
#include "tests/flows/RunUntil.h"

#include <gtest/gtest.h>

using namespace Engine;

// What the server can set: how many race, and how soon a poster follows another.
TEST(BreaksFlow, APosterFollowsTheThirdRace) {
    // Declared before the application, so the folder outlives it and is still there while it shuts
    // down.
    const TemporaryFolder folder;
    Application application({.dataFolder = folder.path});
    application.preferences.SetInt("AgreedToTOS", 1);
    GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::NoOnboarding);
    SceneObject::Create("EntryPoint").Add<EntryPoint>();
    RunUntil(CurrentMenu<MainMenu>);
    Hand::Click("Career");
    RunUntil(CurrentMenu<CareerMenu>);
    RemoteConfigurableObject::SetValues(
        {{"career_number_of_players", "3"}, {"ads_min_seconds_between_ads", "0"}});

    // Looked up anew at each call, since every round has its own race; it is null once the race is
    // gone.
    const auto race = [] { return FindInScenes<GameMode>(); };
    for (int number = 1; number <= 3; ++number) {
        SCOPED_TRACE(number);
        CareerManager::StartRace(1, 1);
        RunUntil([&] { return race() && race()->gameCore.isLoaded; });
        EXPECT_EQ(race()->gameCore.players().size(), 3u);
        Keys::Press(Key::Up);
        RunUntil(CurrentMenu<EndRaceMenu>, patience);
        Keys::Release(Key::Up);
        dynamic_cast<EndRaceMenu&>(*Menu<>::current()).OnClickMenuButton();
        // The poster needs a moment to come, and the first two rounds need the same moment to show
        // that none does.
        application.RunFor(1);
        EXPECT_EQ(dynamic_cast<Poster*>(Popup<>::current()) != nullptr, number == 3);
        EXPECT_EQ(Service<AudioOutput>().isPaused(), number == 3);
        if (number == 3) {
            // The poster is closed only after the time for which it has to be looked at.
            application.RunFor(Poster::secondsToLook);
            Hand::Click("Poster/Close");
        }
        RunUntil([&] { return !race() && CurrentMenu<CareerMenu>(); });
        EXPECT_FALSE(Service<AudioOutput>().isPaused());
        EXPECT_EQ(Service<Audio>().GetCurrentPlaylistEnum(), Audio::PlayLists::MenuMusic);
        EXPECT_GT(Service<Audio>().GetCurrentPlaylistVolume(), 0);
    }
}
