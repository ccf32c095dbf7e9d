#include "game/graphics/RiderGraphics.h"

#include "engine/data/Type.h"
#include "game/foundation/QuaternionExt.h"
#include "game/graphics/BikeGraphicsInGame.h"
#include "game/graphics/RiderHeadAim.h"
#include "game/levels/LevelData.h"
#include "game/simulation/PlayerSnapshot.h"

using namespace Engine;
using QuaternionExt::RotateZ;

ENGINE_TYPE(RiderGraphics)

void RiderGraphics::Init(const LevelData& level, const BikeGraphicsInGame& bike) {
    levelData = &level;
    headAim->Init(level);
    body = {*leftHand, *rightHand, *leftFoot, *rightFoot};
    const Quaternion toModel = glm::inverse(object().transform.rotation());
    pelvisRotation = toModel * pelvis->transform.rotation();

    // Both were modelled in the same place, he on the bike.
    const Transform& bikeModel = bike.root->transform;
    const auto holdOn = [&](BodySolver::Hold& hold, SceneObject& part) {
        const Transform& hand = hold.limb.hand->transform;
        SceneObject& target = SceneObject::Create(hold.limb.hand->name, &part);
        target.transform.SetPosition(bikeModel.ToWorld(object().transform.ToLocal(hand.position())));
        target.transform.SetRotation(bikeModel.rotation() * toModel * hand.rotation());
        hold.target = target;
    };
    holdOn(body.leftArm, *bike.handlebar);
    holdOn(body.rightArm, *bike.handlebar);
    holdOn(body.leftLeg, *bike.frame);
    holdOn(body.rightLeg, *bike.frame);
}

void RiderGraphics::UpdateGraphics(const PlayerSnapshot& snapshot) {
    const Vector3 startLine(levelData->startLinePosition(), 0, object().transform.position().z);
    pelvis->transform.SetPosition(startLine + Vector3(snapshot.rider.position, 0) +
                                  RotateZ(snapshot.bike.frame.angle) * positionOffset);
    pelvis->transform.SetRotation(RotateZ(snapshot.rider.angle - rotationOffset) * pelvisRotation);
    body.Solve();
    headAim->UpdateGraphics(snapshot);
}
