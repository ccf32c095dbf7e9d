#pragma once

#include "engine/ui/Control.h"

namespace Engine {

/// Beside a ScrollView with nothing to press in it: keys and controllers choose the whole, and arrows scroll
/// it.
class ScrollKeys : public Control {
public:
    void OnFrame() override;
    bool OnArrow(const Vector2& direction) override;

    ENGINE_DESCRIBE(ScrollKeys, (Control))
};

}  // namespace Engine
