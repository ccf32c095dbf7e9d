#pragma once

#include "engine/ui/Graphic.h"

namespace Engine {

/// How much of something is left, as a ring that empties clockwise.
class Dial : public Graphic {
public:
    float value = 1;       ///< 0 to 1
    float thickness = 28;  ///< of the ring, in canvas units
    Colour back;           ///< of the empty part

    void Draw(Brush& brush) override;

    ENGINE_DESCRIBE(Dial, (Graphic), value, thickness, back)

private:
    void AddArc(Brush& brush, float share, const Colour& arcColour) const;
};

}  // namespace Engine
