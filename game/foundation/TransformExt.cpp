/*
 * Clears the children of scene objects and sets transforms as a whole, in world or in local terms.
 */
#include "game/foundation/TransformExt.h"

namespace TransformExt {

void DestroyChildren(Engine::SceneObject& parent, bool immediate) {
    if (immediate) return parent.RemoveChildren();
    for (const auto& child : parent.children()) child->Remove();
}

// The scale stays as it was.
void CopyWorldTransform(Engine::Transform& transform, const Engine::Transform& other) {
    transform.SetPosition(other.position());
    transform.SetRotation(other.rotation());
}

void Reset(Engine::Transform& transform) {
    transform.SetLocalPosition({0, 0, 0});
    // The real part comes first, so this is no turn.
    transform.SetLocalRotation({1, 0, 0, 0});
    transform.SetLocalScale({1, 1, 1});
}

}  // namespace TransformExt
