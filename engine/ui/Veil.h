#pragma once

#include "engine/ui/Graphic.h"

#include <vector>

namespace Engine {

/// Darkens all that lies behind and keeps fingers and keys away from it, but for a few things: those are seen
/// as before, and can be used.
class Veil : public Graphic {
public:
    std::vector<Ref<SceneObject>> lifted;  ///< objects with a Rectangle, on any canvas that covers the screen

    bool Contains(const Vector2& point) const override;
    void Draw(Brush& brush) override;

    ENGINE_DESCRIBE(Veil, (Graphic))
};

}  // namespace Engine
