/*
 * In each late frame, stops a ScrollView in the directions where its content fits and centres it
 * there, as far as the two flags ask.
 */
#include "game/menus/ScrollRectUtil.h"

#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScrollView.h"

using namespace Engine;

ENGINE_TYPE(ScrollRectUtil)

void ScrollRectUtil::OnCreate() {
    const ScrollView& view = *object().Find<ScrollView>();
    // UpdateScrollRect overwrites these, and must not allow a direction that was off at first.
    originalHorizontal = view.isHorizontal;
    originalVertical = view.isVertical;
}

void ScrollRectUtil::UpdateScrollRect() {
    ScrollView& view = *object().Find<ScrollView>();
    if (!view.content) return;
    // A view 300 wide with content of 200 has 100 free, which gives a shift of 50; overflowing
    // content gives a negative value and no shift.
    const Vector2 free = object().Find<Rectangle>()->size() - view.content->size();
    view.isHorizontal = originalHorizontal && (free.x < 0 || !lockScrollIfContentFits);
    view.isVertical = originalVertical && (free.y < 0 || !lockScrollIfContentFits);
    if (!centerIfContentFits) return;
    view.content->shift = glm::max(free / 2.f, Vector2(0)) * Vector2(1, -1);
    view.content->PlaceOnParent();  // in this picture
}
