/*
 * Keeps an object's place relative to its parent and works out the world's matrix and rotation
 * only when asked. Setters change local values and call MarkChanged, which drops the stored
 * results of the object and all below it. The getters fetch the parent's result first, so a
 * current value implies current ones all the way up.
 */
#include "engine/core/Transform.h"

#include "engine/core/SceneObject.h"

namespace Engine {

const Transform* Transform::parent() const {
    return object.parentObject ? &object.parentObject->transform : nullptr;
}

void Transform::MarkChanged() {
    if (!isMatrixCurrent && !isRotationCurrent) return;  // then nothing below is current either
    isMatrixCurrent = isRotationCurrent = false;
    for (const auto& child : object.children()) child->transform.MarkChanged();
}

void Transform::SetLocalPosition(const Vector3& position) {
    position_ = position;
    MarkChanged();
}

void Transform::SetLocalRotation(const glm::quat& rotation) {
    rotation_ = rotation;
    MarkChanged();
}

void Transform::SetLocalScale(const Vector3& scale) {
    scale_ = scale;
    MarkChanged();
}

glm::quat Transform::rotation() const {
    if (!isRotationCurrent) {
        const Transform* above = parent();
        // The parent's rotation stands on the left, as the object's own is applied first.
        worldRotation_ = above ? above->rotation() * rotation_ : rotation_;
        isRotationCurrent = true;
    }
    return worldRotation_;
}

Vector3 Transform::scale() const {
    const Transform* above = parent();
    return above ? above->scale() * scale_ : scale_;
}

void Transform::SetPosition(const Vector3& position) {
    const Transform* above = parent();
    // The parent's matrix is inverted for this, so none of the scales above may be 0.
    SetLocalPosition(above ? above->ToLocal(position) : position);
}

void Transform::SetRotation(const glm::quat& rotation) {
    const Transform* above = parent();
    SetLocalRotation(above ? glm::inverse(above->rotation()) * rotation : rotation);
}

const glm::mat4& Transform::matrix() const {
    if (!isMatrixCurrent) {
        matrix_ = glm::mat4_cast(rotation_);
        // Scaling the columns scales along the object's own axes before turning: an x scale of 2
        // doubles column 0. Column 3 then takes the position, which stays unscaled.
        for (int axis = 0; axis < 3; ++axis) matrix_[axis] *= scale_[axis];
        matrix_[3] = Vector4(position_, 1);
        if (const Transform* above = parent()) matrix_ = above->matrix() * matrix_;
        isMatrixCurrent = true;
    }
    return matrix_;
}

Vector3 Transform::ToLocal(const Vector3& worldPoint) const {
    return Vector3(glm::inverse(matrix()) * Vector4(worldPoint, 1));
}

}  // namespace Engine
