#pragma once

#include "engine/data/Describe.h"
#include "engine/math/Vector.h"

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

enum class TrackMaterial : int32_t { Dirt, Sand, Mud, Void };
BOOST_DESCRIBE_ENUM(TrackMaterial, Dirt, Sand, Mud, Void)

/// A control point of the ground line. The ground between two points is a cubic Bezier curve, shaped by the
/// handles that face each other.
struct TrackPoint {
    Engine::Vector3 position{0};                   ///< metres: x along the lap, y up; z is only carried along
    Engine::Vector3 controlLocalLeft{0};           ///< the handle on the left, relative to the position
    Engine::Vector3 controlLocalRight{0};          ///< the handle on the right
    TrackMaterial material = TrackMaterial::Dirt;  ///< the surface from here to the next point

    /// The handles' own positions.
    Engine::Vector3 controlLeft() const { return position + controlLocalLeft; }
    Engine::Vector3 controlRight() const { return position + controlLocalRight; }
    void SetControlLeft(const Engine::Vector3& point) { controlLocalLeft = point - position; }
    void SetControlRight(const Engine::Vector3& point) { controlLocalRight = point - position; }

    /// Mirrors the ground around the point: what it did on the left it now does on the right.
    void Flip() {
        std::swap(controlLocalLeft, controlLocalRight);
        controlLocalLeft.x = -controlLocalLeft.x;
        controlLocalRight.x = -controlLocalRight.x;
    }

    ENGINE_DESCRIBE(TrackPoint, (), position, controlLocalLeft, controlLocalRight, material)
};

/// Points in the order of their x. Lists share points: who changes one changes it in all of them.
using TrackPoints = std::vector<std::shared_ptr<TrackPoint>>;
