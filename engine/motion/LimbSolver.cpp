#include "engine/motion/LimbSolver.h"

#include <algorithm>
#include <cmath>

namespace Engine {
namespace {

// A limb that is not quite straight keeps its elbow from snapping to and fro.
constexpr float mostOfLength = 0.999f;

// Where the joint after a bone stands on it.
Vector3 Along(const SceneObject& next) {
    return next.transform.localPosition();
}

// Turns a bone so that it points in a direction while its joint's axis, which lies across it, has another.
void Turn(SceneObject& bone, const Vector3& along, const Vector3& bendDirection, const Vector3& direction,
          const Vector3& axis) {
    const Quaternion own = LookRotation(along, glm::cross(along, bendDirection));
    bone.transform.SetRotation(glm::normalize(LookRotation(direction, axis) * glm::inverse(own)));
}

}  // namespace

LimbSolver::LimbSolver(SceneObject& hand) : upper(hand.parent()->parent()), lower(hand.parent()), hand(hand) {
    const Vector3 shoulder = upper->transform.position(), elbow = lower->transform.position();
    const Vector3 wrist = hand.transform.position();
    Vector3 axis = Normalize(glm::cross(wrist - shoulder, elbow - shoulder));
    if (axis == Vector3(0)) axis = upper->transform.right();  // it is straight
    localDirection =
        glm::inverse(upper->transform.rotation()) * Normalize(glm::cross(axis, elbow - shoulder));
    childDirection = glm::inverse(lower->transform.rotation()) * Normalize(glm::cross(axis, wrist - elbow));
    reach = (glm::length(elbow - shoulder) + glm::length(wrist - elbow)) * mostOfLength;
}

void LimbSolver::Solve(const Vector3& position) const {
    const Vector3 shoulder = upper->transform.position();
    const Vector3 elbow = lower->transform.position(), wrist = hand->transform.position();
    const float upperLength = glm::length(elbow - shoulder), lowerLength = glm::length(wrist - elbow);
    const Vector3 way = Normalize(position - shoulder);
    if (way == Vector3(0)) return;

    const Vector3 axisNow =
        upper->transform.rotation() * Normalize(glm::cross(Along(*lower), localDirection));
    const Vector3 axis = ShortestTurn(wrist - shoulder, way) * axisNow;
    const Vector3 out = Normalize(glm::cross(axis, way));

    // How far the elbow stands along the way to the hand, and how far beside it.
    const float distance =
        std::clamp(glm::length(position - shoulder), std::abs(upperLength - lowerLength) + 1e-4f,
                   (upperLength + lowerLength) * mostOfLength);
    const float along =
        (distance * distance + upperLength * upperLength - lowerLength * lowerLength) / (2 * distance);
    const float beside = std::sqrt(std::max(upperLength * upperLength - along * along, 0.0f));
    const Vector3 newElbow = way * along + out * beside;
    Turn(*upper, Along(*lower), localDirection, newElbow, axis);
    Turn(*lower, Along(*hand), childDirection, way * distance - newElbow, axis);
}

Vector3 LimbSolver::Missing(const Vector3& position) const {
    const Vector3 way = position - upper->transform.position();
    const float distance = glm::length(way);
    return distance > reach ? way * (1 - reach / distance) : Vector3(0);
}

}  // namespace Engine
