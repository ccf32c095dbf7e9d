#include "engine/math/Portable.h"

#include <bit>
#include <cmath>
#include <cstdint>
#include <numbers>

// Only operations that every processor rounds alike: + - * / and square roots.

namespace Engine {
namespace {

constexpr double pi = std::numbers::pi;

// An angle without its quarter turns: what is left lies within -pi/4 to pi/4.
struct Reduced {
    double rest;
    uint64_t quarters;  // only the two last bits count
};

Reduced Reduce(double angle) {
    // Up to here a count of quarter turns times each part of pi/2 has no rounding.
    if (!(std::abs(angle) < 1e6)) angle = std::fmod(angle, 2 * pi);
    // A sum of this size keeps whole numbers only, the last ones in its lowest bits.
    constexpr double whole = 0x1.8p52;
    const double sum = angle * (2 / pi) + whole;
    const double quarters = sum - whole;
    // pi/2 in three parts; the first two have 33 bits.
    const double rest = angle - quarters * 0x1.921fb544p+0 - quarters * 0x1.0b4611a6p-34;
    return {rest - quarters * 0x1.3198a2e037073p-69, std::bit_cast<uint64_t>(sum)};
}

// The power series; the next term would be below the last digit.
double SmallSine(double x) {
    const double s = x * x;
    const double tail =
        -1.0 / 6 +
        s * (1.0 / 120 + s * (-1.0 / 5040 +
                              s * (1.0 / 362880 + s * (-1.0 / 39916800 + s * (1.0 / 6227020800 +
                                                                              s * (-1.0 / 1307674368000))))));
    return x + x * s * tail;
}

double SmallCosine(double x) {
    const double s = x * x;
    const double tail =
        1.0 / 24 +
        s * (-1.0 / 720 + s * (1.0 / 40320 + s * (-1.0 / 3628800 +
                                                  s * (1.0 / 479001600 + s * (-1.0 / 87178291200 +
                                                                              s * (1.0 / 20922789888000))))));
    return 1 - (s / 2 - s * s * tail);
}

double SineOf(const Reduced& angle, uint64_t quartersMore) {
    const uint64_t quarters = angle.quarters + quartersMore;
    const double value = quarters & 1 ? SmallCosine(angle.rest) : SmallSine(angle.rest);
    return quarters & 2 ? -value : value;
}

// The angles whose tangents are 0/16 to 16/16.
constexpr double sixteenths[] = {
    0,
    0.06241880999595735,
    0.12435499454676144,
    0.18534794999569476,
    0.24497866312686414,
    0.3028848683749714,
    0.35877067027057225,
    0.4124104415973873,
    0.4636476090008061,
    0.5123894603107377,
    0.5585993153435624,
    0.6022873461349642,
    0.6435011087932844,
    0.6823165548747481,
    0.7188299996216245,
    0.7531512809621944,
    0.7853981633974483,
};

}  // namespace

double Sin(double angle) {
    return SineOf(Reduce(angle), 0);
}

double Cos(double angle) {
    return SineOf(Reduce(angle), 1);
}

double Atan2(double y, double x) {
    const double width = std::abs(x), height = std::abs(y);
    const bool isSteep = height > width;
    const double low = isSteep ? width : height, high = isSteep ? height : width;
    const double share = high == 0 ? 0 : low / high;
    double angle = share;  // where it is 0 or not a number
    if (share > 0) {
        // From the nearest sixteenth on, so little is left that a short series does.
        const int nearest = static_cast<int>(share * 16 + 0.5);
        const double tangent = nearest / 16.0;
        const double t = (low - tangent * high) / (high + tangent * low);
        const double s = t * t;
        const double tail = -1.0 / 3 + s * (1.0 / 5 + s * (-1.0 / 7 + s * (1.0 / 9 + s * (-1.0 / 11))));
        angle = sixteenths[nearest] + (t + t * s * tail);
    }
    if (isSteep) angle = pi / 2 - angle;
    if (std::signbit(x)) angle = pi - angle;
    return std::copysign(angle, y);
}

double Acos(double cosine) {
    return Atan2(std::sqrt((1 - cosine) * (1 + cosine)), cosine);
}

double Asin(double sine) {
    return Atan2(sine, std::sqrt((1 - sine) * (1 + sine)));
}

double CubeRoot(double value) {
    const double size = std::abs(value);
    if (!(size >= 0x1p-1000 && size <= 0x1p1000)) return size < 1 ? 0 : value;
    // A third of the exponent is near by; each round makes three times as many digits right.
    double root = std::bit_cast<double>(std::bit_cast<uint64_t>(size) / 3 + 0x2a9f7893782da1ce);
    for (int round = 0; round < 3; ++round) {
        const double cube = root * root * root;
        root *= (cube + 2 * size) / (2 * cube + size);
    }
    return std::copysign(root, value);
}

double Exp2(double exponent) {
    if (!(std::abs(exponent) < 1020)) return exponent < 0 ? 0 : exponent * HUGE_VAL;
    const double whole = std::floor(exponent + 0.5);
    const double x = (exponent - whole) * std::numbers::ln2;
    // The power series of x / tanh(x / 2) needs half as many terms as that of e^x, which follows from it.
    const double s = x * x;
    const double tail =
        1.0 / 6 -
        s * (1.0 / 360 -
             s * (1.0 / 15120 - s * (1.0 / 604800 - s * (1.0 / 23950080 - s * (691.0 / 653837184000)))));
    return std::ldexp(1 + 2 * x / (2 - x + s * tail), static_cast<int>(whole));
}

}  // namespace Engine
