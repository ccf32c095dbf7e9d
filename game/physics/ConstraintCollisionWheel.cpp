/*
 * Keeps a rigid wheel on solid ground and couples its spin to its travel. In each substep the
 * wheel's circle is tested against the collision structure: a hit is stored, pushed out and turned
 * into grip, while a miss may lead to a pull towards ground just out of reach. Nothing here sets a
 * speed; shifting the centre or the angle against its old value is what changes the motion.
 */
#include "game/physics/ConstraintCollisionWheel.h"

#include "engine/core/Log.h"
#include "engine/math/Portable.h"
#include "game/physics/Wheel.h"
#include "game/physics/WheelContact.h"

#include <string>

namespace VerletPhysics {

ConstraintCollisionWheel::ConstraintCollisionWheel(Wheel& wheel, const ICollisionStructure& structure,
                                                   double elasticity, double friction,
                                                   double rollingResistance)
    : ConstraintCollisionObject(wheel, structure, elasticity, friction),
      rollingResistance(rollingResistance),
      wheel(&wheel) {}

bool ConstraintCollisionWheel::HasContact(float margin) const {
    return HasWheelContact(wheel->position(), wheel->radius, lastCollision, margin);
}

float ConstraintCollisionWheel::contactAngle() const {
    return WheelContactAngle(wheel->position(), lastCollision);
}

const IntersectionResult* ConstraintCollisionWheel::CheckCollisionsAndRespond(double dt) {
    IntersectionResult result;
    const Particle& center = *wheel->center;
    if (collisionStructure->IntersectSphere(center.position, center.oldPosition, wheel->radius, result)) {
        // Stored before Respond can raise t in its own result, so lastCollision keeps the depth as
        // measured.
        lastCollision.Set(result);
        Respond(result, dt);
        return &lastCollision;
    }
    if (IsStickToGround()) StickToGround(dt);
    return nullptr;  // being pulled is no contact
}

void ConstraintCollisionWheel::Respond(IntersectionResult& result, double dt) {
    Particle& center = *wheel->center;
    const double radius = wheel->radius;
    const Vector2d normal = result.normal;
    const Vector2d along(normal.y, -normal.x);
    const Vector2d motion = center.motion();
    const double roll = (wheel->angle - wheel->oldAngle) * radius;

    constexpr double deepest = 0.85;  // nearer to the centre the ground never comes
    // Moves the centre out at once, whatever dt is: with radius 2 and t = 0.6 by 0.25 * 2 = 0.5.
    // The gradual push below then starts from t = 0.85.
    if (result.t < deepest) {
        center.position += normal * ((deepest - result.t) * radius);
        result.t = deepest;
    }
    const double pressure = (1 - result.t) * radius * elasticity;
    center.position += normal * (pressure * dt);

    // Grows faster than the pressure: 0 at pressure 0, 1/3 at 0.5 and 1 at 1.
    const double hold = (Engine::Exp2(2 * pressure) - 1) / 3;
    const double grip = std::clamp(hold * (friction * materialFrictionFactor / 1.7), 0.0, 1.0);
    const double slide = motion.x * normal.y - motion.y * normal.x;
    // The sum is the slip of the rim, zero in clean rolling. With slide 0.3, roll -0.1 and grip
    // 0.5 the roll becomes -0.2, which halves the slip; a grip above 1 would overshoot.
    const double spinChange = -(slide + roll) * grip / radius;
    wheel->angle += spinChange;

    // The wheel gains or loses as much energy along the ground as its spin does.
    const double drive = spinChange * std::sqrt(wheel->inertia / center.weight);
    if (std::abs(drive) > std::abs(slide) + std::abs(roll))
        Engine::Log::Error("A wheel was driven faster than it turns: " + std::to_string(drive) +
                           ", sliding " + std::to_string(slide) + ", rolling " + std::to_string(roll));
    center.position += along * (drive - slide * grip * rollingResistance);
}

void ConstraintCollisionWheel::StickToGround(double dt) {
    Particle& center = *wheel->center;
    const Vector2d position = center.position;
    const double radius = wheel->radius;
    const double ahead = position.x + 0.875 * radius;
    IntersectionResult result;
    // Not over an edge: there must be ground ahead.
    if (!collisionStructure->IntersectSegment({ahead, position.y}, {ahead + 2, position.y - 4}, result))
        return;
    if (!collisionStructure->IntersectSphere(position, center.oldPosition, 1.1 * radius, result)) return;
    const double height = result.t * radius;
    if (height == 0) return;
    // The division by invWeight cancels the factor in the next line, so the pull does not depend
    // on the centre's weight.
    const double share = stickToGroundForce * ((height - 0.9 * radius) / (height * center.invWeight)) * dt;
    center.position += (result.intersectionPoint - position) * (share * center.invWeight);
}

}  // namespace VerletPhysics
