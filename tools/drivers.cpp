// ./tool drivers [FIRST [COUNT]]: lets a computer driver ride generated tracks, one for each seed, and prints
// how he fares.

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "game/levels/Level.h"
#include "game/levels/TrackGenerator.h"
#include "game/race/FuzzyAI.h"
#include "game/race/GameCore.h"
#include "game/race/GameMode.h"
#include "game/simulation/Player.h"
#include "game/simulation/PlayerPhysics.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>

using namespace Engine;

namespace {

struct DriversRun : GameMode {
    void OnFixedStep() override { gameCore.FixedTick(); }
};

}  // namespace

int main(int count, char** arguments) {
    const int first = count > 1 ? std::atoi(arguments[1]) : 1,
              seeds = count > 2 ? std::atoi(arguments[2]) : 10;
    constexpr double longest = 240;  // seconds
    Log::SetQuiet(true);
    int finished = 0;
    double simulated = 0;
    const auto start = std::chrono::steady_clock::now();
    for (int seed = first; seed < first + seeds; ++seed) {
        Application application;
        auto& mode = SceneObject::Create("Mode").Add<DriversRun>();
        LevelData data;
        data.trackData = TrackGenerator(static_cast<uint64_t>(seed)).Generate({});
        mode.gameCore.LoadLevel(std::move(data), {});
        application.RunFrame();
        Player& player = Player::InstantiateAI<FuzzyAI>(*mode.gameCore.level, {});
        player.physics->SetBikePartAttributes({0.5, 0.5, 0.5, 0.5, 0.5});
        int crashes = 0;
        player.onCrash.Add([&] { ++crashes; });
        mode.gameCore.AddPlayer(player);
        application.RunFor(1);
        mode.gameCore.StartRace();
        while (!player.hasCrossedFinishLine && mode.gameCore.raceClock.pausableTime < longest)
            application.RunFrame();
        simulated += mode.gameCore.raceClock.pausableTime;
        finished += player.hasCrossedFinishLine;
        std::printf("%4d  %s %7.3f s, %2d crashes, %4.0f m\n", seed,
                    player.hasCrossedFinishLine ? "finished" : "gave up ",
                    static_cast<double>(player.raceTime), crashes,
                    static_cast<double>(player.distanceTraveled()));
        std::fflush(stdout);
    }
    const std::chrono::duration<double> took = std::chrono::steady_clock::now() - start;
    std::printf("%d of %d finished; %.0f times faster than real time\n", finished, seeds,
                simulated / took.count());
}
