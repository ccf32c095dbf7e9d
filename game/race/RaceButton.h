#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "engine/math/Colour.h"

namespace Engine {
class Graphic;
}

/// One of the buttons that drive the bike. It only shows itself: the RaceButtonHandler looks for fingers.
class RaceButton : public Engine::Component {
public:
    Engine::Colour colourNormal{1, 1, 1, 0.5f};
    Engine::Colour colourPressed{1, 1, 1, 1};

    Engine::Ref<Engine::Graphic> edge;  ///< if any: it is clearer while the button is pressed

    /// Gives the Graphic beside it one of the two colours.
    void ShowPressed(bool isPressed);

    ENGINE_DESCRIBE(RaceButton, (Engine::Component), colourNormal, colourPressed, edge)
};
