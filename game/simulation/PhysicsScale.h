#pragma once

#include "game/physics/Vector2d.h"

/// The physics has a length unit of its own and computes in double precision; everything else is in metres
/// and single precision. Whatever crosses between them goes through here. The two factors are not exact
/// reciprocals: each way has its own, and recorded runs rely on both.
namespace PhysicsScale {

inline constexpr float meters2Verlet = 2.30787f;
inline constexpr float verlet2Meters = 0.4333f;

inline VerletPhysics::Vector2d ToPhysics(const Engine::Vector2& metres) {
    return VerletPhysics::Vector2d(metres * meters2Verlet);
}
inline Engine::Vector2 ToMetres(const VerletPhysics::Vector2d& physics) {
    return Engine::Vector2(physics * static_cast<double>(verlet2Meters));
}
inline float ToMetres(double physics) {
    return static_cast<float>(physics * static_cast<double>(verlet2Meters));
}

// The size of a bike in metres.
float rearWheelRadius();
float frontWheelRadius();
float bikeWidth();  ///< from the back of the rear wheel to the front of the front wheel

}  // namespace PhysicsScale
