/*
 * Turns the bone by undoing the turn that takes z to its axis, then applying the one that takes z
 * to the goal.
 */
#include "engine/motion/AimSolver.h"

#include "engine/math/Quaternion.h"

namespace Engine {

void AimSolver::Solve(const Vector3& goal, const Vector3& pole) const {
    const Vector3 place = bone->transform.position();
    if (goal == place) return;
    bone->transform.SetRotation(glm::normalize(LookRotation(goal - place, pole - place) *
                                               glm::inverse(LookRotation(axis, poleAxis))));
}

}  // namespace Engine
