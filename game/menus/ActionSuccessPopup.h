#pragma once

#include "engine/ui/LocalisedText.h"
#include "game/menus/Popup.h"

/// Says that something worked, such as publishing a track.
class ActionSuccessPopup : public Popup<ActionSuccessPopup> {
public:
    Engine::Ref<Engine::LocalisedText> details;  ///< what there is now

    ENGINE_DESCRIBE(ActionSuccessPopup, (Popup), details)
};
