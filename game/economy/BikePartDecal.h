#pragma once

#include "game/economy/BikePartType.h"

#include <array>
#include <string>

/// A printed design for the bike parts of one type.
struct BikePartDecal {
    int tier = 0;  ///< of the parts that it is made for; 0 for all
    std::string brand;
    BikePartType type{};
    std::string name;  ///< the designer's
    std::string id;
    std::array<std::string, 2> textures;  ///< for the surfaces of the part
    std::string localizationKey;
    int brandTier = 0;  ///< how fine the brand is

    std::string localizedTierDecal() const;
    std::string localizedName() const;
};
