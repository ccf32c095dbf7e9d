/*
 * Reads running times as the distance of a clock from a stored start, which Restore sets.
 */
#include "game/race/RaceClock.h"

#include "engine/core/Application.h"

using Engine::Application;

float RaceClock::freezableTime() const {
    return static_cast<float>(Application::Current().clock.stepTime - stepStart);
}

void RaceClock::UpdateUnstoppableTime() {
    unstoppableTime = static_cast<float>(Application::Current().clock.realTime() - realStart);
}

void RaceClock::Restore(float newPausableTime, float newUnstoppableTime) {
    pausableTime = newPausableTime;
    unstoppableTime = newUnstoppableTime;
    const Engine::Clock& clock = Application::Current().clock;
    // Restoring 30 at clock time 100 puts the start at 70, so a second later 31 is read.
    stepStart = clock.stepTime - newPausableTime;
    realStart = clock.realTime() - newUnstoppableTime;
}
