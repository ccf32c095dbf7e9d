#pragma once

#include "engine/core/SceneObject.h"
#include "engine/draw/Camera.h"
#include "engine/math/Bounds.h"
#include "engine/math/Scalar.h"

namespace Utils::BoundsUtil {

/// The box on the way from one to another: the first at factor 0, the second at 1.
inline Engine::Bounds Lerp(const Engine::Bounds& start, const Engine::Bounds& end, float factor) {
    return {Engine::Lerp(start.min, end.min, factor), Engine::Lerp(start.max, end.max, factor)};
}

/// What an orthographic camera that looks along z sees of the plane z = 0.
inline Engine::Bounds FromOrthoView(const Engine::Camera& camera) {
    const Engine::Vector2 place(camera.object().transform.position());
    const float height = 2 * camera.orthographicSize;
    return Engine::Bounds::FromCentre({place, 0}, {height * camera.aspect(), height, 0});
}

}  // namespace Utils::BoundsUtil
