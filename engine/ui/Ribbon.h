#pragma once

#include "engine/ui/Graphic.h"

#include <vector>

namespace Engine {

/// The three stripes as a wide band that sweeps along a curve, or a band in its own colour.
class Ribbon : public Graphic {
public:
    std::vector<Vector2> points;  ///< that its middle passes through, in its rectangle's coordinates
    float width = 30;             ///< of one stripe
    bool hasStripes = true;
    float reveal = 1;  ///< how much of it is seen, from its beginning, 0 to 1

    void Draw(Brush& brush) override;

    ENGINE_DESCRIBE(Ribbon, (Graphic), points, width, hasStripes, reveal)

private:
    void AddBand(Brush& brush, float low, float high, const Colour& lowColour, const Colour& highColour);

    std::vector<Vector2> middle;
    std::vector<Brush::Corner> corners;
    std::vector<uint32_t> triangles;
};

}  // namespace Engine
