#pragma once

namespace Engine {
class SkinnedMeshRenderer;
}

namespace BikeGraphicsUtil {

/// Lets a bike show the mesh of another one. Its own bones come into the order that the mesh expects.
void SetSharedBikeMesh(Engine::SkinnedMeshRenderer& bike, const Engine::SkinnedMeshRenderer& other);

}  // namespace BikeGraphicsUtil
