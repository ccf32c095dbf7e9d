#pragma once

#include "engine/core/Promise.h"
#include "engine/draw/Image.h"
#include "engine/math/Colour.h"
#include "game/economy/BikePart.h"

#include <memory>

/// What one surface of a bike's part looks like. Whatever picture is missing stays none.
struct BikeSurface {
    std::shared_ptr<Engine::Image> base;  ///< where it is opaque it takes the colour
    std::shared_ptr<Engine::Image> decal, roughness, normal;
    Engine::Colour baseColor = Engine::Colour::black;
    Engine::Colour decalColor = Engine::Colour::black;
    float roughnessFactor = 0.5f;  ///< where there is no picture of it
    float dirtiness = 0;

    /// The surface of a part as its owner shows it, see BikePart::LookIn.
    static Engine::Promise<BikeSurface> Load(Engine::Component& listener, BikePart part, size_t index,
                                             bool hasRelief);
    /// That of the frame, which all bikes share. It is as dirty as the suspension.
    static Engine::Promise<BikeSurface> LoadFrame(Engine::Component& listener, std::vector<BikePart> parts);

    /// Its colour with decal and mud; the opacity says how rough it is.
    Engine::Image Paint(int width, int height) const;
    /// Its fine relief.
    Engine::Image PaintRelief(int width, int height) const;
};
