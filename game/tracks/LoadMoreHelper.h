#pragma once

#include "engine/ui/ScrollView.h"

/// Who has a list that can be pulled down to be brought up to date, and that grows at its end.
class ILoadMoreHelperDelegate {
public:
    virtual ~ILoadMoreHelperDelegate() = default;
    /// The list was pulled far enough, and let go.
    virtual void OnLoadMoreHelperRefresh() = 0;
    /// It is being pulled: 1 is far enough, 0 again when it was let go too early.
    virtual void OnLoadMoreHelperRefreshDraggedChanged(float normalizedAmount) = 0;
    /// Its end is near. This is told again with each movement there.
    virtual void OnLoadMoreHelperLoadMore() = 0;
};

/// Lies beside a vertical list and watches how the player moves it.
class LoadMoreHelper : public Engine::Component {
public:
    ILoadMoreHelperDelegate* target = nullptr;
    // In canvas units.
    float thresholdBeforeRefresh = 100;  ///< how far the list must be pulled; 0 when it cannot be
    float distanceBeforeLoadingMore = 200;

    void OnFrame() override;

    ENGINE_DESCRIBE(LoadMoreHelper, (Engine::Component), thresholdBeforeRefresh, distanceBeforeLoadingMore)

private:
    void Tell(float amount);

    float lastRefreshDragAmount = 0;
    float lastScrolled = 0;
    bool isPullingForRefresh = false;
};
