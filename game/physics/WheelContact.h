#pragma once

#include "engine/math/Portable.h"
#include "game/physics/ICollisionStructure.h"

#include <numbers>

namespace VerletPhysics {

// What both kinds of wheels tell about their last contact, in the single precision of those who ask.

inline bool HasWheelContact(const Vector2d& center, double radius, const IntersectionResult& contact,
                            float margin) {
    const Engine::Vector2 way(contact.intersectionPoint - center);
    return std::sqrt(way.x * way.x + way.y * way.y) < static_cast<float>(radius) + margin;
}

inline float WheelContactAngle(const Vector2d& center, const IntersectionResult& contact) {
    const Engine::Vector2 way(contact.intersectionPoint - center);
    return static_cast<float>(Engine::Atan2(way.y, way.x)) * (180 / std::numbers::pi_v<float>);
}

}  // namespace VerletPhysics
