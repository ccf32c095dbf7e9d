#include "game/graphics/Ragdoll.h"

#include "engine/bodies/Collider.h"
#include "engine/core/SceneObject.h"
#include "engine/draw/MeshRenderer.h"
#include "game/levels/LevelData.h"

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

void Ragdoll::RaiseAbove(const LevelData& level) {
    constexpr float thickness = 0.17f;  // from the middle of a part to its skin
    float depth = 0;
    object().ForEach<Collider>([&](const Collider& part) {
        const Vector3 place = part.object().transform.ToWorld(part.centre);
        depth = std::max(depth, level.trackData.GetCachedElevation(place.x) + thickness - place.y);
    });
    object().transform.SetPosition(object().transform.position() + Vector3(0, depth, 0));
}

void Ragdoll::CopyPose(SceneObject& joint, const SceneObject& graphicsJoint) {
    joint.transform.SetPosition(graphicsJoint.transform.position());
    joint.transform.SetRotation(graphicsJoint.transform.rotation());
    for (const auto& child : joint.children())
        if (const SceneObject* namesake = graphicsJoint.FindChild(child->name)) CopyPose(*child, *namesake);
}
