#pragma once

#include "engine/core/SceneObject.h"
#include "engine/math/Quaternion.h"

namespace Engine {

/// Bends an arm or a leg so that its hand or foot is where it should be. It only turns its two bones, by
/// square roots and products alone, so that it does the same on every machine.
class LimbSolver {
public:
    LimbSolver() = default;
    /// A hand or foot and the two bones above it, as they stand now. This pose says to which side the limb
    /// bends.
    explicit LimbSolver(SceneObject& hand);

    Ref<SceneObject> upper;  ///< turns at the shoulder or hip
    Ref<SceneObject> lower;  ///< turns at the elbow or knee
    Ref<SceneObject> hand;   ///< or foot

    // Where the elbow or knee points, at a right angle to each bone: on the upper bone and on the lower one.
    // Negate both to bend the limb to the other side.
    Vector3 localDirection{0, 0, 1};
    Vector3 childDirection{0, 0, 1};

    /// Puts the hand at a place in the world. The limb gets there from its present pose by the shortest turn;
    /// when it is too short it points at the place.
    void Solve(const Vector3& position) const;

    /// How far the shoulder has to move until the hand can be at a place; 0 when it can be there now.
    Vector3 Missing(const Vector3& position) const;

private:
    float reach = 0;  ///< from the shoulder to the hand at most
};

}  // namespace Engine
