#pragma once

#include "game/economy/RiderGearType.h"

#include <string>

/// A garment of one brand: a pattern, and where the rider's two colours go.
struct RiderGearDecal {
    /// The brand of the plain garments that riders begin with.
    static constexpr const char* defaultBrand = "Unbranded1";

    std::string brand;
    RiderGearType type{};
    std::string name;  ///< the designer's
    std::string id;
    bool isPartOfSet = false;  ///< comes with its whole set only
    std::string textureBase, textureMask;
    std::string localizationKey;
    int brandTier = 0;  ///< how fine the brand is

    std::string localizedName() const;
};
