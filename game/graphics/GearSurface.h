#pragma once

#include "engine/core/Promise.h"
#include "engine/draw/Image.h"
#include "engine/math/Colour.h"
#include "game/economy/RiderGearDecal.h"
#include "game/graphics/SkinVariation.h"

#include <memory>
#include <optional>

/// What a garment looks like. Whatever picture is missing stays none.
struct GearSurface {
    std::shared_ptr<Engine::Image> base;
    std::shared_ptr<Engine::Image> mask;   ///< red and green: the shares of the two colours
    std::shared_ptr<Engine::Image> cloth;  ///< red: how rough it is; green: its folds, 0.5 where it lies flat
    Engine::Colour primaryColor = Engine::Colour::white;
    Engine::Colour secondaryColor = Engine::Colour::white;
    std::shared_ptr<Engine::Image> pattern;  ///< lies over it as far as it is opaque
    Engine::Colour patternColor = Engine::Colour::white;
    SkinVariation::Part design;  ///< says where the pattern lies

    /// A garment of this decal, with a designer's pattern if there is one.
    static Engine::Promise<GearSurface> Load(Engine::Component& listener, RiderGearDecal decal,
                                             std::optional<SkinVariation::Part> design);

    /// Its colours and folds; the opacity says how rough it is.
    Engine::Image Paint(int width, int height) const;
};
