#pragma once

#include "engine/core/Promise.h"
#include "engine/draw/Material.h"
#include "engine/math/Rect.h"

#include <memory>
#include <vector>

/// Paints textures, see StudioCamera.
namespace TexturePainter {

/// A part of the texture, in shares of its size, that shows all of a material.
struct Patch {
    Engine::Rect place;
    std::shared_ptr<Engine::Material> material;
};

/// Gives a material something to paint with. It should have as many pixels as its place on the canvas, or
/// twice as many each way: no smaller copies are made of it.
void SetTexture(Engine::Material& material, std::string_view property,
                const std::shared_ptr<Engine::Texture>& texture);

/// An empty texture to paint on. Making room for one takes a while, so somebody else does it.
Engine::Promise<std::shared_ptr<Engine::Texture>> MakeCanvas(Engine::Component& listener, int size,
                                                             bool isData = false);
/// Paints a few patches in each frame, so that none is late. Who shows the canvas after that shows all of it.
Engine::Promise<> Paint(Engine::Component& listener, std::vector<Patch> patches,
                        std::shared_ptr<Engine::Texture> canvas);

}  // namespace TexturePainter
