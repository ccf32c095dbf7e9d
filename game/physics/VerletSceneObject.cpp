/*
 * Steps a physics system for a scene and places the scene object amid its bodies. A step ticks the
 * helper models, runs the system and then moves the scene object. The rest serves a second system
 * built alike, whose state can be copied or approached gradually, and the smoothing of what is
 * shown. Only the step and the placing cope with an absent physics system; the other methods need
 * one.
 */
#include "game/physics/VerletSceneObject.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "game/foundation/MathUtil.h"
#include "game/physics/Wheel.h"
#include "game/physics/builder/ICompilableModel.h"

#include <cassert>
#include <numbers>

using namespace VerletPhysics;

namespace VerletBuilder {
namespace {

// Calls a function with each object and each particle of two systems that are built alike.
template <class Function>
void ForEachPair(const PhysicsSystem& to, const PhysicsSystem& from, Function function) {
    // Objects and particles are matched by index alone, so both systems must have been built in
    // the same order. The asserts are gone when NDEBUG is defined.
    assert(to.physicsObjects().size() == from.physicsObjects().size());
    for (size_t i = 0; i < to.physicsObjects().size(); ++i) {
        const auto& particles = to.physicsObjects()[i]->particles();
        const auto& others = from.physicsObjects()[i]->particles();
        assert(particles.size() == others.size());
        for (size_t j = 0; j < particles.size(); ++j) function(*particles[j], *others[j]);
    }
}

}  // namespace

void VerletSceneObject::OnFirstFrame() {
    if (!physicsSystem) Engine::Log::Error("no PhysicsSystem");
}

void VerletSceneObject::UpdatePhysics(double deltaTime) {
    if (!physicsSystem) return;
    // The models come before the step, so that what they set can act in it.
    for (ICompilableModel* model : compilableModels)
        if (model) model->Tick(deltaTime);
    physicsSystem->UpdatePhysics(deltaTime);
    // The qualified name bypasses virtual dispatch: an override of UpdateTransform in a derived
    // class is not run from here.
    VerletSceneObject::UpdateTransform();
}

void VerletSceneObject::UpdateTransform() {
    if (!physicsSystem) return;
    if (const auto center = CalculateCenter()) object().transform.SetPosition({*center, 0});
}

std::optional<Engine::Vector2> VerletSceneObject::CalculateCenter() const {
    Engine::Vector2 sum(0);
    int count = 0;
    for (const auto& body : physicsSystem->physicsObjects()) {
        if (body->particles().empty()) continue;
        // Each body counts once, through its last particle, however many it has: points at x 2 and
        // 4 give 3.
        sum += Engine::Vector2(body->particles().back()->position);  // a rigid wheel's only one is its centre
        ++count;
    }
    if (count == 0) return std::nullopt;
    return sum / static_cast<float>(count);
}

bool VerletSceneObject::isSane() const {
    // One not-a-number makes the whole sum one, so a single test covers four coordinates.
    // Infinities of opposite sign do so as well.
    for (const auto& body : physicsSystem->physicsObjects())
        for (const auto& particle : body->particles())
            if (std::isnan(particle->position.x + particle->position.y + particle->oldPosition.x +
                           particle->oldPosition.y))
                return false;
    return true;
}

void VerletSceneObject::StoreOldPositions() {
    for (const auto& body : physicsSystem->physicsObjects()) {
        for (const auto& particle : body->particles()) {
            // The older place must be saved first, as the next line overwrites its source.
            particle->olderPositionLowFrequency = particle->oldPositionLowFrequency;
            particle->oldPositionLowFrequency = particle->position;
        }
    }
}

void VerletSceneObject::StoreOldAngles() {
    for (const auto& body : physicsSystem->physicsObjects())
        if (auto* wheel = dynamic_cast<Wheel*>(body.get())) wheel->oldAngleLowFrequency = wheel->angle;
}

void VerletSceneObject::SetState(const VerletSceneObject& other) {
    // In Verlet integration the velocity lies in the distance between the two positions, so both
    // are copied. A wheel's angle stays as it is.
    ForEachPair(*physicsSystem, *other.physicsSystem, [](Particle& particle, const Particle& source) {
        particle.position = source.position;
        particle.oldPosition = source.oldPosition;
        particle.acceleration = source.acceleration;
    });
}

void VerletSceneObject::UpdateLowPass(const VerletSceneObject& other, float filterStrength) {
    // A strength of 0.75 leaves a share of 0.25: a particle at 10 with its source at 20 moves to
    // 12.5.
    const double share = static_cast<double>(1 - filterStrength);
    for (size_t i = 0; i < physicsSystem->physicsObjects().size(); ++i) {
        auto* wheel = dynamic_cast<Wheel*>(physicsSystem->physicsObjects()[i].get());
        if (!wheel) continue;
        // A cast to a reference throws std::bad_cast when the other system has no wheel at this
        // index.
        const auto& source = dynamic_cast<const Wheel&>(*other.physicsSystem->physicsObjects()[i]);
        wheel->angle += Utils::MathUtil::ShortestSignedDeltaAngle(wheel->angle, source.angle) * share;
        // The remainder keeps its sign, so the angle stays within a turn of 0 on either side: 6.5
        // becomes about 0.22, and -6.5 about -0.22.
        wheel->angle = std::fmod(wheel->angle, 2 * std::numbers::pi);
    }
    ForEachPair(*physicsSystem, *other.physicsSystem, [&](Particle& particle, const Particle& source) {
        particle.position += (source.position - particle.position) * share;
    });
}

}  // namespace VerletBuilder
