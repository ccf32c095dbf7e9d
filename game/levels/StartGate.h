#pragma once

#include "engine/core/Ref.h"
#include "game/physics/Vector2d.h"

namespace Engine {
class SceneObject;
}
namespace VerletPhysics {
class ConstraintPosition;
class ConstraintStartGate;
}  // namespace VerletPhysics

class PlayerPhysics;

/// One gate of the start line: an arm across the way of a racer, hinged at its foot and pointing backwards.
/// It drops when the gate opens.
///
/// A gate also holds the front wheel of the racer until he throttles for the first time. The arm blocks the
/// wheels only when the gate is solid; else it is there to be seen.
class StartGate {
public:
    static constexpr float restAngle = 40;     ///< degrees between a closed arm and the ground
    static constexpr float armLength = 0.87f;  ///< metres

    /// The hinge stands on the ground and turns with the arm, which points along its y axis.
    explicit StartGate(Engine::SceneObject& hinge);

    /// Takes in a racer, who moves to the gate's depth. One without PlayerPhysics, as in a replay, is not
    /// held.
    void Setup(Engine::SceneObject& racer, bool isSolid);
    /// Lets him go.
    void Reset();

    /// Pins the centre of a wheel to a place in physics units, until the first throttle.
    void SetFrontWheelStartConstraint(const VerletPhysics::Vector2d& position);
    void SetRearWheelStartConstraint(const VerletPhysics::Vector2d& position);

    /// Once in every fixed step, before the racers move.
    void FixedTick();
    /// Closes the gate at once and holds the racer again.
    void Restart();
    void SetOpen(bool isGateOpen) { open = isGateOpen; }
    bool isOpen() const { return open; }

    Engine::SceneObject& hinge() const { return *hingeObject; }
    /// The racer in this gate, or none.
    Engine::SceneObject* racer() const { return racerObject; }
    /// The arm's angle in degrees: 0 lies on the ground.
    float angle() const { return armAngle; }
    /// A wheel has touched the arm within the last step and keeps it from dropping.
    bool isStuck() const;

private:
    void HoldWheels(bool isHeld);
    void SetAngle(float degrees);

    Engine::Ref<Engine::SceneObject> hingeObject, racerObject;
    Engine::Ref<PlayerPhysics> physics;  ///< owns what the three below point at
    VerletPhysics::ConstraintPosition* frontPin = nullptr;
    VerletPhysics::ConstraintPosition* rearPin = nullptr;
    VerletPhysics::ConstraintStartGate* arm = nullptr;
    float armAngle = restAngle;
    bool open = false;
    bool hasJustRestarted = false;
};
