#pragma once

#include "engine/bodies/Collider.h"
#include "engine/bodies/Joint.h"
#include "engine/bodies/RigidBody.h"

#include <array>
#include <memory>

namespace Engine {

/// Moves all rigid bodies of the program, by exactly 1/60 s in every fixed step, after everybody's
/// OnFixedStep.
class BodyWorld : public Component {
public:
    BodyWorld();
    ~BodyWorld() override;

    Vector3 gravity{0, -9.81f, 0};  ///< m/s²

    /// Whether what stands on one layer collides with what stands on the other. At first everything does.
    void SetColliding(int layer, int otherLayer, bool isColliding);
    bool isColliding(int layer, int otherLayer) const { return layersHit[layer] >> otherLayer & 1; }

    void OnCreate() override;

private:
    friend class Collider;
    friend class Joint;
    friend class HeightCollider;
    friend class RigidBody;

    struct Simulation;

    std::array<uint32_t, 32> layersHit;  ///< one bit for each other layer
    std::unique_ptr<Simulation> simulation;
};

}  // namespace Engine
