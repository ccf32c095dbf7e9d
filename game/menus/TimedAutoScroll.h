#pragma once

#include "game/menus/ScrollDots.h"

/// Turns the pages of a PageScroller by itself.
class TimedAutoScroll : public Engine::Component {
public:
    enum class LoopStyle {
        Continuous,  ///< always onwards: the first page follows the last
        Bounce,      ///< there and back
        Rewind       ///< from the last page back to the first
    };
    BOOST_DESCRIBE_NESTED_ENUM(LoopStyle, Continuous, Bounce, Rewind)

    Engine::Ref<Engine::PageScroller> scrollSnap;
    Engine::Ref<ScrollDots> scrollDots;  ///< can be none
    float scrollIntervalSeconds = 4;
    LoopStyle loopStyle = LoopStyle::Continuous;

    void Scroll();

    void OnFrame() override;

    ENGINE_DESCRIBE(TimedAutoScroll, (Engine::Component), scrollSnap, scrollDots, scrollIntervalSeconds,
                    loopStyle)

private:
    double scrollTimer = 0;
    int bounceDirection = -1;
    int dotIndex = 0;
};
