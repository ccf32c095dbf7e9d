#pragma once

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

/// A new texture, which is painted by the time at which it is first seen.
std::shared_ptr<Engine::Texture> Paint(const std::vector<Patch>& patches, int size, bool isData = false);

}  // namespace TexturePainter
