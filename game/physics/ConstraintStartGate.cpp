/*
 * Lets the wheels of a bike lift a hinged bar until it reaches its largest angle and then stops
 * them. In every substep the front wheel is checked first, and the rear wheel meets the bar at the
 * angle which that check left. Each contact also restarts a short timer, run down before every
 * step, from which the gate knows that it is stuck.
 */
#include "game/physics/ConstraintStartGate.h"

#include "engine/core/Clock.h"
#include "engine/math/Portable.h"
#include "game/physics/ParticleWheel.h"
#include "game/physics/Wheel.h"

#include <algorithm>

namespace VerletPhysics {
namespace {

// The angle of a bar from its foot to a point, for points above the foot.
double AngleTo(const Vector2d& foot, const Vector2d& point) {
    return Engine::Acos(std::clamp((foot.x - point.x) / (foot - point).length(), -1.0, 1.0));
}

}  // namespace

ConstraintStartGate::Bar ConstraintStartGate::BarAt(double barAngle) const {
    const Vector2d tip = position + length * Vector2d(-Engine::Cos(barAngle), Engine::Sin(barAngle));
    // Points to the wheels' side, under the leaning bar: straight down at angle 0, about (-0.77,
    // -0.64) at 50 degrees.
    const Vector2d across(position.y - tip.y, tip.x - position.x);
    return {tip, across.Divide(across.length())};
}

void ConstraintStartGate::BeforePhysicsStep(double dt) {
    if (stuckTimer > 0) stuckTimer -= dt;
}

IConstraint::Involved ConstraintStartGate::involved() const {
    return {{frontWheel->center, rearWheel->center}};
}

void ConstraintStartGate::Satisfy(double) {
    if (angle <= minAngle) return;
    Check(*frontWheel->center, frontWheel->radius);
    Check(*rearWheel->center, rearWheel->radius);
}

void ConstraintStartGate::Check(Particle& center, double radius) {
    Bar bar = BarAt(angle);
    Vector2d deepest = center.position - bar.normal * radius;
    const double footHeight = bar.normal.Dot(position);
    const double deepestHeight = bar.normal.Dot(deepest) - footHeight;
    const double centerHeight = bar.normal.Dot(center.position) - footHeight;
    // Only a wheel whose rim is through the bar's line while its centre is not gets handled; one
    // whose centre has passed is let go.
    if (deepestHeight >= 0 || centerHeight < 0) return;

    const Vector2d touch =
        center.position + (deepest - center.position) * (centerHeight / (centerHeight - deepestHeight));
    if ((touch - position).lengthSquared() <= length * length) {
        stuckTimer = static_cast<double>(Engine::Clock::fixedStepFloat);
        // The bar gives way, not the wheel: it turns until its line runs through the rim point.
        angle = AngleTo(position, deepest);
        if (angle <= maxAngle) return;
        // The bar is up as far as it goes: now the wheel has to stop.
        angle = maxAngle;
        // The normal has turned with the bar, so the overlap is measured afresh.
        bar = BarAt(maxAngle);
        deepest = center.position - bar.normal * radius;
        const double height = bar.normal.Dot(deepest) - bar.normal.Dot(position);
        if (height < 0 && bar.normal.Dot(center.position) - bar.normal.Dot(position) >= 0) {
            center.position -= bar.normal * height;
            // Without a difference to the old position the wheel has no motion left.
            center.oldPosition = center.position;
        }
        return;
    }

    // Beyond the bar's end its tip may still stick in the wheel: it slides along the rim.
    const Vector2d toTip = bar.tip - center.position;
    if (toTip.lengthSquared() >= radius * radius) return;
    stuckTimer = static_cast<double>(Engine::Clock::fixedStepFloat);
    const double distance = toTip.length();
    if (distance == 0) return;
    // Pushes the tip outwards from the centre onto the rim: with radius 0.3 and distance 0.2 by
    // 0.1.
    const Vector2d onRim = bar.tip - toTip.Divide(distance) * (distance - radius);
    angle = std::min(maxAngle, AngleTo(position, onRim));
}

}  // namespace VerletPhysics
