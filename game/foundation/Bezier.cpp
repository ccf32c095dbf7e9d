/*
 * Evaluates quadratic and cubic curves at a parameter t and, for cubics, finds the point above a
 * given x. That search turns the x into a cubic equation for t, lets MathUtil solve it and puts
 * the root back into GetPoint. It expects p0 to lie left of p3.
 */
#include "game/foundation/Bezier.h"

#include "game/foundation/MathUtil.h"

#include <algorithm>
#include <cmath>

namespace Utils::Bezier {

Vector3 GetPoint(const Vector3& p0, const Vector3& p1, const Vector3& p2, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    const float a = 1 - t;
    return a * a * p0 + 2 * a * t * p1 + t * t * p2;
}

// The order of the calculation decides the last bits of every track height: keep it.
Vector3 GetPoint(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    const float a = 1 - t;
    return (a * (a * a)) * p0 + (t * (a * (a * 3))) * p1 + (t * (t * (a * 3))) * p2 + (t * (t * t)) * p3;
}

Vector3 GetFirstDerivative(const Vector3& p0, const Vector3& p1, const Vector3& p2, float t) {
    return 2 * (1 - t) * (p1 - p0) + 2 * t * (p2 - p1);
}

Vector3 GetFirstDerivative(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3,
                           float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    const float a = 1 - t;
    return 3 * a * a * (p1 - p0) + 6 * a * t * (p2 - p1) + 3 * t * t * (p3 - p2);
}

// Adds up straight pieces, so a bent curve comes out slightly short. The count is of points: 5
// gives four pieces, and 1 or less gives length 0.
float GetLength(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3, int iterations) {
    float length = 0;
    Vector3 previous = p0;
    for (int i = 1; i < iterations; ++i) {
        const Vector3 point =
            GetPoint(p0, p1, p2, p3, static_cast<float>(i) / static_cast<float>(iterations - 1));
        length += glm::distance(previous, point);
        previous = point;
    }
    return length;
}

bool GetTFromX(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3, float x,
               float& t) {
    // Beyond an end t still gets that end, but the answer is false. With p0.x = 10, x = 5 gives 0
    // and false, x = 10 gives 0 and true.
    if (p0.x >= x) {
        t = 0;
        return p0.x == x;
    }
    if (p3.x <= x) {
        t = 1;
        return p3.x == x;
    }
    // The curve's x minus the wanted x, sorted by powers of t. Evenly spaced points such as 0, 1,
    // 2, 3 give a = b = 0 and c = 3, so the solver must also take a straight line.
    float a = 3 * p1.x + (p3.x - 3 * p2.x) - p0.x;
    float b = 3 * p0.x + (3 * p2.x - 6 * p1.x);
    float c = 3 * p1.x - 3 * p0.x;
    float d = p0.x - x;
    float tolerance = 0.001f;
    if (p3.x > 100) {  // far from the start of a track single precision gets coarse
        // A common factor leaves the roots as they are. At p3.x = 400 it is 0.25, and the
        // tolerance grows to 0.004.
        const float scale = 100 / p3.x;
        a *= scale;
        b *= scale;
        c *= scale;
        d *= scale;
        tolerance /= scale;
    }
    std::array<MathUtil::Complex, 3> roots;
    const int count = MathUtil::SolveCubic(a, b, c, d, roots);
    // A curve that turns back has an x more than once: the first root that fits counts.
    for (int i = 0; i < count; ++i) {
        if (roots[i].real < -0.001f || roots[i].real > 1.001f) continue;
        t = static_cast<float>(roots[i].real);
        if (std::abs(GetPoint(p0, p1, p2, p3, t).x - x) < tolerance) return true;
    }
    t = 0;
    return false;
}

bool GetPointFromX(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3, float x,
                   Vector3& point) {
    float t;
    const bool isFound = GetTFromX(p0, p1, p2, p3, x, t);
    // A miss yields the origin, which can also be a real point: only the returned flag tells them
    // apart.
    point = isFound ? GetPoint(p0, p1, p2, p3, t) : Vector3(0);
    return isFound;
}

bool GetPointFromNormalizedX(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3,
                             float x, Vector3& point) {
    return GetPointFromX(p0, p1, p2, p3, p0.x + (p3.x - p0.x) * x, point);
}

}  // namespace Utils::Bezier
