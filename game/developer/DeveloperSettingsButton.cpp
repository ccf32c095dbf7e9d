/*
 * Passes a click on to DeveloperSettings::Open and keeps no state.
 */
#include "game/developer/DeveloperSettingsButton.h"

#include "engine/data/Type.h"
#include "game/developer/DeveloperSettings.h"

ENGINE_TYPE(DeveloperSettingsButton)

void DeveloperSettingsButton::OnClickSettings() {
    DeveloperSettings::Open();
}
