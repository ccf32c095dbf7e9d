#include "engine/draw/QualityChooser.h"

#include <algorithm>

namespace Engine {

const std::vector<Quality> QualityChooser::steps{
    {.samples = 4, .shadowMapSize = 2048, .fineLightEnd = 1e6f, .sharpness = 1, .work = 1},
    {.samples = 1, .shadowMapSize = 2048, .fineLightEnd = 1e6f, .sharpness = 1, .work = 0.27},
    {.samples = 1, .shadowMapSize = 1024, .fineLightEnd = 30, .sharpness = 1, .work = 0.24},
    {.samples = 1, .shadowMapSize = 1024, .fineLightEnd = 30, .sharpness = 0.8f, .work = 0.19},
    {.samples = 1, .shadowMapSize = 1024, .fineLightEnd = 30, .sharpness = 0.6f, .work = 0.13},
    {.samples = 1, .shadowMapSize = 1024, .fineLightEnd = 30, .sharpness = 0.5f, .work = 0.11}};

void QualityChooser::AddTime(double now, double seconds) {
    constexpr double longest = 0.7 / 60;  // seconds; the rest of a frame is for the game
    constexpr size_t enough = 9;          // pictures; a few slow ones, as when a race begins, mean nothing
    lastTime = now;
    times.push_back(seconds);
    if (times.size() < enough) return;
    const auto middle = times.begin() + enough / 2;
    std::ranges::nth_element(times, middle);
    // To the first step that should be quick enough; where it is not, the next times tell.
    const double wanted = steps[step].work * longest / *middle;
    while (steps[step].work > wanted && step + 1 < steps.size()) ++step;
    times.clear();
}

void QualityChooser::BeginWithoutCard() {
    hasCard = false;
    Begin();
}

void QualityChooser::SetFinest(size_t finest) {
    if (finest == finestStep) return;
    finestStep = finest;
    Begin();
}

void QualityChooser::TryAgain() {
    if (step == first()) {
        chancesToWait = 1;  // what was slow is over
    } else if (++chances >= chancesToWait) {
        chancesToWait *= 2;
        Begin();
    }
}

size_t QualityChooser::first() const {
    return std::max(finestStep, hasCard ? 0 : frugal);
}

void QualityChooser::Begin() {
    step = first();
    chances = 0;
    times.clear();
}

}  // namespace Engine
