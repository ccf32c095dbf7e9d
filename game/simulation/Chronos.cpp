/*
 * Keeps one sample of the clock for its readers to share.
 */
#include "game/simulation/Chronos.h"

#include "engine/core/Application.h"

double Chronos::timeSinceStartup = 0;

void Chronos::UpdateTime() {
    timeSinceStartup = Engine::Application::Current().clock.realTime();
}
