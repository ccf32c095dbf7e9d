#pragma once

#include "engine/core/Promise.h"
#include "engine/ui/LocalisedText.h"
#include "engine/ui/Text.h"
#include "game/menus/MenuButton.h"
#include "game/menus/Popup.h"

#include <string>

/// Asks the player something, and promises his answer:
///
///     AlertPopup::Show(AlertPopup::Type::YesNo, "Editor/LeaveTitle", "Editor/LeaveMessage")
///         .Done(*this, [this](AlertPopup::Button answer) { ... });
///
/// An alert that goes without an answer, such as with its scene, leaves the promise pending.
class AlertPopup : public Popup<AlertPopup> {
public:
    enum class Button { Ok = 1, Yes = 2, No = 4, Cancel = 8 };
    /// The buttons that there are. A warning is a YesNo whose Yes ends something for good: keys begin with
    /// No.
    enum class Type { Ok = 1, OkCancel = 9, YesNo = 6, YesNoCancel = 14, Warning = 22 };

    /// Gets terms of the player's language.
    static Engine::Promise<Button> Show(Type type, std::string titleTerm, std::string messageTerm);
    /// Gets texts, which are shown as they are. Empty ones leave the buttons their usual words.
    static Engine::Promise<Button> ShowNonLocalized(Type type, std::string title, std::string message,
                                                    const std::string& yesText = {},
                                                    const std::string& noText = {});

    Engine::Ref<Engine::Text> titleLabel, messageLabel;
    Engine::Ref<Engine::LocalisedText> titleLocalize, messageLocalize;
    Engine::Ref<MenuButton> okButton, yesButton, noButton;
    Engine::Ref<Engine::SceneObject> closeButton;

    void OnClickOk() { Answer(Button::Ok); }
    void OnClickYes() { Answer(Button::Yes); }
    void OnClickNo() { Answer(Button::No); }
    void OnClickCancel() { Answer(Button::Cancel); }
    /// Gives the answer that changes least.
    void OnClickBack() override;

    ENGINE_DESCRIBE(AlertPopup, (Popup), titleLabel, messageLabel, titleLocalize, messageLocalize, okButton,
                    yesButton, noButton, closeButton, OnClickOk, OnClickYes, OnClickNo, OnClickCancel)

private:
    static AlertPopup& Show(Type type);
    bool Has(Button button) const { return static_cast<int>(type) & static_cast<int>(button); }
    void Answer(Button button);

    Type type = Type::Ok;
    Engine::Deferred<Button> deferred;
};
