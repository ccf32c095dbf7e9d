/*
 * Runs a test ride from the start chosen on the board and hands the result to the list of rides.
 * Entering fixes the start and loads the level; OnReady then puts the racer there and begins to
 * record, and OnStartRace gives him his motion back when the gate opens. While the race runs, each
 * step adds a state of the bike. Leaving, or restarting after the finish, passes the recording and
 * those states on together, so that a later test can resume from them.
 */
#include "game/editor/EditorTestMode.h"

#include "engine/core/Clock.h"
#include "engine/data/Type.h"
#include "game/editor/Editor.h"
#include "game/editor/EditorStartPosition.h"
#include "game/editor/HUDEditor.h"
#include "game/editor/HUDReplayList.h"
#include "game/levels/Level.h"
#include "game/levels/StartLine.h"
#include "game/physics/ParticleWheel.h"
#include "game/physics/Wheel.h"
#include "game/race/RaceCamera.h"
#include "game/simulation/Bike.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerPhysics.h"

#include <algorithm>
#include <cmath>

using namespace Engine;
using VerletPhysics::Vector2d;

namespace LevelEditor {

ENGINE_TYPE(EditorTestMode)

// --- Coming and going

Promise<> EditorTestMode::OnEnter() {
    // Read once on entering, so that every restart goes back to the same place.
    start = editor().overlay->startPosition->start();
    return LoadLevel(editor().levelToRide());
}

void EditorTestMode::OnLeave() {
    KeepRide();
}

void EditorTestMode::BeforeRestart() {
    // A restart drops a ride that did not finish; leaving keeps it if it went far enough.
    if (currentPlayer()->hasCrossedFinishLine) KeepRide();
}

void EditorTestMode::KeepRide() {
    constexpr float shortestWay = 10;  // metres; less is no ride
    Player* player = currentPlayer();
    // The mode can be left before there is a player or before the race has begun.
    if (!player || !gameCore.hasRaceStarted) return;
    const Replay::Header& run = player->recording->header;
    // Counts from where this ride began: started at 120 m, it has to get past 130 m.
    if (run.distanceTraveled - startX <= shortestWay) return;
    player->recording->FinalizeReplay(player->raceTime, true);
    player->recording->startLinePosition = 0;  // the board has the lap's start at 0
    // Only a ride from the gate to the finish counts as whole; one that began further on does not,
    // even if it finishes.
    editor().overlay->replayList->AddReplay(
        std::make_shared<TestRide>(TestRide{*player->recording, states, start.isAtGate() && run.didFinish}));
}

void EditorTestMode::ExitToMenu() {
    // The exchange lets only the first call through, so a second tap does not go to the board
    // again.
    if (!std::exchange(isExiting, true)) editor().GoToBoard();
}

// --- The start

void EditorTestMode::OnReady() {
    // Has to come first: it moves the player, whose distance is read next, and when resuming it
    // sets startTime, which the states need after that.
    if (!start.isAtGate()) PlaceRacer();
    startX = std::max(currentPlayer()->distanceTraveled(), 0.0f);
    states.Restart(start.ride ? startTime : -1);
    // A quick restart may find the earlier hold still waiting. Left running, it would free the
    // throttle too early in the new ride.
    heldThrottle.Stop();
    heldThrottle = StartRoutine(HoldThrottle());
}

// A thumb that is just leaving the throttle does not start the next ride.
Routine EditorTestMode::HoldThrottle() {
    gameCore.permissions.allowPlayerToThrottle = false;
    co_await UnscaledSeconds(0.1);
    gameCore.permissions.allowPlayerToThrottle = true;
}

// His gate holds him wherever he is when he joins it.
void EditorTestMode::PlaceRacer() {
    Player& player = *currentPlayer();
    StartGate& gate = *gameCore.level->startLine().FindGate(player.object());
    gate.Reset();
    start.ride ? Resume(player) : PutOnTrack(player);
    gate.Setup(player.object(), false);
    // Takes the rear wheel where it is now, so the bike must already be in its final place. The
    // snapshot below likewise has to follow the placing.
    gate.SetRearWheelStartConstraint(player.physics->bike->rearWheel->position());
    gate.Restart();
    player.physics->MakeSnapshot(gameCore.level->levelData().startLinePosition(), player.snapshot);
    gameCore.raceCamera->OnRestart();
}

void EditorTestMode::PutOnTrack(Player& player) const {
    constexpr float lift = 0.2f;  // metres above the ground
    constexpr int settlingSteps = 10;
    const Level& level = *gameCore.level;
    const float width = PhysicsScale::bikeWidth();
    // The start names the middle of the bike, but the rear wheel is what gets placed: with a width
    // of 1.4 m and a start of 50, it goes to 49.3 m past the start line.
    const float x = level.levelData().startLinePosition() + start.x - width / 2;
    const float y = level.GetCachedElevation(x);
    const float angle = std::atan2(level.GetCachedElevation(x + width) - y, width);
    // Lifts at a right angle to the slope, so that both wheels clear the ground equally; on level
    // ground that is straight up.
    const Vector2 place = Vector2(x, y) + Vector2(-std::sin(angle), std::cos(angle)) * lift;
    player.physics->Respawn(PhysicsScale::ToPhysics(place), static_cast<double>(angle));
    // Lets the bike sink onto its wheels before the gate takes hold of the rear one.
    for (int i = 0; i < settlingSteps; ++i) player.physics->UpdatePhysics(Clock::fixedStep);
}

// The new ride has all of the old one up to there.
void EditorTestMode::Resume(Player& player) {
    states = start.ride->states;
    states.Restart(start.time);
    // The length of the shortened states, not the requested time, becomes the start, and replay
    // and clock are set to the same value so that all three stay in step.
    startTime = states.recordingLength();
    states.RestoreBikeToTime(*player.physics->bike, startTime, false);
    player.recording = start.ride->replay;
    player.recording->Restart(startTime);
    // A kept ride has its start line at 0 for the board; riding on in the level needs the real one
    // back.
    player.recording->startLinePosition = gameCore.level->levelData().startLinePosition();
    player.recording->header.equipment = player.equipment();
    gameCore.raceClock.Restore(startTime, startTime);
}

// --- The ride

void EditorTestMode::OnStartRace() {
    constexpr double pace = 3;  // physics units a second, in each substep
    if (start.isAtGate()) return;
    gameCore.raceClock.Restore(startTime, startTime);
    Player& player = *currentPlayer();
    Bike& bike = *player.physics->bike;
    player.timeSinceRespawn = 0;
    // The ride's own motion at that moment replaces the push below, so a resumed ride gets no
    // extra pace.
    if (start.ride) return states.RestoreBikeToTime(bike, startTime, true);
    if (!start.isFlying) return;
    const Vector2d heading = (bike.frontWheel->position() - bike.rearWheel->position()).normalized();
    // In Verlet physics speed is the distance between the old and the present position. Moving
    // each old position back along the line from rear to front wheel therefore sets the whole bike
    // rolling: with a step of 0.01 s, by 0.03 units.
    for (const auto& body : bike.physicsObjects())
        for (const auto& particle : body->particles())
            particle->oldPosition -= heading * (pace * Clock::fixedStep);
}

void EditorTestMode::OnRaceStep() {
    // Nothing is recorded while the bike waits behind the gate.
    if (gameCore.hasRaceStarted)
        states.Record(*currentPlayer()->physics->bike, gameCore.raceClock.pausableTime);
}

}  // namespace LevelEditor
