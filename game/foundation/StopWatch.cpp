/*
 * Supplies the two clocks, in seconds, that the stopwatch template takes as its argument.
 */
#include "game/foundation/StopWatch.h"

#include "engine/core/Application.h"
#include "game/simulation/Chronos.h"

namespace Utils {

double FixedStepTime() {
    return Engine::Application::Current().clock.stepTime;
}

double SampledRealTime() {
    return Chronos::timeSinceStartup;
}

}  // namespace Utils
