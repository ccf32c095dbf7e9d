/*
 * Fills in the title, and on the way back cancels the request, if any, before it closes.
 */
#include "game/menus/GenericActivitySpinnerPopup.h"

#include "engine/data/Type.h"

ENGINE_TYPE(GenericActivitySpinnerPopup)

GenericActivitySpinnerPopup& GenericActivitySpinnerPopup::Init(std::string title) {
    text->text = std::move(title);
    return *this;
}

void GenericActivitySpinnerPopup::OnClickBack() {
    if (request) request->CancelRequest();
    Close();
}
