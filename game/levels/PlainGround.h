#pragma once

#include "game/simulation/LevelGround.h"
#include "game/simulation/PhysicsScale.h"

#include <algorithm>

/// Given heights with one surface everywhere: a ground to ride on without a level.
class PlainGround : public LevelGround {
public:
    static constexpr float sampleDistance = 0.2f;  ///< metres

    /// Heights in metres, at least two.
    explicit PlainGround(std::vector<float> samples) : heights(std::move(samples)) {}

    const std::vector<float>& heightData() const override { return heights; }
    Engine::Vector2 heightScale() const override {
        return Engine::Vector2(sampleDistance, 1) * PhysicsScale::meters2Verlet;
    }
    TrackMaterialProportions GetTrackMaterialProportions(float) const override { return surface; }
    float GetSlope(float) const override { return 0.5f; }

    /// The height at an x in metres; beyond an end that of the end.
    float GetHeight(float x) const {
        const float position = std::clamp(x / sampleDistance, 0.f, static_cast<float>(heights.size() - 1));
        const size_t left = std::min(static_cast<size_t>(position), heights.size() - 2);
        return heights[left] + (heights[left + 1] - heights[left]) * (position - static_cast<float>(left));
    }

    TrackMaterialProportions surface{.dirt = 255};

private:
    std::vector<float> heights;
};
