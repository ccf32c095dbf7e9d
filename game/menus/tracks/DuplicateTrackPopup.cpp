/*
 * Asks for a track name and returns it as a promise: saving resolves it with the trimmed name,
 * cancelling rejects it. The submit button works only while the name is long enough.
 */
#include "game/menus/tracks/DuplicateTrackPopup.h"

#include "engine/data/Type.h"
#include "game/menus/tracks/TrackNameValidator.h"

using namespace Engine;

ENGINE_TYPE(DuplicateTrackPopup)

Promise<std::string> DuplicateTrackPopup::GetTrackName(const std::string& defaultValue) {
    DuplicateTrackPopup& popup = *Open();
    popup.trackName->validate = TrackNameValidator::Validate;
    popup.trackName->mostCharacters = static_cast<int>(TrackNameValidator::maxLength);
    popup.trackName->SetText(defaultValue);
    // Called here so that the button already fits the default name before the player types.
    popup.OnValueChanged();
    return popup.deferred.promise();
}

void DuplicateTrackPopup::OnValueChanged() {
    submitButton->isInteractable = TrackNameValidator::IsLongEnough(trackName->text());
}

void DuplicateTrackPopup::OnClickSave() {
    if (!submitButton->isInteractable) return;
    Close();
    deferred.Resolve(TrackNameValidator::Trim(trackName->text()));
}

void DuplicateTrackPopup::OnClickCancel() {
    Close();
    deferred.Reject("Cancelled by user");
}
