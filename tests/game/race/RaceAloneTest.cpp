/*
 * Runs a whole race between a local player and a computer driver, from loading the level to
 * unloading it. The small mode at the top supplies the two racers, and a listener collects the
 * news of the race, whose order is compared at the end.
 */
#include "engine/core/Application.h"
#include "engine/input/Keys.h"
#include "game/foundation/News.h"
#include "game/levels/LevelMeta.h"
#include "game/levels/TrackGenerator.h"
#include "game/race/FuzzyAI.h"
#include "game/race/GameMode.h"
#include "game/race/HUD.h"

#include <gtest/gtest.h>

// What a race is made of stands below all menus and features: this test is also linked without them.

using namespace Engine;

namespace {

struct PlainRace : GameMode {
    void AddRacers() override {
        AddLocalPlayer(true);
        AddAI<FuzzyAI>();
    }
};

}  // namespace

TEST(RaceAlone, RunsToItsEndAndTellsWhatHappens) {
    Application application;
    using enum RaceNews::Moment;
    std::vector<RaceNews::Moment> told;
    // Listens before the level is loaded, or the first moment, Ready, would be missed.
    News<RaceNews>().Add([&](const RaceNews& news) { told.push_back(news.moment); });

    LevelData level(std::make_shared<LevelMeta>());
    level.trackData = TrackGenerator::Build({{.length = 30}}, 1);
    auto& race = GameMode::Create<PlainRace>();
    const auto loaded = race.LoadLevel(std::move(level));
    while (loaded.isPending()) application.RunFrame();
    EXPECT_TRUE(HUD::isShowingGame());
    // A second without any key: the race has to wait for the player.
    application.RunFor(1);
    EXPECT_FALSE(race.gameCore.hasRaceStarted);

    Keys::Press(Key::Up);
    for (int second = 0; second < 30 && !race.isOver(); ++second) application.RunFor(1);
    ASSERT_TRUE(race.isOver());
    const float own = race.currentPlayer()->raceTime;
    EXPECT_GT(own, 1);
    // Either racer may win, so the expected place is worked out from both times. The driver was
    // added last and is therefore at the back; equal times count for the player.
    EXPECT_EQ(race.localPlayerPosition(), own <= race.gameCore.players().back()->raceTime ? 1 : 2);
    race.Unload();
    EXPECT_EQ(told, (std::vector{Ready, Start, Finish, Leave}));
}
