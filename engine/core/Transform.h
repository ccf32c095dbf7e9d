#pragma once

#include "engine/math/Vector.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>

namespace Engine {

class SceneObject;

/// Where a scene object stands: relative to its parent (local) or in the world. Left-handed: x right,
/// y up, z away from the camera.
class Transform {
public:
    const Vector3& localPosition() const { return position_; }
    const glm::quat& localRotation() const { return rotation_; }
    const Vector3& localScale() const { return scale_; }
    void SetLocalPosition(const Vector3& position);
    void SetLocalRotation(const glm::quat& rotation);
    void SetLocalScale(const Vector3& scale);

    Vector3 position() const { return Vector3(matrix()[3]); }
    glm::quat rotation() const;
    /// The world's scale along the object's own axes; exact as long as no parent is scaled unevenly and
    /// turned.
    Vector3 scale() const;
    void SetPosition(const Vector3& position);
    void SetRotation(const glm::quat& rotation);

    /// From local coordinates to the world's.
    const glm::mat4& matrix() const;
    Vector3 ToWorld(const Vector3& localPoint) const { return Vector3(matrix() * Vector4(localPoint, 1)); }
    Vector3 ToLocal(const Vector3& worldPoint) const;
    /// Turns a direction into the world's axes; its length stays.
    Vector3 DirectionToWorld(const Vector3& direction) const { return rotation() * direction; }

    Vector3 right() const { return rotation() * Vector3(1, 0, 0); }
    Vector3 up() const { return rotation() * Vector3(0, 1, 0); }
    Vector3 forward() const { return rotation() * Vector3(0, 0, 1); }

private:
    friend class SceneObject;
    explicit Transform(SceneObject& object) : object(object) {}
    void MarkChanged();
    const Transform* parent() const;

    SceneObject& object;
    Vector3 position_{0, 0, 0};
    Vector3 scale_{1, 1, 1};
    glm::quat rotation_{1, 0, 0, 0};
    // What the parents have a share in, kept until one of them changes.
    mutable glm::mat4 matrix_{1};
    mutable glm::quat worldRotation_{1, 0, 0, 0};
    mutable bool isMatrixCurrent = false;
    mutable bool isRotationCurrent = false;
};

}  // namespace Engine
