/*
 * Poses a rider by code instead of a recorded animation. The first frame stores the joints and
 * makes a hold for each hand and foot; after that, each frame places the pelvis and the holds from
 * slow sine waves, lets the body solver bend the limbs towards them and turns the head last. Two
 * values, cheer and reach, glide between 0 and 1 and blend the places of the hands.
 */
#include "game/showroom/VictoryRider.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"

#include <cmath>
#include <functional>

using namespace Engine;

ENGINE_TYPE(VictoryRider)

namespace {

constexpr float lean = 37;  // degrees that his back leans forwards as he was modelled

/// Something for a hand or foot to hold on to, which turns as that does now.
SceneObject& MakeHold(const SceneObject& limb, SceneObject& parent) {
    SceneObject& hold = SceneObject::Create("Hold", &parent);
    hold.transform.SetRotation(limb.transform.rotation());
    return hold;
}

}  // namespace

void VictoryRider::OnFirstFrame() {
    const auto bone = [this](const char* name) -> SceneObject& { return *object().FindDescendant(name); };
    const std::function<void(SceneObject&)> keep = [&](SceneObject& joint) {
        // Local values are stored, so OnHide can bring the pose back wherever the object has moved
        // meanwhile.
        joints.push_back({joint, joint.transform.localPosition(), joint.transform.localRotation()});
        for (const auto& child : joint.children()) keep(*child);
    };
    keep(bone("pelvis"));
    body = {bone("hand.L"), bone("hand.R"), bone("foot.L"), bone("foot.R")};
    // The holds are children of the object and not of a bone, so they stay in place when the
    // pelvis sways.
    for (BodySolver::Hold* hold : {&body.leftArm, &body.rightArm, &body.leftLeg, &body.rightLeg})
        hold->target = MakeHold(*hold->limb.hand, object());
    body.leftArm.turnsHand = body.rightArm.turnsHand = false;
    const Quaternion toObject = glm::inverse(object().transform.rotation());
    // Taken relative to the object, with the lean turned back around the z axis. OnFrame puts the
    // object's rotation in front again, so he stays upright whichever way the object faces.
    pelvisUpright = AngleAxis(lean, {0, 0, 1}) * toObject * body.pelvis->transform.rotation();
    const SceneObject& head = bone("head");
    // Expresses the object's x and y axes in the space of the head, as the directions in which he
    // looks and in which his head points up.
    const Quaternion toHead = glm::inverse(head.transform.rotation()) * object().transform.rotation();
    eyes = {bone("head"), toHead * Vector3(1, 0, 0), toHead * Vector3(0, 1, 0)};
    start = Application::Current().random.Double() * 60;
}

void VictoryRider::OnHide() {
    for (const Joint& joint : joints)
        if (joint.object) {
            joint.object->transform.SetLocalPosition(joint.position);
            joint.object->transform.SetLocalRotation(joint.rotation);
        }
}

void VictoryRider::PlayVictory() {
    constexpr double seconds = 2.5;
    // Another call while he cheers starts the 2.5 seconds anew and does not add to them.
    cheerEnd = Application::Current().clock.unscaledTime + seconds;
}

void VictoryRider::OnFrame() {
    const Clock& clock = Application::Current().clock;
    const auto swing = [&](double seconds, double offset) {
        // One full wave takes the given seconds, as 6.2832 is two pi. The periods used below
        // differ, so the whole movement hardly ever repeats.
        return static_cast<float>(std::sin((clock.unscaledTime + start) / seconds * 6.2832 + offset));
    };
    const bool isCheering = isWinner || clock.unscaledTime < cheerEnd;
    const auto time = static_cast<float>(clock.unscaledFrameTime);
    // Covers a share of the way that is left: at 60 frames per second about 0.12 of it in each
    // frame, so the arms start fast and settle gently.
    cheer = Lerp(cheer, isCheering ? 1.0f : 0.0f, 7 * time);
    reach = Lerp(reach, showsGloves ? 1.0f : 0.0f, 7 * time);

    // The absolute value turns each wave of 0.9 seconds into two hops, up to 0.05 high when he
    // cheers fully.
    const float bounce = cheer * 0.05f * std::abs(swing(0.9, 0));
    const Transform& place = object().transform;
    body.pelvis->transform.SetPosition(place.ToWorld(
        {0.01f * swing(5.3, 0), 0.93f + 0.006f * swing(3.1, 1) + bounce, 0.015f * swing(7.9, 2)}));
    body.pelvis->transform.SetRotation(place.rotation() * pelvisUpright);
    for (const float side : {-1.0f, 1.0f}) {
        const BodySolver::Hold& foot = side < 0 ? body.rightLeg : body.leftLeg;
        const BodySolver::Hold& hand = side < 0 ? body.rightArm : body.leftArm;
        foot.target->transform.SetLocalPosition({-0.06f, 0.09f, side * 0.16f});
        const Vector3 hip(0.1f, 0.98f + 0.01f * swing(3.1, 0), side * 0.27f);
        const Vector3 air(0.12f, 1.93f + 0.06f * swing(0.9, side), side * 0.4f);
        const Vector3 front(0.42f, 1.12f + 0.015f * swing(3.7, side), side * 0.17f);
        // The cheer is blended last, so at 1 it overrides both other places of the hands.
        hand.target->transform.SetLocalPosition(Lerp(Lerp(hip, front, reach), air, cheer));
    }
    body.Solve();
    const Vector3 ahead(4, 1.5f + 0.2f * swing(9.7, 0), 0.8f * swing(6.1, 1));
    // Comes after the body, because solving that moves the head from which he looks.
    eyes.Solve(place.ToWorld(ahead), eyes.bone->transform.position() + place.up());
}
