#include "game/graphics/PlayerGraphics.h"

#include "engine/data/Type.h"
#include "game/graphics/BikeGraphicsInGame.h"
#include "game/graphics/RiderCollision.h"
#include "game/graphics/RiderGraphics.h"
#include "game/simulation/PlayerSnapshot.h"

using namespace Engine;

ENGINE_TYPE(PlayerGraphics)

void PlayerGraphics::Init(const LevelData& level, bool isLocal) {
    bike->Init(level);
    rider->Init(level, *bike);
    for (RiderCollision* collider : {&*headCollider, &*assCollider, &*engineCollider, &*fenderCollider}) {
        if (isLocal)
            collider->Init(object());
        else
            collider->object().RemoveNow();
    }
}

void PlayerGraphics::UpdateGraphics(const PlayerSnapshot& snapshot) {
    bike->UpdateGraphics(snapshot);
    rider->UpdateGraphics(snapshot);
    if (!headCollider) return;
    headCollider->UpdatePosition(snapshot.rider.velocity);
    assCollider->UpdatePosition(snapshot.rider.velocity);
    engineCollider->UpdatePosition(snapshot.bike.frame.velocity);
    fenderCollider->UpdatePosition(Vector2(0));
}

void PlayerGraphics::OnRestart() {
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
