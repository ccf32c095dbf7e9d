#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"

namespace Engine {

/// Keeps its rectangle, which should fill the canvas, off the notches and round corners of the screen.
class SafeArea : public Component {
public:
    void OnCreate() override { OnFrame(); }
    void OnFrame() override;

    ENGINE_DESCRIBE(SafeArea, (Component))
};

}  // namespace Engine
