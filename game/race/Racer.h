#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"

/// A racer as others see him: the camera follows him, and the race tells who is ahead.
class Racer : public Engine::Component {
public:
    float raceTime = 0;  ///< seconds, up to the finish
    bool hasCrossedFinishLine = false;
    bool hasFinishedLoading = false;  ///< bike and rider are dressed and can be shown

    virtual Engine::Vector3 centerOfMass() const = 0;  ///< metres in the world
    virtual float distanceTraveled() const = 0;        ///< metres from the start line
    virtual bool isStartGateOpen() const = 0;

    /// Those who have finished come first, the fastest before all; then who has come farthest.
    bool IsAheadOf(const Racer& other) const {
        if (hasCrossedFinishLine != other.hasCrossedFinishLine) return hasCrossedFinishLine;
        return hasCrossedFinishLine ? raceTime < other.raceTime
                                    : distanceTraveled() > other.distanceTraveled();
    }
};
