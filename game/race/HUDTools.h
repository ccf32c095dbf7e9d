#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"

/// A panel for developers, in the place of the race overlay.
class HUDTools : public Engine::Component {
public:
    /// Back to the race that was shown last.
    void OnClickedGame();

    ENGINE_DESCRIBE(HUDTools, (Engine::Component), OnClickedGame)
};
