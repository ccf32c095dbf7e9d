/*
 * In each fixed step it passes the physics an input if there is one, then has the physics write
 * its state into the player's snapshot, given the place of the start line.
 */
#include "game/race/PlayerRideVesk.h"

#include "game/levels/Level.h"
#include "game/race/GameCore.h"
#include "game/race/Player.h"
#include "game/simulation/PhysicsInput.h"
#include "game/simulation/PlayerPhysicsVesk.h"

PlayerRideVesk::PlayerRideVesk(Player& racer)
    : player(racer),
      physics(Engine::SceneObject::Create("PlayerPhysicsVesk", &racer.object()).Add<PlayerPhysicsVesk>()) {}

void PlayerRideVesk::Restart() {
    physics.Respawn();
    physics.MakeSnapshot(player.level->levelData().startLinePosition(), player.snapshot);
}

void PlayerRideVesk::FixedTick() {
    if (const auto input = player.NextInput()) physics.HandleInput(*input);
    player.DoLapLogic();
    player.raceTime = player.gameCore->raceClock.pausableTime;
    physics.MakeSnapshot(player.level->levelData().startLinePosition(), player.snapshot);
    // Set after MakeSnapshot, so that race time and lap stand whatever it has filled in.
    player.snapshot.timestamp = player.raceTime;
    player.snapshot.lap = player.numCompletedLaps;
}
