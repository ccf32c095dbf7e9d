/*
 * Lets solid bodies tumble and draws them smoothly between fixed steps. Drawing uses the bodies'
 * own objects: OnFrame overwrites their places with blended ones, and FixedTick puts the real ones
 * back before it records them. OnCreate gathers the bodies, whose order ties them to the entries
 * of previous and current. Until Init has given it a level, touches raise no dust.
 */
#include "game/graphics/Ragdoll.h"

#include "engine/bodies/Collider.h"
#include "engine/core/Application.h"
#include "engine/core/Layers.h"
#include "engine/core/SceneObject.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Scalar.h"
#include "game/graphics/TrackParticles.h"
#include "game/levels/Level.h"

using namespace Engine;

void Ragdoll::OnCreate() {
    object().ForEach<RigidBody>([this](RigidBody& body) {
        bodies.emplace_back(body);
        body.onTouch.Add(*this, [this](const RigidBody::Touch& touch) { OnTouch(touch); });
    });
}

void Ragdoll::Init(const Level& newLevel) {
    level = &newLevel;
    object().ForEach<RigidBody>(
        [this](const RigidBody& body) { shadow->followJoints.emplace_back(body.object()); }, true);
    shadow->Init(level->levelData());
    particles->Init(newLevel);
}

void Ragdoll::OnTouch(const RigidBody::Touch& touch) {
    const float speed = glm::length(touch.relativeVelocity);
    // A touch without another object counts as ground; obstacles and figures do not.
    const bool isGround =
        !touch.other || (touch.other->layer != Layers::Obstacle && touch.other->layer != Layers::Figure);
    if (!level || !isGround || speed < minSpeedForParticles) return;
    particles->object().transform.SetRotation(Quaternion(1, 0, 0, 0));  // dust rises however the body lies
    for (const Vector3& point : touch.points) {
        const TrackMaterialProportions material = level->GetTrackMaterialProportions(point.x);
        particles->UpdateColor(material, material);
        particles->Emit(point - Vector3(0, 0, 0.2f), speed);
    }
}

void Ragdoll::OnShow() {
    // Otherwise the first frame would blend from where it lay when last shown. OnFrame does
    // nothing until FixedTick has filled the list again.
    previous.clear();
    isBetweenSteps = false;
}

std::vector<Ragdoll::Place> Ragdoll::TakePlaces() const {
    std::vector<Place> places;
    for (const auto& body : bodies) {
        const Transform& transform = body->object().transform;
        places.push_back({transform.localPosition(), transform.localRotation()});
    }
    return places;
}

void Ragdoll::FixedTick() {
    // A body that went from 1.0 to 1.2 and was drawn at 1.1 first returns to 1.2; otherwise
    // previous would record the drawn place.
    for (size_t i = 0; isBetweenSteps && i < bodies.size(); ++i) {
        bodies[i]->object().transform.SetLocalPosition(current[i].position);
        bodies[i]->object().transform.SetLocalRotation(current[i].rotation);
    }
    isBetweenSteps = false;
    previous = TakePlaces();
}

void Ragdoll::OnFrame() {
    const auto share = static_cast<float>(Application::Current().clock.stepShare);
    if (share == 1 || previous.empty()) return;
    // Only the first frame after a step finds the bodies' own places; later ones would read what
    // was drawn here.
    if (!isBetweenSteps) current = TakePlaces();
    isBetweenSteps = true;
    for (size_t i = 0; i < bodies.size(); ++i) {
        Transform& transform = bodies[i]->object().transform;
        transform.SetLocalPosition(Lerp(previous[i].position, current[i].position, share));
        transform.SetLocalRotation(Slerp(previous[i].rotation, current[i].rotation, share));
    }
}

void Ragdoll::SetEquipment(const SceneObject& graphics) const {
    object().ForEach<MeshRenderer>(
        [&](MeshRenderer& renderer) {
            const SceneObject* part = graphics.FindDescendant(renderer.object().name);
            const MeshRenderer* shown = part ? part->Find<MeshRenderer>() : nullptr;
            if (!shown) return;
            renderer.mesh = shown->mesh;
            renderer.materials = shown->materials;
        },
        true);
}

void Ragdoll::RaiseAbove(const LevelData& level) {
    constexpr float thickness = 0.17f;  // from the middle of a part to its skin
    float depth = 0;
    object().ForEach<Collider>([&](const Collider& part) {
        const Vector3 place = part.object().transform.ToWorld(part.centre);
        // A track at 1.00 and a centre at 1.05 give 0.12. The deepest part decides for the whole,
        // and as depth starts at 0, nothing is ever lowered.
        depth = std::max(depth, level.trackData.GetCachedElevation(place.x) + thickness - place.y);
    });
    object().transform.SetPosition(object().transform.position() + Vector3(0, depth, 0));
}

void Ragdoll::CopyPose(SceneObject& joint, const SceneObject& graphicsJoint) {
    // The joint goes before its children, since moving it carries them along. A child without a
    // namesake keeps its place on its parent, and so does all below it.
    joint.transform.SetPosition(graphicsJoint.transform.position());
    joint.transform.SetRotation(graphicsJoint.transform.rotation());
    for (const auto& child : joint.children())
        if (const SceneObject* namesake = graphicsJoint.FindChild(child->name)) CopyPose(*child, *namesake);
}
