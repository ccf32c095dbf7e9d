#pragma once

#include "engine/core/Promise.h"
#include "engine/ui/InputField.h"
#include "game/menus/Popup.h"

/// Asks for the name of a track's copy.
class DuplicateTrackPopup : public Popup<DuplicateTrackPopup> {
public:
    /// Proposes "Hill (Copy)" for a track with the name "Hill". Rejected when the player wants no copy.
    static Engine::Promise<std::string> GetTrackName(const std::string& original);

    Engine::Ref<Engine::InputField> trackName;
    Engine::Ref<Engine::Control> submitButton;  ///< works with a name that is long enough
    Engine::Ref<Engine::SceneObject> tooShort;  ///< tells why it does not

    void OnEnter() override { trackName->Select(); }
    void OnValueChanged();
    virtual void OnClickSave() { Accept(); }
    void OnClickCancel();
    void OnClickBack() override { OnClickCancel(); }

    ENGINE_DESCRIBE(DuplicateTrackPopup, (Popup), trackName, submitButton, tooShort, OnValueChanged,
                    OnClickSave, OnClickCancel)

protected:
    Engine::Promise<std::string> Ask(const std::string& defaultValue);
    void Accept();

private:
    Engine::Deferred<std::string> deferred;
};
