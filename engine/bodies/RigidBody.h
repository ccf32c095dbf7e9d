#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Describe.h"
#include "engine/math/Quaternion.h"

#include <optional>
#include <vector>

namespace Engine {

/// Makes its object a solid thing that falls, tumbles and collides. The colliders on the object, and on those
/// below it that have no body of their own, give it its shape. The object follows the body after every step;
/// an object that somebody else moves takes the body along.
class RigidBody : public Component {
public:
    /// The start or the end of a touch, as one of the two sees it.
    struct Touch {
        Ref<SceneObject> other;       ///< the other body's or collider's object; none when it was removed
        std::vector<Vector3> points;  ///< where, in the world; none at the end
        Vector3 relativeVelocity{0};  ///< of the other, seen from here just before they met, in m/s
    };

    // What the body is. This counts from the moment at which the component becomes active.

    /// Goes only where MoveTo sends it: it pushes others, and nothing pushes it.
    bool isKinematic = false;
    bool hasGravity = true;
    float mass = 1;            ///< kg
    float friction = 0.6f;     ///< 0 for ice, 1 for rubber
    float bounciness = 0;      ///< 1 keeps all speed at a collision
    float damping = 0;         ///< share of the velocity that is lost in a second
    float angularDamping = 0;  ///< the same for turning

    // How it moves. It comes to a halt when the component becomes inactive.

    Vector3 velocity{0};         ///< of the centre of mass, m/s
    Vector3 angularVelocity{0};  ///< radians per second about the world's axes

    /// Takes a kinematic body to a place in the world with the next step. Whatever it touches there feels it
    /// come at the velocity.
    void MoveTo(const Vector3& position, const Quaternion& rotation, const Vector3& touchVelocity);

    /// Called right after the step in which a touch begins or ends. A touch with several points is one touch.
    Event<const Touch&> onTouch;
    Event<const Touch&> onTouchEnd;

    void OnShow() override;
    void OnHide() override;

    ENGINE_DESCRIBE(RigidBody, (Component), isKinematic, hasGravity, mass, friction, bounciness, damping,
                    angularDamping, onTouch, onTouchEnd)

private:
    friend class BodyWorld;

    struct Move {
        Vector3 position;
        Quaternion rotation;
    };
    std::optional<Move> nextMove;
};

}  // namespace Engine
