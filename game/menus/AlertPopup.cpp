/*
 * Opens an alert with the buttons of its type and passes the player's answer to whoever holds the
 * promise. Both public ways to show one go through the private Show before they fill in the texts,
 * and the click handlers end in Answer. A Type is a sum of Button values, which Has tests bit by
 * bit.
 */
#include "game/menus/AlertPopup.h"

#include "engine/data/Type.h"
#include "engine/ui/Chooser.h"

using namespace Engine;

ENGINE_TYPE(AlertPopup)

AlertPopup& AlertPopup::Show(Type type) {
    AlertPopup& popup = *Open();
    popup.type = type;
    popup.okButton->object().SetActive(popup.Has(Button::Ok));
    popup.yesButton->object().SetActive(popup.Has(Button::Yes));
    popup.noButton->object().SetActive(popup.Has(Button::No));
    popup.closeButton->SetActive(popup.Has(Button::Cancel));
    // Warning is 22 = 16 + 4 + 2: the buttons of YesNo and a bit that belongs to no button.
    popup.yesButton->object().FindOrAdd<KeyHint>().isFinal = type == Type::Warning;
    return popup;
}

Promise<AlertPopup::Button> AlertPopup::Show(Type type, std::string titleTerm, std::string messageTerm) {
    AlertPopup& popup = Show(type);
    popup.titleLocalize->SetTerm(std::move(titleTerm));
    popup.messageLocalize->SetTerm(std::move(messageTerm));
    return popup.deferred.promise();
}

Promise<AlertPopup::Button> AlertPopup::ShowNonLocalized(Type type, std::string title, std::string message,
                                                         const std::string& yesText,
                                                         const std::string& noText) {
    AlertPopup& popup = Show(type);
    popup.titleLabel->isRich = popup.messageLabel->isRich = false;
    popup.titleLabel->text = std::move(title);
    popup.messageLabel->text = std::move(message);
    if (!yesText.empty())
        for (MenuButton* button : {popup.okButton.get(), popup.yesButton.get()}) button->SetText(yesText);
    if (!noText.empty()) popup.noButton->SetText(noText);
    return popup.deferred.promise();
}

void AlertPopup::Answer(Button button) {
    Close();
    deferred.Resolve(button);
}

void AlertPopup::OnClickBack() {
    // The order matters: OkCancel and YesNoCancel give Cancel, YesNo and Warning give No, and only
    // a lone Ok gives Ok.
    for (const Button button : {Button::Cancel, Button::No, Button::Ok})
        if (Has(button)) return Answer(button);
}
