#pragma once

#include "engine/core/SceneObject.h"

namespace TransformExt {

/// Removes all children of an object, now or at the end of the frame.
void DestroyChildren(Engine::SceneObject& parent, bool immediate);
/// Gives a transform the place and the rotation that another one has in the world.
void CopyWorldTransform(Engine::Transform& transform, const Engine::Transform& other);
/// Puts an object where its parent is, not turned and not scaled.
void Reset(Engine::Transform& transform);

}  // namespace TransformExt
