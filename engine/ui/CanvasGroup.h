#pragma once

#include "engine/data/Describe.h"
#include "engine/math/Vector.h"
#include "engine/ui/CanvasPart.h"

namespace Engine {

/// Changes its object and everything below it as a whole.
class CanvasGroup : public CanvasPart {
public:
    float alpha = 1;              ///< how opaque it is, 0 to 1
    bool isInteractable = true;   ///< else its controls do nothing and look so
    bool blocksTouches = true;    ///< else fingers reach what lies behind
    bool ignoresParents = false;  ///< the groups above it do not count

    void Draw(Brush& brush) override;

    ENGINE_DESCRIBE(CanvasGroup, (Component), alpha, isInteractable, blocksTouches, ignoresParents)
};

/// Shows of its object and everything below it only what lies within its rectangle. Fingers meet nothing
/// outside.
class ClipArea : public CanvasPart {
public:
    Vector2 fade{0, 0};  ///< over which width and height it fades at the edges

    void Draw(Brush& brush) override;

    ENGINE_DESCRIBE(ClipArea, (Component), fade)
};

}  // namespace Engine
