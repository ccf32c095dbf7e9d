#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/math/Colour.h"

#include <string>
#include <vector>

/// The light and the air of an environment, at different hours of the day.
class LevelEffects : public Engine::Component {
public:
    struct Setting {
        std::string variation;  ///< its name
        /// Has the Light and the Atmosphere. It goes along with the camera, and so does what falls or flies
        /// everywhere, such as rain.
        Engine::Ref<Engine::SceneObject> sky;
        Engine::Colour dirtParticleColor;  ///< of the dust that wheels throw up
        Engine::Colour sandParticleColor;
        ENGINE_DESCRIBE(Setting, (), variation, sky, dirtParticleColor, sandParticleColor)

        /// The sky above the horizon, which shines on the edges of things; and the air right at the track.
        Engine::Colour fogSkyColor() const;
        Engine::Colour trackFogColor() const;
        /// The light that falls on ground of a slope, which Level::GetSlope tells: white is full daylight.
        Engine::Colour LightingRamp(float slope) const;
    };
    std::vector<Setting> settings;  ///< at first the first one is shown

    const Setting& currentSetting() const { return settings.at(current); }
    const std::string& currentVariation() const { return currentSetting().variation; }
    bool HasVariation(std::string_view name) const;
    /// Shows a variation; the first one when there is none of that name.
    void SetVariation(std::string_view name);

    void OnCreate() override { SetVariation({}); }
    void OnFrame() override;

    ENGINE_DESCRIBE(LevelEffects, (Engine::Component), settings)

private:
    size_t Find(std::string_view name) const;

    size_t current = 0;
};
