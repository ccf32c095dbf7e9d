#pragma once

#include "engine/ui/Graphic.h"

#include <vector>

/// The area in which a button of another shape than a rectangle feels fingers. It is not seen.
class ButtonUsePolygonCollider : public Engine::Graphic {
public:
    std::vector<Engine::Vector2> points;  ///< its corners, in the rectangle's coordinates

    void Draw(Engine::Brush&) override {}
    bool Contains(const Engine::Vector2& point) const override;

    ENGINE_DESCRIBE(ButtonUsePolygonCollider, (Graphic), points)
};
