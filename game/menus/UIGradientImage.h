#pragma once

#include "engine/ui/Graphic.h"

/// A surface that runs from one colour to another; its own colour tints both.
class UIGradientImage : public Engine::Graphic {
public:
    enum class Direction { TopToBottom, LeftToRight, BottomToTop, RightToLeft };
    BOOST_DESCRIBE_NESTED_ENUM(Direction, TopToBottom, LeftToRight, BottomToTop, RightToLeft)

    Engine::Colour firstColor = Engine::Colour::white;
    Engine::Colour secondColor = Engine::Colour::black;
    Direction direction = Direction::TopToBottom;

    UIGradientImage() { colour = Engine::Colour::white; }
    void Draw(Engine::Brush& brush) override;

    ENGINE_DESCRIBE(UIGradientImage, (Graphic), firstColor, secondColor, direction)
};
