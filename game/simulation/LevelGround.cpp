/*
 * Builds the collision lines from the heights on demand and shares that one object until the
 * heights are invalidated.
 */
#include "game/simulation/LevelGround.h"

#include "game/physics/CollisionHeightMap.h"

using VerletPhysics::CollisionHeightMap;

std::shared_ptr<const CollisionHeightMap> LevelGround::collisionStructure() const {
    if (!lines)
        lines = std::make_shared<CollisionHeightMap>(heightData(), VerletPhysics::Vector2d(heightScale()));
    return lines;
}
