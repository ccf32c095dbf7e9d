#include "game/editor/DuplicateTrackPopup.h"

#include "engine/data/Type.h"
#include "game/editor/TrackNameValidator.h"

using namespace Engine;

ENGINE_TYPE(DuplicateTrackPopup)

Promise<std::string> DuplicateTrackPopup::GetTrackName(const std::string& defaultValue) {
    return Open()->Ask(defaultValue);
}

Promise<std::string> DuplicateTrackPopup::Ask(const std::string& defaultValue) {
    trackName->validate = TrackNameValidator::Validate;
    trackName->mostCharacters = static_cast<int>(TrackNameValidator::maxLength);
    trackName->SetText(defaultValue);
    OnValueChanged();
    return deferred.promise();
}

void DuplicateTrackPopup::OnValueChanged() {
    submitButton->isInteractable = TrackNameValidator::IsLongEnough(trackName->text());
    tooShort->SetActive(TrackNameValidator::IsTooShort(trackName->text()));
}

void DuplicateTrackPopup::Accept() {
    if (!submitButton->isInteractable) return;
    Close();
    deferred.Resolve(TrackNameValidator::Trim(trackName->text()));
}

void DuplicateTrackPopup::OnClickCancel() {
    Close();
    deferred.Reject("Cancelled by user");
}
