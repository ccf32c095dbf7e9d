#pragma once

#include "engine/motion/LimbSolver.h"

#include <vector>

namespace Engine {

/// Poses a whole figure by what its hands and feet hold on to. Arms and legs bend; where the arms are too
/// short the back follows them, and where that is not enough the pelvis comes along.
class BodySolver {
public:
    /// A hand or foot and what it holds on to.
    struct Hold {
        LimbSolver limb;
        Ref<SceneObject> target;  ///< the hand goes there; none leaves the limb alone
        bool turnsHand = true;    ///< and turns as the target does, else as the bone before it

        /// Holds on to an object from now on, just there where the hand is.
        void On(SceneObject& object);
    };

    BodySolver() = default;
    /// Takes the pose in which the figure stands as its default pose. The arms must hang on its back, which
    /// like the legs hangs on the pelvis.
    BodySolver(SceneObject& leftHand, SceneObject& rightHand, SceneObject& leftFoot, SceneObject& rightFoot);

    Hold leftArm, rightArm, leftLeg, rightLeg;
    Ref<SceneObject> pelvis;

    /// Place the pelvis first. All that it turns begins in its default pose, so that the result depends on
    /// the pelvis and the targets alone.
    void Solve();

private:
    struct Joint {
        Ref<SceneObject> object;
        Quaternion rotation;  ///< in the default pose, on the object above
    };

    bool BendBack();
    bool PullPelvis();

    std::vector<Joint> back;   ///< from the pelvis up to what carries the arms
    std::vector<Joint> limbs;  ///< bones, hands and feet
};

}  // namespace Engine
