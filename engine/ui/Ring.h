#pragma once

#include "engine/data/Describe.h"
#include "engine/ui/CanvasPart.h"

namespace Engine {

class Rectangle;

/// A white ring around a control, which breathes as long as the control can be used: "press this one". It
/// makes way for the one of the Chooser, which looks the same.
class Ring : public CanvasPart {
public:
    void Draw(Brush& brush) override;

    /// Draws one around any rectangle that the brush stands on.
    static void Draw(const Rectangle& rectangle, Brush& brush);

    ENGINE_DESCRIBE(Ring, (Component))
};

}  // namespace Engine
