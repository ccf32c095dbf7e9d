#include "game/graphics/Ragdoll.h"

#include "engine/core/SceneObject.h"
#include "engine/draw/MeshRenderer.h"

using namespace Engine;

void Ragdoll::OnCreate() {
    object().ForEach<RigidBody>([this](RigidBody& body) { bodies.emplace_back(body); });
}

void Ragdoll::SetEquipment(const SceneObject& graphics) const {
    object().ForEach<MeshRenderer>([&](MeshRenderer& renderer) {
        const SceneObject* part = graphics.FindDescendant(renderer.object().name);
        const MeshRenderer* shown = part ? part->Find<MeshRenderer>() : nullptr;
        if (!shown) return;
        renderer.mesh = shown->mesh;
        renderer.materials = shown->materials;
    });
}

void Ragdoll::CopyPose(SceneObject& joint, const SceneObject& graphicsJoint) {
    joint.transform.SetPosition(graphicsJoint.transform.position());
    joint.transform.SetRotation(graphicsJoint.transform.rotation());
    for (const auto& child : joint.children())
        if (const SceneObject* namesake = graphicsJoint.FindChild(child->name)) CopyPose(*child, *namesake);
}
