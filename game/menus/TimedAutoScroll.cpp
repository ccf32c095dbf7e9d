/*
 * Adds up frame time and turns one page whenever an interval is full. Scroll() picks the next page
 * by loopStyle. The continuous style reorders the pages themselves, so their numbers stop telling
 * which one is seen, and dotIndex counts that separately.
 */
#include "game/menus/TimedAutoScroll.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(TimedAutoScroll)

void TimedAutoScroll::OnFrame() {
    scrollTimer += Application::Current().clock.steadyFrameTime;
    if (scrollTimer < scrollIntervalSeconds) return;
    // The rest is kept, so the beat does not drift: with an interval of 4, a timer at 4.1 goes on
    // from 0.1.
    scrollTimer -= scrollIntervalSeconds;
    Scroll();
}

void TimedAutoScroll::Scroll() {
    const int count = scrollSnap->pageCount();
    int page = scrollSnap->currentPage();
    if (count <= 1) return;
    if (loopStyle == LoopStyle::Bounce) {
        // The direction changes only at the ends; three pages run 0, 1, 2, 1, 0.
        if (page == 0 || page == count - 1) bounceDirection = page == 0 ? 1 : -1;
        return scrollSnap->MoveTo(page + bounceDirection);
    }
    if (loopStyle == LoopStyle::Rewind) return scrollSnap->MoveTo((page + 1) % count);
    if (page == count - 1) {
        // The first page goes behind the last, and all move on by one without being seen to.
        SceneObject& content = scrollSnap->content->object();
        const auto first = std::ranges::find_if(content.children(),
                                                [](const auto& child) { return child->isActiveItself(); });
        (*first)->SetSiblingIndex(content.children().size());
        // With pages A, B, C and C in view, the order is now B, C, A. C has become page 1, so the
        // scroller jumps there and then moves to page 2, which is A.
        scrollSnap->JumpTo(--page);
    }
    if (scrollDots) {
        // The dots let go of the scroller, whose page numbers no longer fit them, and follow
        // dotIndex.
        scrollDots->scrollSnap = {};
        dotIndex = (dotIndex + 1) % count;
        scrollDots->SetDot(dotIndex);
    }
    scrollSnap->MoveTo(page + 1);
}
