#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/math/Vector.h"

/// How loud what one hears of a racer is. A pair of numbers says where a sound begins and where it is at full
/// volume.
struct PlayerAudioSettings : Engine::Component {
    // Volumes of the engine.
    float localEngineVolumeFactor = 1;
    float localEnginePostFinishVolumeFactor = 0.35f;
    float opponentVolumeFactor = 0.35f;
    /// Up to so many metres away others are heard like that, farther off less and less.
    float opponentFullVolumeDistance = 12;

    /// How high an engine under load sounds, at a standstill and at `topSpeed`.
    Engine::Vector2 enginePitch{0.85f, 1.08f};
    float topSpeed = 20;                  ///< m/s
    float enginePitchDownFactor = 0.8f;   ///< of an engine under load right after a short jump
    float enginePitchRecoverTime = 0.5f;  ///< seconds until it runs as before

    float mediumJumpLimit = 0.5f;  ///< seconds in the air from which a jump is more than a hop

    // Speeds in m/s: of a wheel that hits the ground,
    Engine::Vector2 impactDebrisWeak{1, 5};
    Engine::Vector2 impactDebrisStrong{4, 10};
    Engine::Vector2 impactBikeSoft{0.6f, 4};
    Engine::Vector2 impactBikeHard{4, 10};
    Engine::Vector2 impactRiderVoice{6, 12};
    // of the bike and the rider in a crash, and of the bike as it slides on,
    Engine::Vector2 crashBike{2, 14};
    Engine::Vector2 crashRider{2, 14};
    Engine::Vector2 crashBikeSlide{2, 12};
    // of the rear wheel's rim against the ground, and of the bike.
    Engine::Vector2 skid{3, 15};
    Engine::Vector2 wheelRolling{1, 20};
    Engine::Vector2 headwind{8, 30};
    /// The wind is louder in the air: seconds since the bike has left the ground.
    Engine::Vector2 headwindInAir{-1, 1};
};
