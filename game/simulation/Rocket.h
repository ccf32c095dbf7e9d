/*
 * Drives a bike's boost over time: Fire starts it, and Tick counts the time and sets the magnitude
 * until the duration is over.
 */
#pragma once

#include "game/simulation/Bike.h"

/// A timed boost for a bike: a first push, then a weaker one.
class Rocket {
public:
    Rocket(Bike& bike, double strength, double duration, double powerStrength, double powerDuration)
        : bike(&bike),
          strength(strength),
          duration(duration),
          powerStrength(powerStrength),
          powerDuration(powerDuration) {}

    void Fire() {
        // Firing again during a boost does not start its time anew.
        if (!isBoosting) beenBoostingForTime = 0;
        isBoosting = true;
    }

    void Tick(double tpf) {
        if (!isBoosting) return;
        beenBoostingForTime += tpf;
        // With a powerDuration of 0.5 and a duration of 2, 0.4 gives powerStrength and 1.5 gives
        // strength.
        if (beenBoostingForTime > duration)
            isBoosting = false;
        else
            bike->SetBoostMagnitude(beenBoostingForTime < powerDuration ? powerStrength : strength);
    }

    void Reset() { isBoosting = false; }

    bool isBoosting = false;

private:
    Bike* bike;
    double beenBoostingForTime = 0;
    double strength, duration, powerStrength, powerDuration;
};
