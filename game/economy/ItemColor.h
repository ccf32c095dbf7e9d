#pragma once

#include "engine/math/Colour.h"

#include <string>

/// A colour that players can own, for bike parts and garments alike.
struct ItemColor {
    int tier = 0;  ///< how fine it is
    std::string id;
    std::string name;  ///< the designer's
    Engine::Colour color;
    std::string localizationKey;
};
