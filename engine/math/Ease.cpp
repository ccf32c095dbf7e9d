#include "engine/math/Ease.h"

#include <cmath>
#include <numbers>

namespace Engine {
namespace {

// Falls to the ground, 1, and jumps up three times, each half as long as the one before.
float Bounce(float share) {
    const float time = share * 2.75f;
    float middle = 0;
    float half = 1;
    while (time > middle + half && half > 0.125f) {
        middle += half * 1.5f;
        half /= 2;
    }
    return 1 - (half * half - (time - middle) * (time - middle));
}

// Each kind as it begins slowly; the others are made by turning it round.
float In(Ease kind, float share) {
    constexpr float overshoot = 1.70158f;  // goes back by a tenth
    switch (kind) {
        case Ease::SineIn:
            return 1 - std::cos(share * std::numbers::pi_v<float> / 2);
        case Ease::QuadIn:
            return share * share;
        case Ease::CubicIn:
            return share * share * share;
        case Ease::QuintIn:
            return share * share * share * share * share;
        case Ease::ExponentialIn:
            return (std::exp2(10 * share) - 1) / 1023;
        case Ease::BackIn:
            return share * share * ((overshoot + 1) * share - overshoot);
        case Ease::BounceIn:
            return 1 - Bounce(1 - share);
        default:
            return share;
    }
}

}  // namespace

float Apply(Ease ease, float share) {
    if (ease == Ease::Linear || share <= 0 || share >= 1) return share;
    const int place = static_cast<int>(ease) - 1;  // the kinds stand as In, Out, InOut
    const auto kind = static_cast<Ease>(place / 3 * 3 + 1);
    switch (place % 3) {
        case 0:
            return In(kind, share);
        case 1:
            return 1 - In(kind, 1 - share);
        default:
            return share < 0.5f ? In(kind, share * 2) / 2 : 1 - In(kind, 2 - share * 2) / 2;
    }
}

}  // namespace Engine
