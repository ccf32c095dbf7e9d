/*
 * Shows one of several skies, keeps it at the camera, and derives colours from the light and the
 * air below it. SetVariation picks the index that currentSetting and OnFrame go by, so the sky
 * that is shown is also the one that moves.
 */
#include "game/levels/LevelEffects.h"

#include "engine/data/Type.h"
#include "engine/draw/Atmosphere.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Light.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include <glm/geometric.hpp>

using namespace Engine;

ENGINE_TYPE(LevelEffects)

Colour LevelEffects::Setting::fogSkyColor() const {
    return sky->FindInChildren<Atmosphere>(true)->horizon;
}

Colour LevelEffects::Setting::trackFogColor() const {
    const auto& fog = sky->FindInChildren<Atmosphere>(true)->fog();
    return fog.empty() ? Colour{0.5f, 0.5f, 0.5f, 1} : fog.front().colour;
}

Colour LevelEffects::Setting::LightingRamp(float slope) const {
    const auto& air = *sky->FindInChildren<Atmosphere>(true);
    const auto& sun = *sky->FindInChildren<Light>(true);
    // Slope 0.5 becomes 90 degrees, a normal straight up; 0.75 becomes 135 degrees, leaning back
    // from ground that rises by 45.
    const float angle = slope * std::numbers::pi_v<float>;
    const Vector3 normal(std::cos(angle), std::sin(angle), 0);
    // Ground turned away from the sun would get negative light; it counts as 0, and the soft light
    // of the sky remains.
    const float direct = sun.strength * std::max(-glm::dot(normal, sun.object().transform.forward()), 0.0f);
    const Colour light = sun.colour * direct + air.skyLight * air.softStrength;
    return {std::min(light.r, 1.0f), std::min(light.g, 1.0f), std::min(light.b, 1.0f), 1};
}

size_t LevelEffects::Find(std::string_view name) const {
    // Equals settings.size() when no name matches, which HasVariation relies on.
    return static_cast<size_t>(std::ranges::find(settings, name, &Setting::variation) - settings.begin());
}

bool LevelEffects::HasVariation(std::string_view name) const {
    return Find(name) < settings.size();
}

void LevelEffects::SetVariation(std::string_view name) {
    current = HasVariation(name) ? Find(name) : 0;
    for (const Setting& setting : settings) setting.sky->SetActive(&setting == &currentSetting());
}

void LevelEffects::OnFrame() {
    if (const Camera* camera = Camera::Main())
        currentSetting().sky->transform.SetPosition(camera->object().transform.position());
}
