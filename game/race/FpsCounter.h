#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"

/// How many frames a second there are. It counts and shows them only while it is visible.
class FpsCounter : public Engine::Component {
public:
    float currentFps = 0;  ///< over the last half second
    float averageFps = 0;  ///< over the last ten seconds

    void OnFrame() override;

    ENGINE_DESCRIBE(FpsCounter, (Engine::Component))

private:
    /// The mean of what came within a time.
    struct Mean {
        double interval;  ///< seconds
        double sum = 0, timeLeft = interval;
        int count = 0;

        /// Takes a value; true when the time is over and `result` is new.
        bool Add(double value, double time, float& result);
    };
    Mean current{0.5}, average{10};
};
