#pragma once

#include "engine/ui/Graphic.h"

#include <vector>

/// The last values of something that changes all the time, one for each unit of its width. They fill its
/// height.
class UIGraph : public Engine::Graphic {
public:
    /// Has no effect before the graph was drawn for the first time.
    void Add(float value);

    void Draw(Engine::Brush& brush) override;

    ENGINE_DESCRIBE(UIGraph, (Graphic))

private:
    std::vector<float> values;  ///< a ring
    size_t endIndex = 0;        ///< the newest
    std::vector<Engine::Brush::Corner> corners;
    std::vector<uint32_t> triangles;
};
