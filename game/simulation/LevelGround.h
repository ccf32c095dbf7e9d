#pragma once

#include "engine/math/Vector.h"
#include "game/simulation/TrackMaterialProportions.h"

#include <memory>
#include <optional>
#include <vector>

namespace VerletPhysics {
class CollisionHeightMap;
}

/// What a bike feels of a level.
class LevelGround {
public:
    struct EndGate {
        Engine::Vector2 center;  ///< metres
        Engine::Vector2 halfSize;
    };

    virtual ~LevelGround() = default;

    /// Heights in metres at equal distances from x = 0, and what makes physics units of them: x is the
    /// distance between two, y the factor of each.
    virtual const std::vector<float>& heightData() const = 0;
    virtual Engine::Vector2 heightScale() const = 0;
    /// The same as the lines that wheels roll on, in physics units. All bikes share them, and keep those that
    /// they have when the level changes.
    std::shared_ptr<const VerletPhysics::CollisionHeightMap> collisionStructure() const;

    /// The surfaces and the slope (0.5 is level) at an x in metres.
    virtual TrackMaterialProportions GetTrackMaterialProportions(float x) const = 0;
    virtual float GetSlope(float x) const = 0;

    /// A solid box behind the finish, which only the wheels run into.
    virtual std::optional<EndGate> endGate() const { return std::nullopt; }

protected:
    /// For whoever changes the heights.
    void InvalidateCollisionStructure() { lines = nullptr; }

private:
    mutable std::shared_ptr<const VerletPhysics::CollisionHeightMap> lines;  ///< made when first needed
};
