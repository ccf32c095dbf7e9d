#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

/// The way to the DeveloperSettings, which lies over every screen.
class DeveloperSettingsButton : public Engine::Component {
public:
    void OnClickSettings();

    ENGINE_DESCRIBE(DeveloperSettingsButton, (Engine::Component), OnClickSettings)
};
