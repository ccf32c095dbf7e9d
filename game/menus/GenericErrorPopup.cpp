/*
 * Fills a popup with a title, details and a button text, and keeps the action for its closing. The
 * overloads for a failure and for the usual button text both end in the one that takes a button
 * text, so what is set there holds for each of them.
 */
#include "game/menus/GenericErrorPopup.h"

#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/ui/EventSystem.h"
#include "game/backend/ErrorUtil.h"

using namespace Engine;

ENGINE_TYPE(GenericErrorPopup)

void GenericErrorPopup::Init(std::string titleText, std::string detailsText, Action whenClosed) {
    Init(std::move(titleText), std::move(detailsText), Localisation::Text("General/OK"),
         std::move(whenClosed));
}

void GenericErrorPopup::Init(std::string titleText, std::string detailsText, const std::string& buttonText,
                             Action whenClosed) {
    title->text = std::move(titleText);
    details->text = std::move(detailsText);
    button->SetText(buttonText);
    onClose = std::move(whenClosed);
    Service<EventSystem>().BeginUnasked();
}

void GenericErrorPopup::Init(const Failure& error, Action whenClosed) {
    // A missing connection has its own heading; the details come from ErrorUtil either way.
    const char* heading = ErrorUtil::IsNoConnection(error) ? "Errors/NoConnection" : "Errors/Title";
    Init(Localisation::Text(heading), ErrorUtil::GetUserMessage(error), std::move(whenClosed));
}
