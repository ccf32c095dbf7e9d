/*
 * Moves particles towards the target by a step that grows with their age, removes those that would
 * pass it, and reports a falling count through two events.
 */
#include "game/graphics/ParticleAttractor.h"

#include "engine/data/Type.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace Engine;

ENGINE_TYPE(ParticleAttractor)

void ParticleAttractor::OnLateFrame() {
    if (!particleSystem || !target) return;
    std::vector<ParticleSystem::Particle>& particles = particleSystem->particles;
    // Counted before the removal, so an arrival is reported one frame later.
    const size_t count = particles.size();
    const Vector3 goal = target->transform.position();
    std::erase_if(particles, [&](ParticleSystem::Particle& particle) {
        const float offset = timeOffsetInterval * static_cast<float>(particle.seed / 4294967296.0);
        const float time = std::max(0.f, particle.life - particle.remaining - offset) * timeScale;
        const Vector2 way(goal - particle.position);
        // With the default values, 2 s after its offset, time is 1.5 and the step 1.5^4 * 0.5,
        // about 2.5.
        const float length = glm::length(way), step = std::pow(time, power) * scale;
        if (step > length) return true;
        if (length > 0) particle.position += Vector3(way / length * step, 0);
        return false;
    });
    const size_t before = std::exchange(previousParticleCount, count);
    if (count > 0 && count < before) onParticleConsumed();
    if (count == 0 && before > 0) onAllParticlesConsumed();
}
