#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "engine/math/Colour.h"
#include "engine/math/Vector.h"

namespace Engine {

class Brush;
class Rectangle;

/// Something that is seen on a canvas, as large as the Rectangle beside it. Parents are covered by their
/// children, and earlier siblings by later ones. Set the fields freely: the canvas asks for everything anew
/// when it is drawn.
class Graphic : public Component {
public:
    Colour colour = Colour::white;
    /// Fingers meet it and do not reach what lies behind.
    bool isTouchable = true;

    virtual void Draw(Brush& brush) = 0;
    /// Whether a point of the rectangle, in its coordinates, belongs to what is drawn.
    virtual bool Contains(const Vector2& /*point*/) const { return true; }

    Rectangle& rectangle() const;

    ENGINE_DESCRIBE(Graphic, (Component), colour, isTouchable)
};

}  // namespace Engine
