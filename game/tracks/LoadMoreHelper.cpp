/*
 * Watches a scroll view frame by frame and tells its target about a pull at the top and about
 * nearness to the end. A pull begins and grows while the list is dragged, and is settled in the
 * first frame after it is let go.
 */
#include "game/tracks/LoadMoreHelper.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>
#include <cmath>

ENGINE_TYPE(LoadMoreHelper)

void LoadMoreHelper::OnFrame() {
    if (!target) return;
    const Engine::ScrollView& list = *object().Find<Engine::ScrollView>();
    const float scrolled = list.scrolled().y, farthest = list.farthest().y;
    if (list.isDragged()) {
        // Once set, this holds for the rest of the drag, so pushing the list back up brings the
        // amount down to 0.
        isPullingForRefresh |= scrolled < 0 && thresholdBeforeRefresh > 0;
        if (isPullingForRefresh) Tell(std::clamp(-scrolled / thresholdBeforeRefresh, 0.f, 1.f));
    } else if (std::exchange(isPullingForRefresh, false)) {
        // Read before Tell(0), which overwrites the amount.
        const bool isFarEnough = lastRefreshDragAmount >= 1;
        Tell(0);
        if (isFarEnough) target->OnLoadMoreHelperRefresh();
    }
    const bool hasMoved = std::exchange(lastScrolled, scrolled) != scrolled;
    if (hasMoved && farthest > 0 && scrolled > farthest - distanceBeforeLoadingMore)
        target->OnLoadMoreHelperLoadMore();
}

void LoadMoreHelper::Tell(float amount) {
    const bool isAtEnd = amount != lastRefreshDragAmount && (amount == 0 || amount == 1);
    // Steps up to 0.01 are swallowed, but reaching 0 or 1 is passed on: going from 0.995 to 1 must
    // count, or a full pull would not refresh.
    if (!isAtEnd && std::abs(amount - lastRefreshDragAmount) <= 0.01f) return;
    lastRefreshDragAmount = amount;
    target->OnLoadMoreHelperRefreshDraggedChanged(amount);
}
