#pragma once

#include "game/economy/RiderGearType.h"

#include <array>
#include <string>

/// An outfit from helmet to boots.
struct RiderGearSet {
    /// The plain outfit that riders begin with.
    static constexpr const char* defaultId = "plain_rider_gear_set";

    struct Garment {
        std::string brand;
        std::string color0, color1;  ///< ids of colours
    };

    std::string name;  ///< the designer's
    std::string id;
    bool isFallback = false;  ///< for opponents who have nothing to wear
    bool isBoss = false;
    bool isStartup = false;
    bool isEquippable = false;        ///< players can wear it once they own all of it
    std::array<Garment, 6> garments;  ///< in the order of RiderGearType

    /// Of one that players can wear.
    std::string localizedName() const;

    // Empty for a Set.
    const std::string& GetBrand(RiderGearType type) const { return GarmentOf(type).brand; }
    const std::string& GetColor0(RiderGearType type) const { return GarmentOf(type).color0; }
    const std::string& GetColor1(RiderGearType type) const { return GarmentOf(type).color1; }

private:
    const Garment& GarmentOf(RiderGearType type) const;
};
