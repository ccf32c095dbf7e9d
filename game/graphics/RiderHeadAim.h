#pragma once

#include "engine/data/Describe.h"
#include "engine/motion/AimSolver.h"

struct LevelData;
struct PlayerSnapshot;

/// Lets a rider look ahead along the track, farther the faster he is, as far as his neck allows.
class RiderHeadAim : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject> face;  ///< the head
    Engine::Ref<Engine::SceneObject> neck;  ///< the bone that carries it, its y axis along the neck

    float lookAheadX = 8;                  ///< metres ahead of the rider
    float lookAheadY = 1;                  ///< metres above the track
    float lookAheadVelocityFactor = 0.2f;  ///< more metres ahead for each m/s
    float lookUpLimitAngle = 30;           ///< degrees from the neck's direction to the highest view
    float lookDownLimitAngle = 110;        ///< and to the lowest one

    /// The head must stand as it was modelled: looking along x.
    void Init(const LevelData& level);
    void UpdateGraphics(const PlayerSnapshot& snapshot);

    ENGINE_DESCRIBE(RiderHeadAim, (Engine::Component), face, neck, lookAheadX, lookAheadY,
                    lookAheadVelocityFactor, lookUpLimitAngle, lookDownLimitAngle)

private:
    float Limit(float angle) const;

    const LevelData* levelData = nullptr;
    Engine::AimSolver aim;
};
