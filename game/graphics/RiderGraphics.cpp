/*
 * Poses the rider from the simulation's snapshot. Init must come first: it stores the level and
 * the pelvis's rotation on the model, and ties hands to handlebar and feet to frame. Each update
 * then places the pelvis, solves the limbs, and turns the head last, because its aim starts from
 * where neck and face then stand. SetStance changes just the two offsets, which the next update
 * reads.
 */
#include "game/graphics/RiderGraphics.h"

#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "game/foundation/QuaternionExt.h"
#include "game/graphics/BikeGraphicsInGame.h"
#include "game/graphics/RiderEquipment.h"
#include "game/graphics/RiderHeadAim.h"
#include "game/levels/LevelData.h"
#include "game/simulation/PlayerSnapshot.h"

using namespace Engine;
using QuaternionExt::RotateZ;

ENGINE_TYPE(RiderGraphics)

void RiderGraphics::Init(const LevelData& level, const BikeGraphicsInGame& bike) {
    levelData = &level;
    const Quaternion model = bike.root->transform.rotation();  // he was modelled in the same place
    object().transform.SetPosition(bike.root->transform.position());
    object().transform.SetRotation(model);
    // Taking the model's rotation off leaves the pelvis's own, so that an update can turn it about
    // the world's z.
    pelvisRotation = glm::inverse(model) * pelvis->transform.rotation();
    headAim->Init(level);
    body = {*leftHand, *rightHand, *leftFoot, *rightFoot};
    body.leftArm.On(*bike.handlebar);
    body.rightArm.On(*bike.handlebar);
    body.leftLeg.On(*bike.frame);
    body.rightLeg.On(*bike.frame);
}

void RiderGraphics::UpdateGraphics(const PlayerSnapshot& snapshot) {
    // The snapshot counts x from the start line, the world does not.
    const Vector3 startLine(levelData->startLinePosition(), 0, object().transform.position().z);
    pelvis->transform.SetPosition(startLine + Vector3(snapshot.rider.position, 0) +
                                  RotateZ(snapshot.bike.frame.angle) * positionOffset);
    pelvis->transform.SetRotation(RotateZ(snapshot.rider.angle - rotationOffset) * pelvisRotation);
    body.Solve();
    headAim->UpdateGraphics(snapshot);
}

void RiderGraphics::SetStance(float rear, float middle, float front, float value) {
    // With rear -1, middle 0 and front 1, a value of 0.5 lies halfway from the middle to the front
    // stance.
    const bool isBehind = value < middle;
    const Stance &from = isBehind ? rearStance : middleStance, &to = isBehind ? middleStance : frontStance;
    const float share = isBehind ? InverseLerp(rear, middle, value) : InverseLerp(middle, front, value);
    positionOffset = Vector3(Lerp(from.position, to.position, share), 0);
    rotationOffset = LerpAngle(from.rotation, to.rotation, share);
}
