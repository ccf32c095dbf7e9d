#include "game/menus/GenericErrorPopup.h"

#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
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
}

void GenericErrorPopup::Init(const Failure& error, Action whenClosed) {
    if (ErrorUtil::IsNoConnection(error))
        Init(Localisation::Text("Errors/NoConnection"), Localisation::Text("Errors/NoConnectionDetails"),
             std::move(whenClosed));
    else
        Init(Localisation::Text("Errors/Title"), ErrorUtil::GetUserMessage(error), std::move(whenClosed));
}
