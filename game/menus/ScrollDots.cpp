/*
 * Fills the dot of the page that scrollSnap shows, compared in each frame, and makes or removes
 * dots to reach a wanted count.
 */
#include "game/menus/ScrollDots.h"

#include "engine/data/Type.h"

using namespace Engine;

ENGINE_TYPE(ScrollDots)

void ScrollDots::SetDot(int index) {
    // Tells whether there is such a dot. The old index can be -1, or lie beyond the end after
    // SetDotCount, and then there is nothing to clear.
    const auto select = [this](int dot, bool isSelected) {
        if (dot < 0 || dot >= std::ssize(scrollDots)) return false;
        scrollDots[static_cast<size_t>(dot)]->SetSelected(isSelected);
        return true;
    };
    select(activeDotIndex, false);
    activeDotIndex = select(index, true) ? index : -1;
}

void ScrollDots::SetDotCount(int count) {
    while (std::ssize(scrollDots) > count) {
        scrollDots.back()->object().Remove();
        scrollDots.pop_back();
    }
    while (std::ssize(scrollDots) < count) {
        SceneObject& made = dotTemplate->Instantiate(&object());
        made.name = "Dot " + std::to_string(scrollDots.size() + 1);
        scrollDots.emplace_back(made.FindInChildren<ScrollDot>(true));
    }
}

void ScrollDots::OnFrame() {
    if (scrollSnap && scrollSnap->currentPage() != activeDotIndex) SetDot(scrollSnap->currentPage());
}
