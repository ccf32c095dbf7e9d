#pragma once

#include "game/physics/Vector2d.h"

#include <vector>

namespace VerletPhysics {

/// Heights at equal distances.
class HeightMap {
public:
    HeightMap() = default;
    HeightMap(std::vector<float> data, const Vector2d& scale)
        : samples(std::move(data)), sampleScale(scale) {}
    virtual ~HeightMap() = default;

    int size() const { return static_cast<int>(samples.size()); }
    double GetHeightAt(int index) const { return sampleScale.y * static_cast<double>(samples[index]); }
    /// Keeps the height as a whole number, halves rounded to the even one.
    void SetHeightAt(int index, double height) {
        samples[index] = static_cast<float>(std::nearbyint(height));
    }

    const std::vector<float>& data() const { return samples; }
    virtual void SetData(std::vector<float> data) { samples = std::move(data); }
    /// x: distance between neighbouring samples; y: factor of every sample.
    const Vector2d& scale() const { return sampleScale; }
    virtual void SetScale(const Vector2d& scale) { sampleScale = scale; }

private:
    std::vector<float> samples;
    Vector2d sampleScale{1, 1};
};

}  // namespace VerletPhysics
