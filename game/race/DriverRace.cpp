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

bool isDone(const Player& player) {
    const float time = player.gameCore->raceClock.pausableTime;
    if (!player.hasCrossedFinishLine) return time > longestRace;
    return player.hasStopped() || time > player.raceTime + longestRunOut;
}

class DriverMode : public GameMode {
public:
    std::vector<DriverRace::Driver> drivers;
    std::vector<DriverRace::Run> runs;

    void AddRacers() override {
        runs.reserve(drivers.size());
        for (const auto& [skill, courage, bike, leans] : drivers) {
            Player& player = AddAI<FuzzyAI>();
            auto& driver = static_cast<FuzzyAI&>(*player.playerAI);
            driver.skill = skill;
            driver.courage = courage;
            driver.leans = leans;
            player.username = "Driver";
            player.physics->SetBikePartAttributes({bike, bike, bike, bike, bike});
            player.SetShown(false);
            player.recording.emplace(gameCore.level->levelData().startLinePosition(), player.equipment());
            DriverRace::Run& run = runs.emplace_back(*player.recording);
            player.onCrash.Add([&] { run.crashes += !player.hasCrossedFinishLine; });
        }
    }

protected:
    void ShowOverlay() override {}
};

}  // namespace

std::vector<DriverRace::Run> DriverRace::Ride(const LevelData& level, const std::vector<Driver>& drivers) {
    Application& application = Application::Current();
    auto& race = SceneObject::Create("DriverRace").Add<DriverMode>();
    race.drivers = drivers;
    // Nothing is built to be seen, so it is ready at once.
    const Promise<> loaded =
        race.RebuildLevel(SceneObject::Create("Level", &race.object()).Add<Level>(), level);
    if (loaded.isRejected()) throw Rejection(loaded.failure());

    const std::vector<Ref<Player>> players = race.gameCore.players();
    application.RunFor(waiting);
    race.gameCore.StartRace();
    while (!race.gameCore.players().empty()) {
        application.RunFrame();
        for (size_t i = 0; i < players.size(); ++i) {
            Player* player = players[i];
            if (!player || !isDone(*player)) continue;
            player->recording->FinalizeReplay(player->hasCrossedFinishLine ? player->raceTime : 0, false);
            race.runs[i].replay = std::move(*player->recording);
            race.RemovePlayer(*player);
        }
    }
    race.object().RemoveNow();
    return std::move(race.runs);
}
