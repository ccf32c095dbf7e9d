/*
 * Lets a racer ride by simulating his bike. Each FixedTick feeds the controls to the physics,
 * moves the bike, handles laps, crashes and the finish, and only then makes the new snapshot and
 * records it. A crash swaps him for ragdolls; once their time is up, Respawn puts him back on the
 * track, unless he has finished or his driver gives up. Restart clears what is kept about crashes
 * from one run to the next.
 */
#include "game/race/PlayerRide.h"

#include "engine/core/Clock.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Template.h"
#include "engine/math/Scalar.h"
#include "game/graphics/PlayerGraphics.h"
#include "game/levels/Level.h"
#include "game/levels/RaceBounds.h"
#include "game/levels/StartLine.h"
#include "game/race/BikeOverride.h"
#include "game/race/GameCore.h"
#include "game/race/GameMode.h"
#include "game/race/HUDDebugInfo.h"
#include "game/race/Player.h"
#include "game/race/PlayerAI.h"
#include "game/simulation/Bike.h"
#include "game/simulation/Brakes.h"
#include "game/simulation/EngineTorqueFunction.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerPhysics.h"

#include <algorithm>
#include <cmath>

using Engine::Clock;

namespace {

constexpr float startDistance = 3.4f;   // metres from the start line to the middle of a waiting bike
constexpr float respawnHeight = 0.2f;   // metres above the ground
constexpr double brakeAfterFinish = 2;  // times as strong as before; 8 times would throw fast riders off

/// How a bike rides with its parts; without any it is a middling one.
BikePartAttributes AttributesOf(const PlayerMovement::Equipment::Bike& bike) {
    // Stats count up to this for a share of 1, so 750 becomes 0.75.
    constexpr double best = 1000;
    if (bike.bikePartsIds.empty()) return {0.5, 0.5, 0.5, 0.5, 0.5};
    const PlayerMovement::Equipment::Bike::Stats stats = bike.stats();
    return {stats.speed / best, stats.acceleration / best, stats.traction / best, stats.weight / best,
            stats.handling / best};
}

void PutOn(PlayerPhysics& physics, const Level& level, const Level::RespawnPoint& place) {
    // Places the bike above the ground by the point's own margin and respawnHeight, in metres; the
    // physics takes its own scale.
    const float height = level.GetCachedElevation(place.x) + place.safetyMargin + respawnHeight;
    physics.Respawn(PhysicsScale::ToPhysics({place.x, height}));
}

}  // namespace

PlayerRide::PlayerRide(Player& racer)
    : player(racer),
      physics(*Engine::Resources::Load<Engine::Template>("Player/PlayerPhysics")
                   ->Instantiate(&racer.object())
                   .Find<PlayerPhysics>()) {
    // The racer needs his level before his ride is made, as the physics is set up with it here.
    physics.Init(*player.level, false);
    player.physics = physics;
}

void PlayerRide::SetBike(const Equipment::Bike& bike) {
    physics.activateHoleshotOnRespawn = bike.stats().holeshotDevice;
    const BikeOverride& wanted = Engine::Service<BikeOverride>();
    // An override applies to the player's own racer only. isPlayersOwn needs his ride to be in
    // place, so a call from the constructor would pass the override by.
    physics.SetBikePartAttributes(player.isPlayersOwn() && wanted.isOn ? wanted.attributes
                                                                       : AttributesOf(bike));
}

void PlayerRide::UpdateLevel(const Level& level) {
    physics.UpdateLevel(level);
}

void PlayerRide::Restart() {
    const float startLine = player.level->levelData().startLinePosition();
    const float x = startLine - startDistance;
    physics.Restart(PhysicsScale::ToPhysics({x, player.level->GetCachedElevation(x)}));
    // Made at once, so that others see him at the start and not where the last run ended.
    physics.MakeSnapshot(startLine, player.snapshot);
    physics.dontInterpolateThisFrame = false;
    if (player.recording) player.recording->Restart();
    timeSinceCrash = 0;
    canRespawnAfterCrash = true;
    falls = {};
}

// Up to its last lines this sees the snapshot of the step before; finish times rely on it.
void PlayerRide::FixedTick() {
    player.timeSinceRespawn += Clock::fixedStepFloat;
    if (const auto input = player.NextInput()) physics.HandleInput(*input);
    BrakeBeforeStartLine();
    // While ragdolls stand in for him the bike is not simulated; the rest of the step goes on, or
    // he would never respawn.
    if (!player.isRagdolling) physics.UpdatePhysics(Clock::fixedStep);
    player.DoLapLogic();
    // Kept for BrakeBeforeStartLine in the next step, where it is one step older than the
    // snapshot.
    oldVelocity = player.snapshot.bike.frame.velocity;
    HandleCrash();
    CheckFinish();
    physics.UpdateMaterial();
    UpdateSnapshot();
    // Comes after UpdateSnapshot, so that the state of this step is recorded under its own time.
    if (player.recording && !player.recording->isFinalized)
        player.recording->Record(player.snapshot, player.gameCore->raceClock.pausableTime);
    physics.dontInterpolateThisFrame = false;
    if (*HUDDebugInfo::shouldShow) physics.DebugDraw();
}

// Nobody rolls far away from the start: the farther behind it, the more of the way back is taken from him.
void PlayerRide::BrakeBeforeStartLine() const {
    constexpr float farthest = -RaceBounds::farthestBack, nearest = -5;  // metres from the start line
    const float x = player.snapshot.bike.frontWheel.position.x;
    if (x >= nearest || oldVelocity.x >= 0) return;
    // Halfway between the two limits 1 - 0.5^4 = 0.94 of the speed is kept, at a tenth of the way
    // from the farthest point 0.34, and there nothing.
    const auto kept = 1 - std::pow(1 - Engine::InverseLerp(farthest, nearest, x), 4.0f);
    // A particle's speed is the distance between its old and its present position. Moving the old
    // one slows the bike without shifting it.
    for (const auto& body : physics.bike->physicsObjects())
        for (const auto& particle : body->particles())
            particle->oldPosition.x =
                particle->position.x -
                (particle->position.x - particle->oldPosition.x) * static_cast<double>(kept);
}

void PlayerRide::HandleCrash() {
    Bike& bike = *physics.bike;
    if (player.graphics->isCollided()) bike.Crash();
    if (!bike.isCrashing) return;
    player.graphics->SetCollided(false);
    // Before the race has started a crash brings no ragdolls and no respawn.
    if (!player.gameCore->hasRaceStarted) return;
    if (!player.isRagdolling) player.SwitchPlayingToRagdolls();
    const bool ridesOn = canRespawnAfterCrash && (!player.playerAI || player.playerAI->ridesOnAfterCrash());
    // Whoever may not ride on stays a ragdoll, and the time just goes on counting.
    if (timeSinceCrash > RaceBounds::secondsAsRagdoll && ridesOn)
        Respawn();
    else
        timeSinceCrash += Clock::fixedStepFloat;
}

void PlayerRide::PutBack(PlayerPhysics& physics, const Level& level, float fallX) {
    PutOn(physics, level, level.FindGoodRespawnPosition(fallX));
}

void PlayerRide::Falls::PutBack(PlayerPhysics& physics, const Level& level) {
    constexpr int patience = 2, mostSteps = 4;
    constexpr float step = 5;  // metres
    const float fall = PhysicsScale::ToMetres(physics.bike->crashPosition).x;
    // A fall more than a metre beyond the farthest one shows progress, and counting starts anew.
    if (fall > farthest + 1) since = 0;
    farthest = std::max(farthest, fall);
    // The first two falls around one place move him no farther back. The third gives 1 step, 5
    // metres, and from the sixth on it is 4 steps, 20 metres.
    const int steps = std::clamp(++since - patience, 0, mostSteps);
    // When he is stuck, a place behind the next wall comes first; stepping back is for when there
    // is none.
    if (const auto behindWall = steps > 0 ? level.FindPlaceBehindNextWall(fall) : std::nullopt)
        PutOn(physics, level, *behindWall);
    else
        PlayerRide::PutBack(physics, level, fall - step * static_cast<float>(steps));
}

void PlayerRide::Respawn() {
    falls.PutBack(physics, *player.level);
    // The next crash must wait its full time again.
    player.timeSinceRespawn = timeSinceCrash = 0;
    player.SwitchRagdollsToPlaying();
    player.graphics->OnRestart();
    if (player.isPlayersOwn()) player.gameCore->gameMode.BeginRide();
}

// He may cross the line riding or fallen.
void PlayerRide::CheckFinish() {
    // From here on raceTime stays as it was at the finish.
    if (player.hasCrossedFinishLine) return;
    player.raceTime = player.gameCore->raceClock.pausableTime;
    const GameMode::DebugSettings& debug = GameMode::debug();
    const float finish = player.isPlayersOwn() && debug.earlyFinishLinePosition > 0
                             ? static_cast<float>(debug.earlyFinishLinePosition)
                             : player.level->levelData().finishLinePosition();
    // Used to find the moment of crossing. From 99.8 to 100.3 metres with the finish at 100, he
    // needed 0.2 / 0.5 = 0.4 of the step, so 0.6 of a step is taken off. Without any way forward
    // nothing is, which also avoids dividing by zero.
    const float way = player.distanceTraveled() - distanceTraveledLastTick;
    if (player.distanceTraveled() <= finish) return;

    player.hasCrossedFinishLine = true;
    canRespawnAfterCrash = false;
    // He crossed the line between two steps.
    if (way > 0) player.raceTime -= (1 - (finish - distanceTraveledLastTick) / way) * Clock::fixedStepFloat;
    if (player.isPlayersOwn() && debug.winRaceTime > 0) player.raceTime = debug.winRaceTime;
    if (player.isPlayersOwn()) player.gameCore->permissions.allowPlayerToThrottle = false;
    physics.engine->throttling = false;
    // Multiplies what is there, so it relies on the return at the top to happen once per finish.
    physics.brakes->rearBrakeAmount *= brakeAfterFinish;
}

void PlayerRide::UpdateSnapshot() {
    PlayerSnapshot& snapshot = player.snapshot;
    // Has to be read before MakeSnapshot overwrites the snapshot; CheckFinish measures the way of
    // a step from it.
    distanceTraveledLastTick = player.distanceTraveled();
    physics.MakeSnapshot(player.level->levelData().startLinePosition(), snapshot);
    snapshot.timestamp = player.gameCore->raceClock.pausableTime;
    snapshot.lap = player.numCompletedLaps;
    snapshot.hasCrossedFinishLine = player.hasCrossedFinishLine;
    snapshot.isCrashing = physics.bike->isCrashing;
    const StartGate* gate = player.level->startLine().FindGate(player.object());
    // Without a gate of his own he counts as not stuck. The angle is written only while he is, so
    // look at isStuckInStartGate first.
    snapshot.isStuckInStartGate = gate && gate->isStuck();
    if (snapshot.isStuckInStartGate) snapshot.startGateAngle = gate->angle();
}
