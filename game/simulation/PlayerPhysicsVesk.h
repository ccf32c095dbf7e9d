#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"

#include <array>

struct PhysicsInput;
struct PlayerSnapshot;

/// A racer whose bike is 48 particles that somebody else moves. The game has no such engine: he takes the
/// controls and stays where his particles are.
class PlayerPhysicsVesk : public Engine::Component {
public:
    enum class PhysicsPart {
        RearWheelCenter = 0,
        FrontWheelCenter = 15,
        Fork = 32,
        RearDamperAttachment = 34,
        Shoulder = 40,
        BikeCenterOfMass = 46,
        RiderCenterOfMass = 47,
        NumParticles = 48
    };

    void HandleInput(const PhysicsInput& input);
    void Respawn();
    Engine::Vector2 GetPosition(PhysicsPart part) const;  ///< in metres
    /// The controls and the places, with x counted from an offset in metres.
    void MakeSnapshot(float xOffset, PlayerSnapshot& snapshot) const;

    std::array<Engine::Vector2, static_cast<size_t>(PhysicsPart::NumParticles)>
        particles{};          ///< physics units
    Engine::Vector2 lean{0};  ///< x is -1 to the left and 1 to the right
    bool isThrottling = false;
    bool isBraking = false;
    bool hasCrashed = false;
};
