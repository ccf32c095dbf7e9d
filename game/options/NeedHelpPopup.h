#pragma once

#include "game/menus/Popup.h"
#include "game/options/HelpManager.h"

/// Leads to the pages that help, and to the form for faults.
class NeedHelpPopup : public Popup<NeedHelpPopup> {
public:
    void OnClickOpenFAQs() { HelpManager::ShowFAQs(); }
    void OnClickOpenSupport() { HelpManager::ShowSupport(); }
    void OnClickReport();

    ENGINE_DESCRIBE(NeedHelpPopup, (Popup), OnClickOpenFAQs, OnClickOpenSupport, OnClickReport)
};
