/*
 * Hands the children to the object's own parent while the transform is reset, then takes them
 * back.
 */
#include "game/developer/aids/ResetTransformButKeepChildrenInWorld.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "game/foundation/TransformExt.h"

using namespace Engine;

ENGINE_TYPE(ResetTransformButKeepChildrenInWorld)

void ResetTransformButKeepChildrenInWorld::OnFirstFrame() {
    // A list of its own, as SetParent changes the children that a direct loop would walk.
    std::vector<SceneObject*> children;
    for (const auto& child : object().children()) children.push_back(child.get());
    for (SceneObject* child : children) child->SetParent(object().parent(), true);
    TransformExt::Reset(object().transform);
    for (SceneObject* child : children) child->SetParent(&object(), true);
    RemoveNow();
}
