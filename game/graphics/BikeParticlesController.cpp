/*
 * Moves the emitters to the wheels' contact points in each frame, then passes the ground under
 * both wheels and the riding state to the particles. It reads the fields last set from outside,
 * and does nothing until Init has given a level.
 */
#include "game/graphics/BikeParticlesController.h"

#include "engine/data/Type.h"
#include "game/foundation/QuaternionExt.h"
#include "game/graphics/TrackParticles.h"
#include "game/levels/Level.h"
#include "game/levels/StartLine.h"

#include <cmath>

using namespace Engine;

ENGINE_TYPE(BikeParticlesController)

void BikeParticlesController::Init(const Level& newLevel, const SceneObject* newRecordedRacer) {
    level = &newLevel;
    recordedRacer = newRecordedRacer;
    if (bikeParticles) bikeParticles->Init(newLevel);
}

void BikeParticlesController::OnFrame() {
    if (!level) return;
    const auto place = [this](SceneObject& emitter, const Vector2& hub, float angle) {
        constexpr float wheelRadius = 0.32f;
        const float turn = glm::radians(angle);
        // At -90 degrees the contact lies straight below: a hub at (5, 1) gives (5, 0.68).
        const Vector2 contact = hub + Vector2(std::cos(turn), std::sin(turn)) * wheelRadius;
        emitter.transform.SetPosition({contact, object().transform.position().z});
        return contact.x;
    };
    const float frontX = place(*frontWheelParticles, frontWheelHubPosition, frontWheelContactAngle);
    const float rearX = place(*rearWheelParticles, rearWheelHubPosition, rearWheelContactAngle);
    // With a contact at -90 and the default 30, the spray sits at -120 on the rim and is turned by
    // -30 degrees; the added 90 makes a spray straight below the hub stand unturned.
    const float burnoutAngle = rearWheelContactAngle - burnoutParticlesDiffAngle;
    place(*rearWheelBurnoutParticles, rearWheelHubPosition, burnoutAngle);
    rearWheelBurnoutParticles->transform.SetRotation(QuaternionExt::RotateZ(burnoutAngle + 90));
    exhaustParticles->transform.SetPosition(exhaustPosition);

    if (!bikeParticles) return;
    // Without a recorded racer, or when no gate is found for him, the throttle passes unchanged.
    const StartGate* gate = recordedRacer ? level->startLine().FindGate(*recordedRacer) : nullptr;
    bikeParticles->UpdateParticles(level->GetTrackMaterialProportions(frontX),
                                   level->GetTrackMaterialProportions(rearX), hasFrontWheelContact,
                                   hasRearWheelContact, speed, isThrottling && (!gate || gate->isOpen()));
}
