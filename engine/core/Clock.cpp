/*
 * Reads the system's clocks until DriveByHand switches to handTime, which then moves by Advance
 * alone.
 */
#include "engine/core/Clock.h"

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

DateTime Clock::utcNow() const {
    return isHandDriven ? handStart + TimeSpan::Seconds(handTime) : DateTime::ReadSystemTime();
}

void Clock::DriveByHand(const DateTime& utcNow) {
    // Must come before the flag is set: realTime() then goes on from here, and utcNow() from the
    // given date.
    handTime = realTime();
    handStart = utcNow - TimeSpan::Seconds(handTime);
    isHandDriven = true;
}

}  // namespace Engine
