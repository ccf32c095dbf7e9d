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
    return (player.hasStopped() && !player.isRagdolling) || time > player.raceTime + longestRunOut;
}

}  // namespace

std::vector<DriverRace::Run> DriverRace::Ride(const LevelData& level, const std::vector<Driver>& drivers) {
    Application& application = Application::Current();
    auto& race = SceneObject::Create("DriverRace").Add<GameMode>();
    const Promise<> loaded = race.LoadLevel(level, std::nullopt);
    if (loaded.isRejected()) {
        race.object().RemoveNow();
        throw Rejection(loaded.failure());
    }

    std::vector<Run> runs;
    runs.reserve(drivers.size());
    std::vector<Ref<Player>> players;
    for (const auto& [skill, bike] : drivers) {
        Player& player = race.AddAI<FuzzyAI>();
        static_cast<FuzzyAI&>(*player.playerAI).skill = skill;
        player.physics->SetBikePartAttributes({bike, bike, bike, bike, bike});
        player.graphics->object().SetActive(false);  // nobody looks
        player.recording.emplace(race.gameCore.level->levelData().startLinePosition(), player.equipment());
        Run& run = runs.emplace_back(*player.recording);
        player.onCrash.Add([&] { run.crashes += !player.hasCrossedFinishLine; });
        players.emplace_back(player);
    }
    race.isLoaded = true;
    application.RunFor(waiting);
    race.gameCore.StartRace();
    while (!race.players().empty()) {
        application.RunFrame();
        for (size_t i = 0; i < runs.size(); ++i) {
            Player* player = players[i];
            if (!player || !isDone(*player)) continue;
            player->recording->FinalizeReplay(player->hasCrossedFinishLine ? player->raceTime : 0, false);
            runs[i].replay = std::move(*player->recording);
            race.RemovePlayer(*player);
        }
    }
    race.object().RemoveNow();
    return runs;
}
