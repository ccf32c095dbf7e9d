#pragma once

#include "game/physics/Particle.h"

namespace VerletPhysics {

/// Something that accelerates a particle. It is applied once before every step and acts through all substeps.
class IForce {
public:
    virtual ~IForce() = default;

    virtual void Apply() = 0;
    virtual void Reset() = 0;

    Particle* target = nullptr;  ///< none: the force does nothing
    bool applyOnce = false;      ///< reset right after it was applied
};

}  // namespace VerletPhysics
