/*
 * Mixes the settings of the surfaces into one, value by value, as a sum weighted by their shares.
 */
#include "game/simulation/TrackMaterials.h"

#include <array>

void TrackMaterials::GetMaterialBlend(const TrackMaterialProportions& proportions,
                                      TrackMaterialSettings& blend) const {
    constexpr std::array values{&TrackMaterialSettings::friction,
                                &TrackMaterialSettings::frontWheelRollingResistance,
                                &TrackMaterialSettings::rearWheelRollingResistance,
                                &TrackMaterialSettings::noseWheelieRollingResistance,
                                &TrackMaterialSettings::wheelieRollingResistance};
    // Must keep the order of physicsSettings, because both are read with the same index.
    const std::array shares{proportions.dirt01(), proportions.sand01(), proportions.mud01()};
    for (const auto value : values) {
        blend.*value = 0;
        // Shares of 102 and 153 weigh 0.4 and 0.6, so frictions of 1 and 0.5 give 0.7.
        for (size_t i = 0; i < shares.size() && i < physicsSettings.size(); ++i)
            blend.*value += physicsSettings[i].*value * static_cast<double>(shares[i]);
    }
}
