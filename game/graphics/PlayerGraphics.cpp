#include "game/graphics/PlayerGraphics.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "game/graphics/BikeGraphicsComposer.h"
#include "game/graphics/BikeGraphicsInGame.h"
#include "game/graphics/NickCanvas.h"
#include "game/graphics/PlayerShadow.h"
#include "game/graphics/RiderCollision.h"
#include "game/graphics/RiderEquipment.h"
#include "game/graphics/RiderGraphics.h"

using namespace Engine;

ENGINE_TYPE(PlayerGraphics)

void PlayerGraphics::Init(const LevelData& level, bool isLocal) {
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

Promise<> PlayerGraphics::SetEquipment(const ZarvoNet::Qrux::UserData::Equipment& equipment,
                                       const Colour& skyColor) {
    return AllSettled(
        std::vector{rider->equipment->SetEquipment(equipment.rider, RiderEquipment::Detail::Race, skyColor),
                    bike->composer->Compose(equipment, BikeGraphicsComposer::Detail::Race, skyColor)});
}

void PlayerGraphics::UpdateGraphics(const PlayerSnapshot& snapshot) {
    previous = hasJumped || snapshot.dontInterpolate ? snapshot : current;
    current = snapshot;
    previous.dontInterpolate = hasJumped = false;
    Pose(snapshot);
    if (!headCollider) return;
    headCollider->UpdatePosition(snapshot.rider.velocity);
    assCollider->UpdatePosition(snapshot.rider.velocity);
    engineCollider->UpdatePosition(snapshot.bike.frame.velocity);
    fenderCollider->UpdatePosition(Vector2(0));
}

void PlayerGraphics::OnFrame() {
    const double share = Application::Current().clock.stepShare;
    if (share == 1 || !figure->isActive()) return;
    PlayerSnapshot seen;
    seen.Interpolate(previous, current, static_cast<float>(share));
    seen.bike.frontWheel.angularVelocity = seen.bike.rearWheel.angularVelocity = 0;  // they turn in steps
    Pose(seen);
}

void PlayerGraphics::Pose(const PlayerSnapshot& snapshot) {
    bike->UpdateGraphics(snapshot);
    rider->UpdateGraphics(snapshot);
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
