#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"

#include <memory>
#include <vector>

namespace VerletPhysics {
class CollisionHeightMap;
}

namespace VerletBuilder {

/// Ground for a model: heights at a distance of 1, from x = 0.
class HeightMap : public Engine::Component {
public:
    std::vector<float> heightData;
    std::shared_ptr<VerletPhysics::CollisionHeightMap> physicsHeightMap;  ///< set by the builder

    ENGINE_DESCRIBE(HeightMap, (Engine::Component), heightData)
};

}  // namespace VerletBuilder
