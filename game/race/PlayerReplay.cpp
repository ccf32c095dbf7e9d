/*
 * Moves a racer by his recording: the race clock picks the snapshot, from which his time, laps,
 * finish and ragdolls follow.
 */
#include "game/race/PlayerReplay.h"

#include "game/race/GameCore.h"
#include "game/race/Player.h"

#include <algorithm>

void PlayerReplay::Restart() {
    player.snapshot = player.replay->Play(0);
}

void PlayerReplay::FixedTick() {
    const PlayerSnapshot& now = player.snapshot =
        player.replay->Play(player.gameCore->raceClock.pausableTime);
    const Replay::Header& run = player.replay->header;  // goes on behind the finish
    // With a finish at 60 seconds, a snapshot of 63 still gives 60.
    player.raceTime = run.didFinish ? std::min(now.timestamp, run.finishTime) : now.timestamp;
    player.numCompletedLaps = now.lap;
    player.hasCrossedFinishLine = now.hasCrossedFinishLine;
    // Switches only when the recording and the racer disagree.
    if (now.isCrashing == player.isRagdolling) return;
    if (player.isRagdolling)
        player.SwitchRagdollsToPlaying();
    else
        player.SwitchPlayingToRagdolls();
}
