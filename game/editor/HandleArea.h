#pragma once

#include "engine/ui/Graphic.h"

/// Where a finger takes the EditorKnob on the same object. Knobs may stand close together: of several in
/// reach, the nearest one gets it.
class HandleArea : public Engine::Graphic {
public:
    void Draw(Engine::Brush& /*brush*/) override {}
    bool Contains(const Engine::Vector2& point) const override;

    ENGINE_DESCRIBE(HandleArea, (Engine::Graphic))
};
