#include "game/career/MissionWatcher.h"

#include "engine/core/Application.h"
#include "engine/input/Keys.h"
#include "game/levels/Level.h"
#include "game/missions/MissionManager.h"
#include "game/race/HUDDebugInfo.h"
#include "game/race/Player.h"
#include "game/simulation/Bike.h"
#include "game/simulation/PlayerPhysics.h"

void MissionWatcher::Tell(MissionEvent::Kind kind, float seconds) {
    MissionManager::OnRaceEvent({.kind = kind, .seconds = seconds});
}

void MissionWatcher::BeforeTrickDetection() {
    const PlayerPhysics& physics = *player->physics;
    const TrackData& track = player->level->levelData().trackData;
    frame.deltaTime = static_cast<float>(Engine::Application::Current().clock.frameTime);
    frame.playerX = player->snapshot.bike.rearWheel.position.x;
    frame.isCrashing = player->snapshot.isCrashing;
    frame.timeSinceRespawn = player->timeSinceRespawn;
    frame.isAirborne = physics.bike->isAirborne;
    frame.isFrontWheelInAir = physics.bike->isFrontWheelInAir;
    frame.isRearWheelInAir = physics.bike->isRearWheelInAir;
    frame.leaning = physics.gyro->leaning;
    frame.lapLength = track.lapLength();
    frame.laps = track.laps;
    MissionManager::BeforeTrickDetection(frame);
    // Developers do a backflip without one.
    if (HUDDebugInfo::shouldShow && Engine::Keys::wentDown(Engine::Key::Space)) OnBackflipCompleted();
}

void MissionWatcher::AfterTrickDetection() {
    MissionManager::AfterTrickDetection(frame);
}

void MissionWatcher::OnLap(int completedLaps) {
    MissionManager::OnRaceEvent(
        {.kind = MissionEvent::Kind::Lap, .lap = completedLaps, .totalLaps = frame.laps});
}
