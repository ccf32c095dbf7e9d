/*
 * Lets a list be chosen as a whole only while it overflows in height and holds no active control
 * that can be used, and turns arrows into notches of the wheel.
 */
#include "engine/ui/ScrollKeys.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScrollView.h"

namespace Engine {

ENGINE_TYPE(ScrollKeys)

bool ScrollOn(ScrollView& list, const Vector2& direction) {
    const float place = list.scrolled().y;
    // Refuses sideways arrows, up at the top and down at the bottom.
    if (direction.y > 0 ? place <= 0 : direction.y == 0 || place >= list.farthest().y) return false;
    list.OnWheel(direction.y);
    return true;
}

void ScrollKeys::OnFrame() {
    Control::OnFrame();
    const ScrollView& list = *object().Find<ScrollView>();
    isInteractable = list.farthest().y > 0;
    // Without content farthest() is zero, so this also guards the use of content below.
    if (!isInteractable) return;
    list.content->object().ForEach<Control>(
        [this](const Control& control) { isInteractable &= !control.isActive() || !control.canUse(); });
}

// At its ends the choice moves on.
bool ScrollKeys::OnArrow(const Vector2& direction) {
    return ScrollOn(*object().Find<ScrollView>(), direction);
}

}  // namespace Engine
