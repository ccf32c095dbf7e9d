#include "engine/core/Clock.h"

#include <cmath>
#include <ctime>

namespace Engine {
namespace {

double ReadSeconds(clockid_t clock) {
    timespec now;
    clock_gettime(clock, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

}  // namespace

Clock::Clock() : startTime(ReadSeconds(CLOCK_BOOTTIME)) {}

double Clock::realTime() const {
    return isHandDriven ? handTime : ReadSeconds(CLOCK_BOOTTIME) - startTime;
}

int64_t Clock::utcMilliseconds() const {
    if (isHandDriven) return handStartUtc + std::llround(handTime * 1000);
    timespec now;
    clock_gettime(CLOCK_REALTIME, &now);
    return int64_t{now.tv_sec} * 1000 + now.tv_nsec / 1000000;
}

void Clock::DriveByHand(int64_t startUtcMilliseconds) {
    handTime = realTime();
    handStartUtc = startUtcMilliseconds - std::llround(handTime * 1000);
    isHandDriven = true;
}

}  // namespace Engine
