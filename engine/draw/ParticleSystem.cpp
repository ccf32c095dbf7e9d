/*
 * Moves small square pictures step by step and builds from them a mesh that faces the camera. Each
 * fixed step first moves and ages the living particles, then throws new ones for time, distance
 * and bursts. These and Emit all go through Add, which keeps to `mostParticles` and takes its
 * chances from one seeded generator. Whether the system plays decides only about the new ones of a
 * step, so those in the air live on after Stop.
 */
#include "engine/draw/ParticleSystem.h"

#include "engine/core/Clock.h"
#include "engine/core/PerRun.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/draw/Camera.h"
#include "engine/math/Scalar.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace Engine {

ENGINE_TYPE(ParticleSystem)

namespace {

// Goes up by one for each generator made without a seed of its own, so that two such systems do
// not throw the same particles.
PerRun<uint32_t> lastSeed;

// How many bursts have come when a system has played for a time.
double CountBursts(const ParticleSystem::Burst& burst, double time) {
    // A burst counts only once its time has passed. With time 0 and interval 1 the count is 0 at
    // 0, 1 at 0.5 and still 1 at 1, then 2 just after.
    if (time <= burst.time) return 0;
    const double count = burst.interval > 0 ? std::ceil((time - burst.time) / burst.interval) : 1;
    return burst.cycles > 0 ? std::min<double>(count, burst.cycles) : count;
}

}  // namespace

void ParticleSystem::Play() {
    if (plays) return;
    plays = true;
    time = 0;
    owed = 0;
    // The next Add makes a new generator, so a fixed seed gives the same chances again. Particles
    // of an earlier playing stay.
    random.reset();
}

void ParticleSystem::Emit(int count, const Vector3& position) {
    // The position that Add has chosen is replaced, but the direction from the shape stays. Once
    // the system is full, the rest of the count is lost.
    for (int i = 0; i < count; ++i)
        if (Particle* particle = Add())
            particle->position = isLocal ? object().transform.ToLocal(position) : position;
}

void ParticleSystem::OnShow() {
    EffectRenderer::OnShow();
    if (playsWhenShown) Play();
}

void ParticleSystem::OnHide() {
    Stop();
    Clear();
}

void ParticleSystem::OnFixedStep() {
    // New particles come after the move, so they are first drawn where they were thrown.
    MoveParticles(Clock::fixedStepFloat);
    EmitFor(Clock::fixedStepFloat);
}

void ParticleSystem::MoveParticles(float seconds) {
    Vector3 fall(0, -gravity * seconds, 0);
    // Local velocities turn with the object, so the fall is turned back to keep pointing down in
    // the world.
    if (isLocal) fall = glm::inverse(object().transform.rotation()) * fall;
    // An exponential gives the same loss of speed however the time is cut into steps, and never
    // turns a velocity round.
    const float kept = std::exp(-drag * seconds);
    for (Particle& particle : particles) {
        particle.velocity = (particle.velocity + fall) * kept;
        particle.position += particle.velocity * seconds;
        particle.rotation += particle.spin * seconds;
        particle.remaining -= seconds;
    }
    // Keeps the order of the others, so the oldest stay first.
    std::erase_if(particles, [](const Particle& particle) { return particle.remaining <= 0; });
}

void ParticleSystem::EmitFor(float seconds) {
    const Vector3 way = TakeWay().value_or(Vector3(0));
    if (!plays) return;

    owed += rateOverTime * seconds + rateOverDistance * glm::length(way);
    const float count = std::floor(owed);
    // Only the fraction is carried over: 0.75 and 0.5 more make 1.25, which throws one and leaves
    // 0.25. Whole ones that find no room are not made up for later.
    owed -= count;
    for (float i = 0; i < count; ++i) {
        Particle* particle = Add();
        if (!particle) break;
        if (!isLocal) particle->position -= way * (i / count);  // all along the way
    }

    const double end = time + seconds;
    // Throws the bursts counted at the end of the step but not at its start, so each comes once,
    // even when there is no room for it.
    for (const Burst& burst : bursts)
        for (double k = CountBursts(burst, time); k < CountBursts(burst, end); ++k)
            for (int i = 0; i < burst.count && Add(); ++i) continue;
    time = end;
    if (duration > 0 && time >= duration) Stop();
}

ParticleSystem::Particle* ParticleSystem::Add() {
    if (std::ssize(particles) >= mostParticles) return nullptr;
    // The order in which chances are drawn below decides what a seed looks like; a draw added or
    // moved changes every effect with a fixed seed.
    if (!random) random.emplace(seed ? seed : ++*lastSeed);
    const auto pick = [this](const Vector2& range) { return random->Float(range.x, range.y); };

    Particle particle;
    particle.seed =
        static_cast<uint32_t>(random->Int(std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));

    const float around = random->Float(0, 2 * std::numbers::pi_v<float>);
    // The root spreads particles evenly over the disc: a quarter of them fall within half the
    // radius, which is a quarter of the area.
    const float far = radius * std::sqrt(random->Float());
    const Vector2 side(std::cos(around), std::sin(around));
    Vector3 direction(0, 1, 0);
    if (shape == Shape::Cone) {
        const float lean = glm::radians(angle) * std::sqrt(random->Float());
        direction = {side.x * std::sin(lean), std::cos(lean), side.y * std::sin(lean)};
        particle.position = Vector3(side.x, 0, side.y) * far;
    } else if (shape == Shape::Circle) {
        direction = Vector3(side, 0);
        particle.position = direction * far;
    } else {
        for (int axis = 0; axis < 3; ++axis) particle.position[axis] = box[axis] * random->Float(-0.5f, 0.5f);
    }
    particle.velocity = direction * (pick(speed) * speedFactor);
    if (!isLocal) {
        particle.position = object().transform.ToWorld(particle.position);
        particle.velocity = object().transform.DirectionToWorld(particle.velocity);
    }

    particle.size = pick(size) * sizeFactor;
    particle.rotation = pick(rotation);
    particle.spin = pick(spin);
    particle.colour = Lerp(colour, otherColour, random->Float());
    particle.life = particle.remaining = pick(life);
    // The pointer holds only until the list next changes, as it may then move in memory.
    return &particles.emplace_back(particle);
}

float ParticleSystem::SizeOf(const Particle& particle) const {
    return particle.size * FactorAt(sizeOverLife, 1 - particle.remaining / particle.life);
}

Bounds ParticleSystem::bounds() const {
    Bounds centres;
    float largest = 0;
    for (const Particle& particle : particles) {
        centres.Enclose(particle.position);
        largest = std::max(largest, SizeOf(particle));
    }
    if (centres.isEmpty()) return centres;
    // A square turned by 45 degrees is widest, at its width times the root of 2. Half of that is
    // added on each side of the outermost centres.
    const Bounds box =
        Bounds::FromCentre(centres.centre(), centres.size() + largest * std::numbers::sqrt2_v<float>);
    return isLocal ? box.Transformed(object().transform.matrix()) : box;
}

void ParticleSystem::Collect(const Camera& camera, std::vector<DrawCall>& calls) {
    const size_t count = particles.size();
    MeshData& data = mesh.Edit();
    data.positions.resize(4 * count);
    data.colours.resize(4 * count);
    data.uvs.resize(4 * count);
    std::vector<uint32_t>& triangles = data.parts.front();
    // Corner numbers depend only on the place in the list, so only missing squares are added and
    // surplus ones cut off. Square 1 gets 4, 5, 6 and 6, 5, 7.
    for (size_t i = triangles.size() / 6; i < count; ++i)
        for (const uint32_t corner : {0, 1, 2, 2, 1, 3})
            triangles.push_back(static_cast<uint32_t>(4 * i) + corner);
    triangles.resize(6 * count);

    const Transform& place = object().transform;
    const Vector3 right = camera.object().transform.right(), up = camera.object().transform.up();
    const float scale = isLocal ? place.scale().x : 1;
    for (size_t i = 0; i < count; ++i) {
        const Particle& particle = particles[i];
        const Vector3 centre = isLocal ? place.ToWorld(particle.position) : particle.position;
        const Colour shown =
            (particle.colour * colourOverLife.Evaluate(1 - particle.remaining / particle.life)).ToLinear();
        const float half = SizeOf(particle) * scale * 0.5f, turn = glm::radians(particle.rotation);
        const Vector3 x = (right * std::cos(turn) + up * std::sin(turn)) * half;
        const Vector3 y = (up * std::cos(turn) - right * std::sin(turn)) * half;
        // The kept seed gives a particle the same picture for life: seed 7 with 4 pictures shows
        // number 3, with u from 0.75 to 1.
        const auto picture = static_cast<float>(particle.seed % static_cast<uint32_t>(std::max(pictures, 1)));
        for (size_t corner = 0; corner < 4; ++corner) {
            const float u = static_cast<float>(corner / 2), v = static_cast<float>(corner % 2);
            data.positions[4 * i + corner] = centre + x * (2 * u - 1) + y * (2 * v - 1);
            data.colours[4 * i + corner] = shown;
            data.uvs[4 * i + corner] = {(picture + u) / static_cast<float>(std::max(pictures, 1)), v};
        }
    }
    Draw(mesh, calls);
}

}  // namespace Engine
