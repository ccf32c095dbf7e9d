#pragma once

#include "engine/data/Template.h"
#include "engine/ui/ScrollView.h"
#include "game/menus/ScrollDot.h"

#include <memory>
#include <vector>

/// A dot for each page of a PageScroller; that of the current page is filled.
class ScrollDots : public Engine::Component {
public:
    Engine::Ref<Engine::PageScroller> scrollSnap;  ///< whose pages they follow; can be none
    std::vector<Engine::Ref<ScrollDot>> scrollDots;
    std::shared_ptr<Engine::Template> dotTemplate;
    int activeDotIndex = -1;

    /// None is filled for an index that there is not.
    void SetDot(int index);
    void SetDotCount(int count);

    void OnFrame() override;

    ENGINE_DESCRIBE(ScrollDots, (Engine::Component), scrollSnap, scrollDots, dotTemplate)
};
