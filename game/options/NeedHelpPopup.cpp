/*
 * Closes this popup first, then asks the Bugreporter service for its form.
 */
#include "game/options/NeedHelpPopup.h"

#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/options/Bugreporter.h"

ENGINE_TYPE(NeedHelpPopup)

void NeedHelpPopup::OnClickReport() {
    Close();
    Engine::Service<Bugreporter>().Open();
}
