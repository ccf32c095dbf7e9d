#pragma once

#include "engine/ui/Graphic.h"

#include <optional>

namespace Engine {

/// A plain surface: a bar, a badge, a row, a dark plate on the world.
class Plate : public Graphic {
public:
    /// At its lower edge, when the colour changes on the way down.
    std::optional<Colour> lowerColour;
    float radius = -1;  ///< of the corners; below 0 a fifth of the height, at most 14
    float cut = 0;      ///< how much of the upper right corner is cut off
    float line = 0;     ///< the width of the edge, when only that is drawn
    float blur = 0;     ///< how far the edge fades
    bool leans = false;

    void Draw(Brush& brush) override;

    /// The radius that belongs to a height.
    static float RadiusOf(float height);

    ENGINE_DESCRIBE(Plate, (Graphic), lowerColour, radius, cut, line, blur, leans)
};

}  // namespace Engine
