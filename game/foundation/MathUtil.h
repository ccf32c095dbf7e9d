#pragma once

#include "engine/math/Quaternion.h"

#include <array>

namespace Utils::MathUtil {

struct Complex {
    double real;
    double imaginary;
};

/// Solves a*t^3 + b*t^2 + c*t + d = 0 and returns the number of solutions written. A repeated one is written
/// once; with real numbers alone there may be fewer than three.
int SolveCubic(double a, double b, double c, double d, std::array<Complex, 3>& solutions);
/// The same for a*t^2 + b*t + c = 0.
int SolveQuadratic(double a, double b, double c, std::array<Complex, 3>& solutions);
/// The real x-th root; that of a negative number is negative.
double Xroot(double a, double x);

/// The shorter way from one angle to another, in radians from -pi to pi.
double ShortestSignedDeltaAngle(double from, double to);
/// The turn about z that takes the first direction to the second, by at most half a turn; none when either is
/// zero.
Engine::Quaternion FromToRotationZ(const Engine::Vector3& fromDirection, const Engine::Vector3& toDirection);

/// The index wrapped into 0 to length - 1, also for negative ones.
int WrapIndex(int index, int length);
/// The multiple nearest to a value; halfway between two the one farther from zero.
int RoundToClosestMultipleOf(float value, int multiple);
/// Cuts a number down to some decimals.
float FloorToDecimals(float number, int decimals);
/// Where an item stands in a row of items that is centred on 0.
float CenteredList(int index, int count, float spacing);

}  // namespace Utils::MathUtil
