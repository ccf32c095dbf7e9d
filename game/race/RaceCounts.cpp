#include "game/race/RaceCounts.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "engine/data/Service.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UnsyncedTrackStats.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Stats.h"
#include "game/levels/LevelData.h"
#include "game/levels/LevelMeta.h"
#include "game/race/Player.h"

using ZarvoNet::Qrux::UserData::Stats;

namespace {

// The frame in which the ride began, and its time.
struct Start {
    uint64_t frame = 0;
    double time = 0;
};
Engine::PerRun<Start> start;

void CountRide(const Player& player) {
    Stats& stats = UserDataManager::Get<Stats>().data;
    stats.timePlayed += static_cast<double>(player.raceTime);
    stats.distanceTraveled += static_cast<double>(player.distanceTraveled());
}

// A race that a developer begins without a player has no files to keep them in.
void SaveStats() {
    auto& stats = UserDataManager::Get<Stats>();
    if (stats.isLoaded()) stats.Save();
}

}  // namespace

void RaceCounts::OnStart() {
    const Engine::Clock& clock = Engine::Application::Current().clock;
    *start = {clock.frame, clock.unscaledTime};
}

void RaceCounts::OnRestart(const Player& player) {
    ++UserDataManager::Get<Stats>().data.totalAttempts;
    if (!player.hasCrossedFinishLine) CountRide(player);
}

void RaceCounts::OnFinish(const Player& player) {
    CountRide(player);
    const Engine::Clock& clock = Engine::Application::Current().clock;
    const double time = clock.unscaledTime - start->time;
    if (time > 0)
        UserDataManager::Get<Stats>().data.averageFps =
            static_cast<double>(clock.frame - start->frame) / time;
    SaveStats();
}

// While the game ends nothing is sent any more; the attempts wait for the next race there.
void RaceCounts::OnLeave(const Player* player, const LevelData& level) {
    if (player && !player->hasCrossedFinishLine) CountRide(*player);
    SaveStats();  // also what he rode before he went back to the gate
    if (level.meta && Engine::Service<ZarvoNet::GlobalSettings>().isLoggedIn() &&
        !Engine::Application::Current().isQuitting())
        UnsyncedTrackStats::UploadAttempts(level.meta->id);
}

void RaceCounts::Save() {
    if (UnsyncedTrackStats::isDirty()) UnsyncedTrackStats::Save();
}
