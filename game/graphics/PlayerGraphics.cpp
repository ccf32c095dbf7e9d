/*
 * Shows a racer from the snapshots of his simulation. In each fixed step UpdateGraphics shifts
 * current to previous, poses bike and rider and then sends the colliders after the posed joints.
 * Between steps OnFrame poses bike and rider again from a blend of the two snapshots. Init comes
 * first, since it hands out the level and decides whether the colliders stay; OnRestart makes the
 * next snapshot a jump.
 */
#include "game/graphics/PlayerGraphics.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/draw/QualityChooser.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Settings.h"
#include "game/graphics/BikeGraphicsComposer.h"
#include "game/graphics/BikeGraphicsInGame.h"
#include "game/graphics/NickCanvas.h"
#include "game/graphics/PlayerShadow.h"
#include "game/graphics/RiderCollision.h"
#include "game/graphics/RiderEquipment.h"
#include "game/graphics/RiderGraphics.h"
#include "game/graphics/RiderHeadAim.h"
#include "game/levels/LevelData.h"

using namespace Engine;
using ZarvoNet::Qrux::UserData::Equipment;
using ZarvoNet::Qrux::UserData::Settings;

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

Promise<> PlayerGraphics::SetEquipment(const Equipment& equipment, const Colour& skyColor) {
    const bool isFine = UserDataManager::Get<Settings>().data.graphicsBikeQuality == 0 &&
                        Service<QualityChooser>().isFinest();
    const auto riderDetail = isFine ? RiderEquipment::Detail::Display : RiderEquipment::Detail::Race;
    const auto bikeDetail = isFine ? BikeGraphicsComposer::Detail::Icon : BikeGraphicsComposer::Detail::Race;
    return AllSettled(std::vector{rider->equipment->SetEquipment(equipment.rider, riderDetail, skyColor),
                                  bike->composer->Compose(equipment, bikeDetail, skyColor)});
}

void PlayerGraphics::UpdateGraphics(const PlayerSnapshot& snapshot) {
    // After a jump both ends are the same snapshot, so OnFrame does not drag him across the track
    // from his old place.
    previous = hasJumped || snapshot.dontInterpolate ? snapshot : current;
    current = snapshot;
    previous.dontInterpolate = hasJumped = false;
    Pose(snapshot);
    if (!headCollider) return;
    // This reads the posed head and the velocity in current, so it must come after both are set.
    // It raises the flag and leaves clearing it to others.
    if (isHelmetOnGround()) headCollider->isCollided = true;
    headCollider->UpdatePosition(snapshot.rider.velocity);
    assCollider->UpdatePosition(snapshot.rider.velocity);
    engineCollider->UpdatePosition(snapshot.bike.frame.velocity);
    fenderCollider->UpdatePosition(Vector2(0));
}

// It enters the ground, or touches it at some speed. One that brushes a crest does neither.
bool PlayerGraphics::isHelmetOnGround() const {
    constexpr Vector3 helmet(0, 0.1f, 0);            // its middle, from the head
    constexpr float radius = 0.18f, deepest = 0.1f;  // metres
    constexpr float hardest = 3;                     // m/s towards the ground
    const Vector2 place(rider->headAim->face->transform.ToWorld(helmet));
    const float height = place.y - levelData->trackData.GetCachedElevation(place.x);
    // Up to a slope of 60 degrees a helmet more than 0.36 m above the track cannot touch it, so
    // the normal need not be looked up.
    if (height > 2 * radius) return false;
    const Vector2 up(levelData->trackData.GetNormal(place.x));
    // Height times up.y is the distance at right angles to the track. A height of 0.15 with an
    // up.y of 0.8 gives 0.12 and a depth of 0.06: too little by itself, but a crash if he moves
    // into the ground at more than 3 m/s.
    const float depth = radius - height * up.y;
    return depth > deepest || (depth > 0 && glm::dot(current.rider.velocity, up) < -hardest);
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
    // Init removes all four colliders or none, so the head stands for the rest. The fender is left
    // out, because scraping it is no crash.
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
