#pragma once

#include "engine/ui/Control.h"

namespace Engine {

class ScrollView;

/// Scrolls a list by a notch towards an arrow; false where it does not go on.
bool ScrollOn(ScrollView& list, const Vector2& direction);

/// Beside a ScrollView with nothing to press in it: keys and controllers choose the whole, and arrows scroll
/// it.
class ScrollKeys : public Control {
public:
    void OnFrame() override;
    bool OnArrow(const Vector2& direction) override;

    ENGINE_DESCRIBE(ScrollKeys, (Control))
};

}  // namespace Engine
