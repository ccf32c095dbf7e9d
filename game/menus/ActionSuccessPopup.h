#pragma once

#include "game/menus/Popup.h"

/// Says that something worked, such as publishing a track.
class ActionSuccessPopup : public Popup<ActionSuccessPopup> {
public:
    ENGINE_DESCRIBE(ActionSuccessPopup, (Popup))
};
