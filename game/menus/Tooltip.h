#pragma once

#include "engine/ui/Rectangle.h"
#include "engine/ui/Text.h"

/// A few words on a plate that fits around them, with an arrow to what they are about.
class Tooltip : public Engine::Component {
public:
    /// Where the arrow points; the plate lies on its other side.
    enum class ArrowDirection { Left, Right, Up, Down, NoArrow };
    BOOST_DESCRIBE_NESTED_ENUM(ArrowDirection, Left, Right, Up, Down, NoArrow)

    Engine::Ref<Engine::Rectangle> backgroundImage;
    Engine::Ref<Engine::Rectangle> arrowImage;  ///< can be none
    Engine::Ref<Engine::Text> text;
    ArrowDirection arrowDirection = ArrowDirection::NoArrow;
    float fontSize = 22;

    void OnCreate() override { UpdateBackground(); }
    void OnLateFrame() override { UpdateBackground(); }
    void UpdateBackground();

    ENGINE_DESCRIBE(Tooltip, (Engine::Component), backgroundImage, arrowImage, text, arrowDirection, fontSize)
};
