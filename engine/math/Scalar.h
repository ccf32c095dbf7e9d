#pragma once

#include <type_traits>

namespace Engine {

// Small functions of single numbers.

/// The value between two numbers, vectors or colours: the first at factor 0, the second at 1. Lerp keeps the
/// factor within 0 and 1.
template <class T>
T LerpUnclamped(const T& from, const T& to, float factor) {
    static_assert(!std::is_integral_v<T>, "would lose the fraction");
    return from + (to - from) * factor;
}
template <class T>
T Lerp(const T& from, const T& to, float factor) {
    return LerpUnclamped(from, to, factor > 0 ? (factor < 1 ? factor : 1) : 0);
}
/// The factor, within 0 and 1, at which Lerp gives the value; 0 when both ends are equal.
float InverseLerp(float from, float to, float value);

/// The value moved towards a target by at most maxChange, never past it.
float MoveTowards(float value, float target, float maxChange);

/// The value wrapped into 0 to length; also for negative values.
float Repeat(float value, float length);
/// Runs from 0 up to length and back to 0, again and again, as the value grows.
float PingPong(float value, float length);

/// Rounds to the nearest whole number, halves to the even one.
float Round(float value);
double Round(double value);
/// The same, and the number without its fraction, as an integer. What no int can hold gives the nearest int,
/// not-a-number gives 0.
int RoundToInt(double value);
int Truncate(double value);

/// The shorter way from one angle to another in degrees: above -180 and up to 180.
float DeltaAngle(float from, float to);
/// Lerp along the shorter way, in degrees; the result may lie outside 0 to 360.
float LerpAngle(float from, float to, float factor);

}  // namespace Engine
