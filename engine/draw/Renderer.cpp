/*
 * Gives a renderer a material of its own, copied from its first one on demand.
 */
#include "engine/draw/Renderer.h"

namespace Engine {

Material& Renderer::OwnMaterial() {
    if (materials.empty()) throw std::logic_error("A renderer without a material was asked for it");
    // Once another material is put in front, the next call copies that one.
    if (materials.front() != ownMaterial)
        materials.front() = ownMaterial = std::make_shared<Material>(*materials.front());
    return *ownMaterial;
}

}  // namespace Engine
