#include "engine/draw/QualityChooser.h"

#include <algorithm>
#include <cmath>

namespace Engine {

const std::vector<Quality> QualityChooser::steps{
    {.samples = 4, .shadowMapSize = 2048, .fineLightEnd = 1e6f, .sharpness = 1},
    {.samples = 1, .shadowMapSize = 2048, .fineLightEnd = 1e6f, .sharpness = 1},
    {.samples = 1, .shadowMapSize = 1024, .fineLightEnd = 1e6f, .sharpness = 1},
    {.samples = 1, .shadowMapSize = 1024, .fineLightEnd = 30, .sharpness = 1},
    {.samples = 1, .shadowMapSize = 1024, .fineLightEnd = 30, .sharpness = 0.8f},
    {.samples = 1, .shadowMapSize = 1024, .fineLightEnd = 30, .sharpness = 0.6f}};

void QualityChooser::AddTime(double now, double seconds) {
    constexpr double longest = 0.7 / 60;  // seconds; the rest of a frame is for the game
    constexpr size_t enough = 9;          // pictures; a few slow ones, as when a race begins, mean nothing
    lastTime = now;
    times.push_back(seconds);
    if (times.size() < enough) return;
    const auto middle = times.begin() + enough / 2;
    std::ranges::nth_element(times, middle);
    // Each step saves about a third, so who is far too slow skips some.
    const double tooLong = std::log(*middle / longest) / std::log(1.5);
    if (tooLong > 0) step = std::min(step + 1 + static_cast<size_t>(tooLong), steps.size() - 1);
    times.clear();
}

void QualityChooser::Fix(std::optional<size_t> newStep) {
    isFixed = newStep.has_value();
    step = std::min(newStep.value_or(firstStep), steps.size() - 1);
    times.clear();
}

}  // namespace Engine
