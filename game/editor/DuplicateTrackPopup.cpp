/*
 * Asks for a name and hands it over through a promise. Ask sets up the field, OnValueChanged keeps
 * button and hint in step with the text, and Accept or OnClickCancel closes the popup and settles
 * the promise.
 */
#include "game/editor/DuplicateTrackPopup.h"

#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/levels/TrackName.h"

using namespace Engine;

ENGINE_TYPE(DuplicateTrackPopup)

Promise<std::string> DuplicateTrackPopup::GetTrackName(const std::string& original) {
    return Open()->Ask(Localisation::Text("Menus/MyTracksMenu/CopyName", {{"NAME", original}}));
}

Promise<std::string> DuplicateTrackPopup::Ask(const std::string& defaultValue) {
    trackName->validate = TrackName::Validate;
    trackName->mostCharacters = static_cast<int>(TrackName::maxLength);
    trackName->SetText(defaultValue);
    // Brings button and hint in line with the proposed name.
    OnValueChanged();
    return deferred.promise();
}

void DuplicateTrackPopup::OnValueChanged() {
    submitButton->isInteractable = TrackName::IsLongEnough(trackName->text());
    tooShort->SetActive(TrackName::IsTooShort(trackName->text()));
}

void DuplicateTrackPopup::Accept() {
    // The button's state, set in OnValueChanged, decides here too.
    if (!submitButton->isInteractable) return trackName->Select();  // he goes on typing
    Close();
    deferred.Resolve(TrackName::Trim(trackName->text()));
}

void DuplicateTrackPopup::OnClickCancel() {
    Close();
    deferred.Reject("Cancelled by user");
}
