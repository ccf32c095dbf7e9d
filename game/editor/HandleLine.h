#pragma once

#include "engine/ui/DashedLine.h"

/// A line of a tool on the board, with a light edge so that it stands out from everything: what the tool
/// would make of the track, or the way from a knob to what it holds.
class HandleLine : public Engine::DashedLine {
public:
    bool isDashed = false;

    void Draw(Engine::Brush& brush) override;

    ENGINE_DESCRIBE(HandleLine, (DashedLine), isDashed)
};
