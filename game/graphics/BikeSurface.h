#pragma once

#include "engine/core/Promise.h"
#include "engine/draw/Material.h"
#include "game/economy/BikePart.h"

#include <memory>

/// What one surface of a bike's part looks like, and the materials that paint it onto a texture.
struct BikeSurface {
    std::shared_ptr<Engine::Texture> base;  ///< where it is opaque it takes the colour
    std::shared_ptr<Engine::Texture> decal, roughness, normal;
    Engine::Colour baseColor = Engine::Colour::black;
    Engine::Colour decalColor = Engine::Colour::black;
    float roughnessFactor = 0.5f;  ///< where there is no texture of it
    float dirtyness = 0;

    /// The surface of a part as its owner shows it, see BikePart::LookIn. Whatever is missing stays none.
    static Engine::Promise<BikeSurface> Load(Engine::Component& listener, BikePart part, int index,
                                             bool hasRelief);
    /// That of the frame, which all bikes share. It is as dirty as the suspension.
    static Engine::Promise<BikeSurface> LoadFrame(Engine::Component& listener, std::vector<BikePart> parts);

    std::shared_ptr<Engine::Material> MakePaint() const;
    /// Paints its fine relief.
    std::shared_ptr<Engine::Material> MakeNormalPaint() const;
};
