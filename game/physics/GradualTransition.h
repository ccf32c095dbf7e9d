#pragma once

#include <algorithm>
#include <limits>

namespace VerletPhysics {

/// A yes or no that changes gradually.
class GradualTransition {
public:
    /// How long it takes from one end to the other; 0 for at once.
    GradualTransition(double secondsToFullyTrue, double secondsToFullyFalse)
        : rateOfChangeTrue(RateFor(secondsToFullyTrue)), rateOfChangeFalse(RateFor(secondsToFullyFalse)) {}

    double Update(bool state, double tpf) {
        falseOrTrue += state ? rateOfChangeTrue * tpf : -rateOfChangeFalse * tpf;
        return falseOrTrue = std::clamp(falseOrTrue, 0.0, 1.0);
    }
    void Reset(bool state) { falseOrTrue = state ? 1 : 0; }

    /// How far it has come towards a state.
    double GetInterpolant(bool state) const { return state ? falseOrTrue : 1 - falseOrTrue; }
    double Interpolate(double ifFalse, double ifTrue) const {
        return ifFalse + (ifTrue - ifFalse) * falseOrTrue;
    }

    double falseOrTrue = 0.5;  ///< 0 is fully false, 1 fully true
    double rateOfChangeTrue;   ///< per second
    double rateOfChangeFalse;

private:
    // Not infinite, or a change in no time would give a not-a-number.
    static double RateFor(double seconds) {
        return 1 / (seconds == 0 ? std::numeric_limits<float>::denorm_min() : seconds);
    }
};

}  // namespace VerletPhysics
