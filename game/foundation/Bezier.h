#pragma once

#include "engine/math/Vector.h"

/// Bezier curves from p0 to the last point; the points between pull the curve towards themselves. A position
/// on a curve is a number t from 0 to 1.
namespace Utils::Bezier {

using Engine::Vector3;

Vector3 GetPoint(const Vector3& p0, const Vector3& p1, const Vector3& p2, float t);
Vector3 GetPoint(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3, float t);
Vector3 GetFirstDerivative(const Vector3& p0, const Vector3& p1, const Vector3& p2, float t);
Vector3 GetFirstDerivative(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3,
                           float t);

/// The length of the line through some points of the curve, evenly spread over t.
float GetLength(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3, int iterations);

/// Finds the t at which the curve has an x. Outside the curve's ends there is none; t is then that of the
/// nearer end.
bool GetTFromX(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3, float x, float& t);
/// Finds the point at which the curve has an x; without one the point is zero.
bool GetPointFromX(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3, float x,
                   Vector3& point);
/// The same with x as a fraction of the way from the first to the last point.
bool GetPointFromNormalizedX(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3,
                             float x, Vector3& point);

}  // namespace Utils::Bezier
