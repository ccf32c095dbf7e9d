#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/physics/PhysicsSystem.h"

#include <memory>

namespace VerletBuilder {

/// Carries a physics system in a scene: steps it when told to and keeps its scene object in the middle of the
/// simulated bodies, in physics units. It never steps by itself.
class VerletSceneObject : public Engine::Component {
public:
    virtual void UpdatePhysics(double deltaTime);
    /// Places the scene object without a step.
    virtual void UpdateTransform();

    /// The mean of one point of each body; (0, 0) without any.
    Engine::Vector2 CalculateCenter() const;
    /// No particle has lost its place to a not-a-number.
    bool isSane() const;

    /// Remembers where everything stood before a step, for those who smooth what they show.
    void StoreOldPositions();
    void StoreOldAngles();

    /// Takes over the particles of a system that is built alike, or only moves towards it: by everything at
    /// strength 0, not at all at 1.
    void SetState(const VerletSceneObject& other);
    void UpdateLowPass(const VerletSceneObject& other, float filterStrength);

    std::unique_ptr<VerletPhysics::PhysicsSystem> physicsSystem;
};

}  // namespace VerletBuilder
