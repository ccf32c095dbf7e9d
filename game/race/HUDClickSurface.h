#pragma once

#include "engine/core/SceneObject.h"
#include "engine/ui/Graphic.h"

/// Lets a finger meet a small control: invisible, as large as its rectangle, and at least as wide and as high
/// as a finger, which is 1 cm.
class HUDClickSurface : public Engine::Graphic {
public:
    void OnFirstFrame() override;
    void Draw(Engine::Brush&) override {}

    ENGINE_DESCRIBE(HUDClickSurface, (Engine::Graphic))
};
