/*
 * Restarts one particle system with a single burst at a given place, or hides and empties it.
 */
#include "game/menus/MenuParticles.h"

#include "engine/data/Type.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(MenuParticles)

void MenuParticles::PlayParticles(const Vector3& position, int count) {
    // With mostParticles at 50, a count of 80 gives a burst of 50.
    particles->bursts = {{.time = 0, .count = std::min(count, particles->mostParticles)}};
    particles->time = 0;
    particles->object().transform.SetPosition(position);
    particles->object().SetActive(true);
    particles->Play();
}

void MenuParticles::StopParticles() {
    particles->object().SetActive(false);
    particles->Clear();
    particles->time = 0;
}
