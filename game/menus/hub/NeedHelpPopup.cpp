#include "game/menus/hub/NeedHelpPopup.h"

#include "engine/data/Type.h"
#include "game/backend/Pages.h"

ENGINE_TYPE(NeedHelpPopup)

void NeedHelpPopup::OnClickOpenSupport() {
    Pages::Open("support");
}
