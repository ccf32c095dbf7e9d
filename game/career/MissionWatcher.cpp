/*
 * Turns what a racer does into frames and events for the missions. BeforeTrickDetection gathers
 * the frame from the racer's snapshot, physics and track and passes it on, and AfterTrickDetection
 * passes the same frame on once more. Single events go out through Tell. BeforeTrickDetection has
 * to come first, because the later calls read the frame that it stored.
 */
#include "game/career/MissionWatcher.h"

#include "engine/core/Application.h"
#include "engine/draw/DebugLines.h"
#include "engine/input/Keys.h"
#include "game/levels/Level.h"
#include "game/missions/MissionManager.h"
#include "game/race/HUDDebugInfo.h"
#include "game/race/Player.h"
#include "game/simulation/Bike.h"
#include "game/simulation/PlayerPhysics.h"

using Engine::Colour, Engine::Vector2;
namespace DebugLines = Engine::DebugLines;

void MissionWatcher::Tell(const MissionEvent& event) {
    MissionManager::OnRaceEvent(event);
}

void MissionWatcher::TellBefore(const TrackChallenge::Frame& now) {
    MissionManager::BeforeTrickDetection(now);
}

void MissionWatcher::TellAfter(const TrackChallenge::Frame& now) {
    MissionManager::AfterTrickDetection(now);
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
    // The frame must be filled completely before this call, as the missions judge by it.
    TellBefore(frame);
    // Developers do a backflip without one.
    if (*HUDDebugInfo::shouldShow && Engine::Keys::wentDown(Engine::Key::Space)) OnBackflipCompleted();
    // The lines last for one frame, so they are drawn anew each time.
    if (*TrackChallenge::enableChallengeDebugTools) DrawStretches();
}

void MissionWatcher::DrawStretches() const {
    constexpr float height = 50;  // metres above and below the ground
    const float startLine = player->level->levelData().startLinePosition();
    const auto draw = [](const Vector2& from, const Vector2& to) {
        DebugLines::Add({from, 0}, {to, 0}, Colour::white, DebugLines::Lasting::Frame, 4);
    };
    for (const auto& challenge : MissionManager::currentTrack().challenges)
        for (const auto& [left, right] : challenge->stretches(frame)) {
            // Stretches are measured from the start line: with the line at 10, a stretch from 20
            // to 35 is drawn from 30 to 45. The right end takes the height of the left one, which
            // keeps the line level.
            const Vector2 from(startLine + left, player->level->GetCachedElevation(startLine + left));
            const Vector2 to(startLine + right, from.y);
            draw(from, to);
            for (const Vector2& end : {from, to}) draw(end - Vector2(0, height), end + Vector2(0, height));
        }
}

void MissionWatcher::AfterTrickDetection() {
    // Nothing is read again here, so the missions see the state from before the detection.
    TellAfter(frame);
}

void MissionWatcher::OnLap(int completedLaps) {
    Tell({.kind = MissionEvent::Kind::Lap, .lap = completedLaps, .totalLaps = frame.laps});
}
