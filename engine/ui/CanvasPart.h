#pragma once

#include "engine/core/Component.h"

namespace Engine {

class Brush;

/// A component that takes part when a canvas is drawn: it draws, or changes how its object and everything
/// below it are drawn.
class CanvasPart : public Component {
public:
    virtual void Draw(Brush& brush) = 0;
};

}  // namespace Engine
