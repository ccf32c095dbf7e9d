#pragma once

#include "game/simulation/PlayerPhysicsSettings.h"

/// How the player's bike rides in place of what its parts say, as developers set it for the whole run.
struct BikeOverride {
    bool isOn = false;  ///< then his times are not kept
    BikePartAttributes attributes{0.5, 0.5, 0.5, 0.5, 0.5};
};
