/*
 * Bends a skeleton until its hands and feet reach their targets, starting each time from stored
 * default rotations. In every round the back turns joint by joint after the shoulder that lacks
 * most, and in later rounds the pelvis moves as well. Both measure by what a limb still lacks,
 * which is zero within its reach. The limbs themselves are bent last.
 */
#include "engine/motion/BodySolver.h"

namespace Engine {
namespace {

// The back bends a little further in each of these rounds. The pelvis comes along in the last ones.
constexpr int rounds = 8;
constexpr int roundsOfBack = 4;

// No joint of the back bends by more than 35 degrees from where it was: cosine and sine of half of that.
constexpr float halfBendCosine = 0.953717f;
constexpr float halfBendSine = 0.300706f;

Quaternion Limit(Quaternion turn) {
    // A quaternion and its negative are the same turn; with w positive it is the shorter way
    // round. A turn of 60 degrees has w = 0.866 and is cut to 35 about the same axis.
    if (turn.w < 0) turn = -turn;
    if (turn.w >= halfBendCosine) return turn;
    return {halfBendCosine, Normalize(Vector3(turn.x, turn.y, turn.z)) * halfBendSine};
}

Vector3 Missing(const BodySolver::Hold& hold) {
    // A limb without a target lacks nothing and so pulls neither back nor pelvis.
    return hold.target ? hold.limb.Missing(hold.target->transform.position()) : Vector3(0);
}

}  // namespace

BodySolver::BodySolver(SceneObject& leftHand, SceneObject& rightHand, SceneObject& leftFoot,
                       SceneObject& rightFoot)
    : leftArm{LimbSolver(leftHand)},
      rightArm{LimbSolver(rightHand)},
      leftLeg{LimbSolver(leftFoot)},
      rightLeg{LimbSolver(rightFoot)},
      pelvis(leftLeg.limb.upper->parent()) {
    const auto joint = [](SceneObject& object) { return Joint{object, object.transform.localRotation()}; };
    // Climbs from the left arm to below the pelvis and inserts at the front, so that BendBack
    // starts at the bottom.
    for (SceneObject* bone = leftArm.limb.upper->parent(); bone && bone != pelvis; bone = bone->parent())
        back.insert(back.begin(), joint(*bone));
    for (const Hold* hold : {&leftArm, &rightArm, &leftLeg, &rightLeg})
        for (const Ref<SceneObject>& object : {hold->limb.upper, hold->limb.lower, hold->limb.hand})
            limbs.push_back(joint(*object));
}

void BodySolver::Hold::On(SceneObject& object) {
    // As a child of the object, the target follows it from here on.
    target = SceneObject::Create(limb.hand->name, &object);
    target->transform.SetPosition(limb.hand->transform.position());
    target->transform.SetRotation(limb.hand->transform.rotation());
}

void BodySolver::Solve() {
    for (const auto* joints : {&back, &limbs})
        for (const Joint& joint : *joints) joint.object->transform.SetLocalRotation(joint.rotation);
    for (int round = 0; round < rounds; ++round) {
        const bool hasBent = BendBack();
        if (round < roundsOfBack) continue;
        // PullPelvis runs even if the back has not bent. It ends only when neither found anything
        // missing.
        if (!PullPelvis() && !hasBent) break;  // all can reach
    }
    for (const Hold* hold : {&leftArm, &rightArm, &leftLeg, &rightLeg}) {
        if (!hold->target) continue;
        hold->limb.Solve(hold->target->transform.position());
        // This follows Solve, which turns the bones that carry the hand.
        if (hold->turnsHand) hold->limb.hand->transform.SetRotation(hold->target->transform.rotation());
    }
}

// Each joint takes the shoulder that lacks most an equal part of the way.
bool BodySolver::BendBack() {
    // Of 0.3 missing, three joints take a third, then half of the rest, then all of it: 0.1 each,
    // unless the limit stops one.
    auto jointsLeft = static_cast<float>(back.size());
    for (const Joint& joint : back) {
        const Vector3 left = Missing(leftArm), right = Missing(rightArm);
        const bool isLeft = glm::length(left) > glm::length(right);
        const Vector3 missing = isLeft ? left : right;
        // False only if nothing was missing before the first joint.
        if (missing == Vector3(0)) return &joint != &back.front();
        Transform& transform = joint.object->transform;
        const Vector3 shoulder =
            (isLeft ? leftArm : rightArm).limb.upper->transform.position() - transform.position();
        transform.SetRotation(ShortestTurn(shoulder, shoulder + missing / jointsLeft--) *
                              transform.rotation());
        // The bend is measured from the default pose and not from the last round, so the rounds
        // together stay within the limit.
        const Quaternion bend = glm::inverse(joint.rotation) * transform.localRotation();
        transform.SetLocalRotation(glm::normalize(joint.rotation * Limit(bend)));
    }
    return true;
}

bool BodySolver::PullPelvis() {
    Vector3 way(0);
    float lacking = 0;
    for (const Hold* hold : {&leftArm, &rightArm, &leftLeg, &rightLeg}) {
        const Vector3 missing = Missing(*hold);
        // Limbs that reach are left out of the mean, which they would make smaller.
        if (missing == Vector3(0)) continue;
        way += missing;
        ++lacking;
    }
    if (lacking > 0) pelvis->transform.SetPosition(pelvis->transform.position() + way / lacking);
    return lacking > 0;
}

}  // namespace Engine
