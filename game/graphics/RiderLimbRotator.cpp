/*
 * Turns a joint in every frame so that it faces across its limb, along the cross product of the
 * limb's direction and a chosen world axis.
 */
#include "game/graphics/RiderLimbRotator.h"

#include "engine/data/Type.h"
#include "engine/math/Quaternion.h"

using namespace Engine;

ENGINE_TYPE(RiderLimbRotator)

Vector3 RiderLimbRotator::forward() const {
    return target ? Normalize(object().transform.position() - target->transform.position())
                  : Vector3(0, 0, 1);
}

void RiderLimbRotator::OnFrame() {
    const Vector3 along = parentLimb->transform.forward();
    rotator->transform.SetRotation(LookRotation(glm::cross(along, right), -along));
}
