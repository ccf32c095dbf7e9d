#pragma once

#include <algorithm>

namespace VerletPhysics {

/// Carries a value's place within a range over to other ranges. The range may be reversed.
class Interpolator {
public:
    Interpolator(double minValue, double maxValue) : minValue(minValue), maxValue(maxValue) {
        SetValue(minValue + (maxValue - minValue) * 0.5);
    }

    void SetValue(double newValue) {
        value = newValue;
        Clamp();
        interpolant = minValue == maxValue ? 0 : (value - minValue) / (maxValue - minValue);
    }
    /// Brings the value into the range and leaves the interpolant.
    void Clamp() { value = std::clamp(value, std::min(minValue, maxValue), std::max(minValue, maxValue)); }
    double Interpolate(double from, double to) const { return from + (to - from) * interpolant; }

    double minValue;
    double maxValue;
    double value = 0;
    double interpolant = 0;  ///< 0 at minValue, 1 at maxValue
};

}  // namespace VerletPhysics
