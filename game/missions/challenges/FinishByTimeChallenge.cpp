/*
 * Compares the finish time with a limit or with the best opponent once the times are in.
 */
#include "game/missions/challenges/FinishByTimeChallenge.h"

#include "engine/data/Type.h"
#include "game/missions/challenges/ProgressText.h"

ENGINE_TYPE(FinishByTimeChallenge)

void FinishByTimeChallenge::Hear(const MissionEvent& event) {
    if (event.kind != MissionEvent::Kind::FinishTimesCollected || isCompleted) return;
    if (hasToWin && event.seconds > event.bestEnemyTime) return;
    // A lead of exactly the duration is enough, but an absolute time must be below it: 60 seconds
    // misses a limit of 60.
    isCompleted = isRelative ? event.bestEnemyTime - event.seconds >= duration : event.seconds < duration;
    if (isCompleted) storedProgress = 1;
}

std::vector<std::string> FinishByTimeChallenge::parameters() const {
    return {ProgressText::Seconds(duration)};
}
