#pragma once

#include "engine/data/Describe.h"
#include "engine/ui/Brush.h"
#include "engine/ui/CanvasPart.h"

namespace Engine {

class Rectangle;

/// Something that is seen on a canvas, as large as the Rectangle beside it. Parents are covered by their
/// children, and earlier siblings by later ones. Set the fields freely: the canvas asks for everything anew
/// when it is drawn.
class Graphic : public CanvasPart {
public:
    /// Without one it has the colour that stands out from what it lies on.
    Colour colour = Brush::ink;
    /// Fingers meet it and do not reach what lies behind.
    bool isTouchable = true;

    /// Whether a point of the rectangle, in its coordinates, belongs to what is drawn.
    virtual bool Contains(const Vector2& /*point*/) const { return true; }

    Rectangle& rectangle() const;

    ENGINE_DESCRIBE(Graphic, (Component), colour, isTouchable)
};

}  // namespace Engine
