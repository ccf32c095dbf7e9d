#include "engine/ui/ScrollKeys.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/ScrollView.h"

namespace Engine {

ENGINE_TYPE(ScrollKeys)

void ScrollKeys::OnFrame() {
    Control::OnFrame();
    isInteractable = object().Find<ScrollView>()->farthest().y > 0;
}

// At its ends the choice moves on.
bool ScrollKeys::OnArrow(const Vector2& direction) {
    auto& view = *object().Find<ScrollView>();
    const float place = view.scrolled().y;
    if (direction.y > 0 ? place <= 0 : direction.y == 0 || place >= view.farthest().y) return false;
    view.OnWheel(direction.y);
    return true;
}

}  // namespace Engine
