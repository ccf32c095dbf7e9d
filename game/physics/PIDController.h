#pragma once

#include <numeric>
#include <vector>

namespace VerletPhysics {

/// Steers a value towards a set point by its error, the sum of its last errors, and the error's change.
class PIDController {
public:
    /// The sum reaches back over so many calls, at least one.
    explicit PIDController(int integralPeriod = 40) : pastErrors(static_cast<size_t>(integralPeriod)) {}

    double GetOutput(double value, double timeSinceLast) {
        const double error = setPoint - value;
        pastErrors[next] = error * timeSinceLast;
        next = (next + 1) % pastErrors.size();

        double output = 0;
        if (doP) output += error * pGain;
        if (doI) output += iGain * std::accumulate(pastErrors.begin(), pastErrors.end(), 0.0);
        if (doD && timeSinceLast > 0) output += dGain * (error - previousError) / timeSinceLast;
        previousValue = value;
        previousError = error;
        return output;
    }

    /// Forgets all errors.
    void Reset(double value) {
        pastErrors.assign(pastErrors.size(), 0);
        previousError = 0;
        previousValue = value;
    }

    double setPoint = 0;
    bool doP = true;
    bool doI = true;
    bool doD = true;
    double pGain = 1;
    double iGain = 1;
    double dGain = 1;
    double previousValue = 0;

private:
    std::vector<double> pastErrors;  ///< each times its time; a ring
    size_t next = 0;
    double previousError = 0;
};

}  // namespace VerletPhysics
