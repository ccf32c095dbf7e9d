/*
 * Closes the popup and opens the bug reporter in its place.
 */
#include "game/menus/hub/NeedHelpPopup.h"

#include "engine/data/Type.h"
#include "game/menus/developer/Bugreporter.h"

ENGINE_TYPE(NeedHelpPopup)

void NeedHelpPopup::OnClickReport() {
    Close();
    Bugreporter::instance().Open();
}
