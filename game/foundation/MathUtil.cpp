/*
 * Closed-form solvers for cubic and quadratic equations, with small helpers for angles, indices,
 * rounding and layout. SolveCubic hands an equation without a cubic term to SolveQuadratic, which
 * in turn copes with a missing square term, so zero coefficients in front are valid. Both fill the
 * caller's array from the front and leave entries beyond the returned count untouched.
 */
#include "game/foundation/MathUtil.h"

#include "engine/math/Portable.h"
#include "engine/math/Scalar.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Utils::MathUtil {
namespace {

constexpr double pi = std::numbers::pi;

}  // namespace

int SolveCubic(double a, double b, double c, double d, std::array<Complex, 3>& solutions) {
    if (a == 0) return SolveQuadratic(b, c, d, solutions);

    // Shifted by e, the cubic loses its square term: t^3 + p*t + q.
    const double B = b / a, C = c / a, D = d / a;
    const double e = B / 3;
    const double p = C - B * e;
    const double q = D + B * B * B * (2.0 / 27) - C * e;
    double discriminant = p * p * p / 27 + q * q * 0.25;
    // Rounding seldom leaves an exact zero where two roots meet, so tiny values are set to it and
    // take the branch for a repeated root.
    if (std::abs(discriminant) < 1e-11) discriminant = 0;

    // One real root and a conjugate pair: t^3 - 1 = 0 has p = 0 and q = -1, so u is 1, v is 0, and
    // the pair has the real part -0.5.
    if (discriminant > 0) {
        const double root = std::sqrt(discriminant);
        const double u = Engine::CubeRoot(-q / 2 + root);
        const double v = Engine::CubeRoot(-q / 2 - root);
        const double real = -e - (u + v) / 2;
        const double imaginary = (u - v) * std::numbers::sqrt3 / 2;
        solutions = {{{u + v - e, 0}, {real, imaginary}, {real, -imaginary}}};
        return 3;
    }
    if (discriminant == 0) {
        const double w = Engine::CubeRoot(-q / 2);
        solutions[0] = {2 * w - e, 0};
        solutions[1] = {-e - w, 0};
        return 2;
    }
    // Three real roots, found through cosines because the cube roots above would need complex
    // numbers. Both cosines in a line are equal, so their sum doubles one.
    if (discriminant < 0) {
        const double r = Engine::CubeRoot(std::sqrt(-p * p * p / 27));
        double angle = Engine::Atan2(2 * std::sqrt(-discriminant) / -q, 1);
        if (q > 0) angle = pi - angle;
        solutions[0] = {-e + r * (Engine::Cos((6 * pi - angle) / 3) + Engine::Cos(angle / 3)), 0};
        solutions[1] = {-e + r * (Engine::Cos((angle + 2 * pi) / 3) + Engine::Cos((4 * pi - angle) / 3)), 0};
        solutions[2] = {-e + r * (Engine::Cos((angle + 4 * pi) / 3) + Engine::Cos((2 * pi - angle) / 3)), 0};
        return 3;
    }
    return 0;  // not a number
}

int SolveQuadratic(double a, double b, double c, std::array<Complex, 3>& solutions) {
    if (a == 0) {
        if (b == 0 && c != 0) return 0;
        solutions[0] = {b == 0 ? 0 : -c / b, 0};
        return 1;
    }
    const double discriminant = b * b - 4 * a * c;
    if (discriminant == 0) {
        solutions[0] = {b / (-2 * a), 0};
        return 1;
    }
    // Xroot keeps the sign, so root is negative for a negative discriminant; the two solutions are
    // conjugate all the same.
    const double root = Xroot(discriminant, 2);
    if (discriminant > 0) {
        solutions[0] = {(root - b) / (2 * a), 0};
        solutions[1] = {(-b - root) / (2 * a), 0};
    } else {
        solutions[0] = {-b / (2 * a), root / (2 * a)};
        solutions[1] = {-b / (2 * a), -root / (2 * a)};
    }
    return 2;
}

double Xroot(double a, double x) {
    return std::copysign(std::exp(std::log(std::abs(a)) / x), a);
}

double ShortestSignedDeltaAngle(double from, double to) {
    // Sine and cosine drop whole turns: from 3 to -3 the difference of -6 becomes about 0.283.
    return std::atan2(std::sin(to - from), std::cos(to - from));
}

Engine::Quaternion FromToRotationZ(const Engine::Vector3& from, const Engine::Vector3& to) {
    const Engine::Vector3 zero(0);
    if (from == zero || to == zero) return {1, 0, 0, 0};
    const float angle = glm::degrees(std::atan2(to.y, to.x) - std::atan2(from.y, from.x));
    // From 170 to -170 degrees the plain difference is -340; DeltaAngle makes it 20.
    return Engine::AngleAxis(Engine::DeltaAngle(0, angle), {0, 0, 1});
}

int WrapIndex(int index, int length) {
    // The remainder takes the sign of the index: -1 with length 5 stays -1 and becomes 4. A length
    // of 0 would divide by zero.
    const int rest = index % length;
    return rest < 0 ? rest + length : rest;
}

int RoundToClosestMultipleOf(float value, int multiple) {
    return multiple * Engine::Truncate(std::round(value / static_cast<float>(multiple)));
}

float FloorToDecimals(float number, int decimals) {
    // Negative decimals count as 0.
    const float scale = std::pow(10.0f, static_cast<float>(std::max(0, decimals)));
    return std::floor(number * scale) / scale;
}

float CenteredList(int index, int count, float spacing) {
    return (static_cast<float>(index) - static_cast<float>(count - 1) * 0.5f) * spacing;
}

}  // namespace Utils::MathUtil
