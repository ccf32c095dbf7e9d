#pragma once

#include "game/menus/Popup.h"

/// Leads to the support page.
class NeedHelpPopup : public Popup<NeedHelpPopup> {
public:
    void OnClickOpenSupport();

    ENGINE_DESCRIBE(NeedHelpPopup, (Popup), OnClickOpenSupport)
};
