#pragma once

#include "engine/math/Vector.h"

#include <algorithm>
#include <cmath>

namespace VerletPhysics {

/// A vector in double precision: what the soft-body physics computes with.
struct Vector2d {
    double x = 0;
    double y = 0;

    static const Vector2d zero;
    static const Vector2d one;

    constexpr Vector2d() = default;
    constexpr Vector2d(double x, double y) : x(x), y(y) {}
    explicit Vector2d(const Engine::Vector2& single) : x(single.x), y(single.y) {}
    explicit operator Engine::Vector2() const { return {static_cast<float>(x), static_cast<float>(y)}; }

    double length() const { return std::sqrt(x * x + y * y); }
    double lengthSquared() const { return y * y + x * x; }
    Vector2d normalized() const { return Divide(length()); }
    /// The vector turned clockwise by a quarter turn.
    Vector2d perpendicular() const { return {y, -x}; }
    /// The same direction with another length.
    Vector2d WithLength(double newLength) const { return Divide(length()) * newLength; }
    double Dot(const Vector2d& other) const { return y * other.y + x * other.x; }

    /// The vector divided by a number. Dividing by 0 is logged and changes nothing.
    Vector2d Divide(double divisor) const {
        if (divisor == 0) return LogDivisionByZero();
        return *this * (1 / divisor);
    }

    /// Brings each component of the vector itself into a range.
    Vector2d& Clamp(double min, double max) {
        x = std::max(std::min(x, max), min);
        y = std::max(std::min(y, max), min);
        return *this;
    }

    Vector2d operator-() const { return {-x, -y}; }
    Vector2d operator+(const Vector2d& other) const { return {x + other.x, y + other.y}; }
    Vector2d operator-(const Vector2d& other) const { return {x - other.x, y - other.y}; }
    Vector2d operator*(double factor) const { return {x * factor, y * factor}; }
    Vector2d operator/(double divisor) const { return Divide(divisor); }
    Vector2d& operator+=(const Vector2d& other) { return *this = *this + other; }
    Vector2d& operator-=(const Vector2d& other) { return *this = *this - other; }
    bool operator==(const Vector2d&) const = default;

private:
    Vector2d LogDivisionByZero() const;
};

inline constexpr Vector2d Vector2d::zero{0, 0};
inline constexpr Vector2d Vector2d::one{1, 1};

inline Vector2d operator*(double factor, const Vector2d& vector) {
    return vector * factor;
}

}  // namespace VerletPhysics
