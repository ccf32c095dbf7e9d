#pragma once

namespace Engine {

// Sines, angles, powers and cube roots with the same bits on every processor and with every C library, whose
// own differ in the last digit. Whatever decides how a bike rides uses these, since such a difference grows
// into another ride within seconds. They are exact to 4 units in the last place. Angles are in radians.

double Sin(double angle);
double Cos(double angle);
/// The angle of the direction (x, y): -pi to pi, 0 where both are 0.
double Atan2(double y, double x);
/// 0 to pi, for -1 to 1.
double Acos(double cosine);
/// -pi/2 to pi/2, for -1 to 1.
double Asin(double sine);
/// Negative for a negative value.
double CubeRoot(double value);
/// 2 to the power of a value.
double Exp2(double exponent);

}  // namespace Engine
