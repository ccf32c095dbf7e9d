#pragma once

#include "engine/data/Describe.h"
#include "engine/math/Vector.h"
#include "game/economy/BikePartRarity.h"
#include "game/economy/RiderGearType.h"

#include <string>
#include <vector>

/// How designers see a new outfit: the garments of a set in other colours, each with a pattern over it.
struct SkinVariation {
    /// How a pattern goes on beyond its edges.
    enum class WrapMode { Repeat, Clamp, Mirror, MirrorOnce };
    BOOST_DESCRIBE_NESTED_ENUM(WrapMode, Repeat, Clamp, Mirror, MirrorOnce)

    struct Part {
        static constexpr const char* noPattern = "empty";

        std::string pattern = noPattern;                         ///< a texture of RiderGear/Patterns
        std::string primaryColor, secondaryColor, patternColor;  ///< ids of ItemColors; white without one
        // All from 0 to 1; 0.5 leaves the pattern as it is.
        Engine::Vector2 patternOffset{0.5f}, patternScale{0.5f};
        float patternRotation = 0.5f;
        WrapMode patternWrapModeU = WrapMode::Repeat, patternWrapModeV = WrapMode::Repeat;

        ENGINE_DESCRIBE(Part, (), pattern, primaryColor, secondaryColor, patternColor, patternOffset,
                        patternScale, patternRotation, patternWrapModeU, patternWrapModeV)
    };

    std::string variationName;
    BikePartRarity rarity{};
    std::string skinBase;     ///< id of a RiderGearSet
    std::vector<Part> parts;  ///< of each garment, in the order of RiderGearManager::garments()

    ENGINE_DESCRIBE(SkinVariation, (), variationName, rarity, skinBase, parts)
};
