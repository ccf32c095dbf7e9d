#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"

/// Leads some edges of its rectangle from the SafeArea, which it fills, back to the edges of the screen.
class StretchToEdge : public Engine::Component {
public:
    bool stretchToLeft = false;
    bool stretchToRight = false;
    bool stretchToTop = false;
    bool stretchToBottom = false;

    void OnCreate() override { OnFrame(); }
    void OnFrame() override;

    ENGINE_DESCRIBE(StretchToEdge, (Engine::Component), stretchToLeft, stretchToRight, stretchToTop,
                    stretchToBottom)
};
