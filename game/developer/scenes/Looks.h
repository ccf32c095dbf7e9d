#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

/// A contact sheet of what players can wear and ride: every set of gear, on bikes of all tiers and rarities.
class Looks : public Engine::Component {
public:
    void OnFirstFrame() override;

    ENGINE_DESCRIBE(Looks, (Engine::Component))
};
