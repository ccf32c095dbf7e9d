/*
 * Runs a whole race of computer drivers within one call and gives back a replay and a number of
 * crashes for each. Ride turns its drivers into entries for Race, which builds a mode with a level
 * of its own and runs frames until the last racer has been taken out. Entries, players and runs
 * share one order, and the index alone ties a racer to his run.
 */
#include "game/race/DriverRace.h"

#include "engine/core/Application.h"
#include "game/graphics/PlayerGraphics.h"
#include "game/levels/Level.h"
#include "game/race/FuzzyAI.h"
#include "game/race/GameMode.h"
#include "game/simulation/PlayerPhysics.h"

using namespace Engine;

namespace {

// Seconds
constexpr double waiting = 0.5;  // at the gate
constexpr float longestRace = 240;
constexpr float longestRunOut = 5;

// Before the finish only the clock counts. Behind it he is done when he stands, or five seconds
// after his time at the latest: who finishes at 62 seconds is cut off after 67.
bool isDone(const Player& player, float longest) {
    const float time = player.gameCore->raceClock.pausableTime;
    if (!player.hasCrossedFinishLine) return time > longest;
    return player.hasStopped() || time > player.raceTime + longestRunOut;
}

class DriverMode : public GameMode {
public:
    std::vector<DriverRace::Entry> entries;
    std::vector<DriverRace::Run> runs;

    void AddRacers() override {
        // The crash handlers below keep references to elements of runs, so it must not move them
        // while it grows.
        runs.reserve(entries.size());
        for (const DriverRace::Entry& entry : entries) {
            Player& player = entry(*this);
            player.username = "Driver";
            player.SetShown(false);
            player.recording.emplace(gameCore.level->levelData().startLinePosition(), player.equipment());
            // This copy of the fresh recording only holds the place; Race puts the finished one
            // there.
            DriverRace::Run& run = runs.emplace_back(*player.recording);
            player.onCrash.Add([&] { run.crashes += !player.hasCrossedFinishLine; });
        }
    }

protected:
    void ShowOverlay() override {}
};

}  // namespace

std::vector<DriverRace::Run> DriverRace::Ride(const LevelData& level, const std::vector<Driver>& drivers) {
    std::vector<Entry> entries;
    for (const Driver& driver : drivers)
        entries.emplace_back([driver](GameMode& race) -> Player& {
            Player& player = race.AddAI<FuzzyAI>();
            auto& rider = static_cast<FuzzyAI&>(*player.playerAI);
            rider.skill = driver.skill;
            rider.courage = driver.courage;
            rider.leans = driver.leans;
            player.physics->SetBikePartAttributes(
                {driver.bike, driver.bike, driver.bike, driver.bike, driver.bike});
            return player;
        });
    return Race(level, entries, longestRace);
}

std::vector<DriverRace::Run> DriverRace::Race(const LevelData& level, const std::vector<Entry>& entries,
                                              float longest) {
    Application& application = Application::Current();
    auto& race = SceneObject::Create("DriverRace").Add<DriverMode>();
    race.entries = entries;
    // Nothing is built to be seen, so it is ready at once.
    const Promise<> loaded =
        race.RebuildLevel(SceneObject::Create("Level", &race.object()).Add<Level>(), level);
    // Read without waiting, which works only as long as the level is ready at once; a failure
    // becomes an exception for the caller.
    if (loaded.isRejected()) throw Rejection(loaded.failure());

    // Kept apart from the list in gameCore, which shrinks as racers are removed, so that i still
    // leads to the right run.
    const std::vector<Ref<Player>> players = race.gameCore.players();
    application.RunFor(waiting);
    race.gameCore.StartRace();
    while (!race.gameCore.players().empty()) {
        application.RunFrame();
        for (size_t i = 0; i < players.size(); ++i) {
            Player* player = players[i];
            if (!player || !isDone(*player, longest)) continue;
            // Who gave up gets 0 as his time. The recording has to be finished and moved out
            // before the player is removed.
            player->recording->FinalizeReplay(player->hasCrossedFinishLine ? player->raceTime : 0, false);
            race.runs[i].replay = std::move(*player->recording);
            race.RemovePlayer(*player);
        }
    }
    race.object().RemoveNow();
    return std::move(race.runs);
}
