#pragma once

#include "game/physics/builder/HeightMap.h"
#include "game/physics/builder/Stick.h"

namespace VerletPhysics {
class Wheel;
}

namespace VerletBuilder {

/// Marks a rigid wheel of a model.
class Wheel : public Particle {
public:
    void OnFrame() override;

    double radius = 1;
    std::vector<Engine::Ref<HeightMap>> heightMaps;  ///< what it rolls on
    Engine::Ref<Stick> driveStick;                   ///< what it is driven and braked against
    VerletPhysics::Wheel* physicsWheel = nullptr;    ///< set by the builder

    ENGINE_DESCRIBE(Wheel, (Particle), radius, heightMaps, driveStick)
};

}  // namespace VerletBuilder
