#include "game/graphics/PlayerGraphics.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "game/foundation/QuaternionExt.h"
#include "game/graphics/BikeGraphicsInGame.h"
#include "game/graphics/NickCanvas.h"
#include "game/graphics/PlayerShadow.h"
#include "game/graphics/RiderCollision.h"
#include "game/graphics/RiderGraphics.h"
#include "game/levels/LevelData.h"
#include "game/simulation/PlayerSnapshot.h"

using namespace Engine;
using QuaternionExt::RotateZ;

ENGINE_TYPE(PlayerGraphics)

void PlayerGraphics::Init(const LevelData& level, bool isLocal) {
    levelData = &level;
    bike->Init(level);
    rider->Init(level, *bike);
    shadow->followJoints = {bike->frontWheel, bike->rearWheel, rider->leftFoot, rider->rightFoot};
    shadow->Init(level);
    for (RiderCollision* collider : {&*headCollider, &*assCollider, &*engineCollider, &*fenderCollider}) {
        if (isLocal)
            collider->Init(object());
        else
            collider->object().RemoveNow();
    }
}

void PlayerGraphics::UpdateGraphics(const PlayerSnapshot& snapshot) {
    const PlayerSnapshot::Body& frame = snapshot.bike.frame;
    previous = current;
    current = {Vector3(frame.position + Vector2(levelData->startLinePosition(), 0), 0), frame.angle};
    if (hasJumped || snapshot.dontInterpolate) previous = current;
    hasJumped = false;

    figure->transform.SetLocalPosition(Vector3(0));
    figure->transform.SetLocalRotation(RotateZ(0));
    bike->UpdateGraphics(snapshot);
    rider->UpdateGraphics(snapshot);
    if (!headCollider) return;
    headCollider->UpdatePosition(snapshot.rider.velocity);
    assCollider->UpdatePosition(snapshot.rider.velocity);
    engineCollider->UpdatePosition(snapshot.bike.frame.velocity);
    fenderCollider->UpdatePosition(Vector2(0));
}

// Bike and rider go back together by the rest of the way, as they stand.
void PlayerGraphics::OnFrame() {
    const float left = 1 - static_cast<float>(Application::Current().clock.stepShare);
    const Quaternion turn = RotateZ(left * DeltaAngle(current.angle, previous.angle));
    figure->transform.SetLocalRotation(turn);
    figure->transform.SetLocalPosition(Lerp(current.position, previous.position, left) -
                                       turn * current.position);
}

void PlayerGraphics::OnRestart() {
    hasJumped = true;
    for (RiderCollision* collider :
         {headCollider.get(), assCollider.get(), engineCollider.get(), fenderCollider.get()})
        if (collider) collider->OnRestart();
}

bool PlayerGraphics::isCollided() const {
    return headCollider &&
           (headCollider->isCollided || assCollider->isCollided || engineCollider->isCollided);
}

void PlayerGraphics::SetCollided(bool isCollided) {
    if (headCollider)
        headCollider->isCollided = assCollider->isCollided = engineCollider->isCollided = isCollided;
}

bool PlayerGraphics::isFenderScraping() const {
    return fenderCollider && fenderCollider->isCollided;
}
