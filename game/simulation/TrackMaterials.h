#pragma once

#include "engine/data/Describe.h"
#include "game/simulation/TrackMaterialProportions.h"

#include <string>
#include <vector>

/// How wheels run on a surface.
struct TrackMaterialSettings {
    std::string name = "Tha Groovy Material";
    double friction = 0.9;  ///< factor of the wheels' own friction
    // Rolling resistance: with both wheels on the ground, and riding on one of them.
    double frontWheelRollingResistance = 0;
    double rearWheelRollingResistance = 0;
    double noseWheelieRollingResistance = 0;
    double wheelieRollingResistance = 0;

    ENGINE_DESCRIBE(TrackMaterialSettings, (), name, friction, frontWheelRollingResistance,
                    rearWheelRollingResistance, noseWheelieRollingResistance, wheelieRollingResistance)
};

/// The surfaces of all tracks, by TrackMaterial: dirt, sand and mud.
struct TrackMaterials {
    std::vector<TrackMaterialSettings> physicsSettings = std::vector<TrackMaterialSettings>(3);

    /// Mixes the surfaces by their shares; the name of the blend stays.
    void GetMaterialBlend(const TrackMaterialProportions& proportions, TrackMaterialSettings& blend) const;

    ENGINE_DESCRIBE(TrackMaterials, (), physicsSettings)
};
