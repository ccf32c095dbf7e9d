#pragma once

#include "engine/draw/Material.h"
#include "engine/draw/Texture.h"

#include <memory>

/// Runs a material over a whole texture.
namespace TextureToTextureRenderer {

/// Gives the texture what the material draws on a square of that many pixels.
void Render(std::shared_ptr<Engine::Material> material, int width, int height, Engine::Texture& outTexture);

}  // namespace TextureToTextureRenderer
