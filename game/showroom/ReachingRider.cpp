/*
 * Moves a ball along a smooth path and bends the rider's body after it. The first frame ties the
 * left hand and both feet to the bike and notes the resting pose. Each later step places the ball,
 * then the target of the right hand, then solves the body and last the eyes, since the head moves
 * with the body.
 */
#include "game/showroom/ReachingRider.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "game/graphics/RiderGraphics.h"

#include <cmath>

using namespace Engine;

ENGINE_TYPE(ReachingRider)

namespace {

constexpr float wristToBall = 0.22f;  // metres

// Beside the rider, up and down, to and fro, never the same way twice in a row.
Vector3 PlaceOfBall() {
    const auto time = static_cast<float>(Application::Current().clock.time);
    // Sideways it stays between 0.82 and 1.38, in height between 1.17 and 1.93.
    return {1.1f + 0.28f * std::sin(time * 0.9f), 1.55f + 0.38f * std::sin(time * 1.3f + 1),
            -0.84f + 0.1f * std::sin(time * 1.7f)};
}

}  // namespace

void ReachingRider::OnFirstFrame() {
    body = {*rider->leftHand, *rider->rightHand, *rider->leftFoot, *rider->rightFoot};
    pelvis = body.pelvis->transform.localPosition();
    body.leftArm.On(*bike);
    body.leftLeg.On(*bike);
    body.rightLeg.On(*bike);
    body.rightArm.On(object());
    body.rightArm.turnsHand = false;
    // Expresses the rider's own axes in the space of the head, so the eyes work however the head
    // bone is turned.
    const Quaternion toHead = glm::inverse(head->transform.rotation()) * object().transform.rotation();
    eyes = {head, toHead * Vector3(1, 0, 0), toHead * Vector3(0, 1, 0)};
}

void ReachingRider::OnFrame() {
    ball->transform.SetLocalPosition(PlaceOfBall());
    const Vector3 place = ball->transform.position();
    const Vector3 shoulder = body.rightArm.limb.upper->transform.position();
    // The wrist stops short of the ball on the line from the shoulder: at 1 metre away it aims for
    // 0.78.
    body.rightArm.target->transform.SetPosition(place - Normalize(place - shoulder) * wristToBall);
    // Put back before solving, so that shifts of the pelvis do not add up over the frames.
    body.pelvis->transform.SetLocalPosition(pelvis);
    body.Solve();
    eyes.Solve(place, head->transform.position() + object().transform.up());
}
