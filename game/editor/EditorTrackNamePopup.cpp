/*
 * Asks for a track name with a button label that suits the purpose, and when publishing puts a
 * check for duplicates before the name is accepted.
 */
#include "game/editor/EditorTrackNamePopup.h"

#include "engine/data/Resources.h"
#include "engine/data/Type.h"
#include "game/editor/TrackNameValidator.h"
#include "game/levels/TrackName.h"

using namespace Engine;

ENGINE_TYPE(EditorTrackNamePopup)

Promise<std::string> EditorTrackNamePopup::GetTrackName(const std::string& defaultValue, Use use) {
    // The cast is unchecked: the template has to hold this very type of popup.
    auto& popup = static_cast<EditorTrackNamePopup&>(
        *Open(Resources::Load<Template>("Menu/Popups/EditorTrackNamePopup")));
    popup.use = use;
    popup.submitLabel->SetTerm(use == Use::Draft          ? "Editor/SaveName"
                               : use == Use::WayToPublish ? "General/Continue"
                                                          : "HUD/Editor/Publish");
    return popup.Ask(defaultValue);
}

void EditorTrackNamePopup::OnClickSave() {
    // Drafts may share names, so they skip the check.
    if (use != Use::Publish || !submitButton->isInteractable) return Accept();
    // Compares the trimmed name. If the check fails, Accept is not called and the reason only goes
    // to the log.
    TrackNameValidator::WarnIfDuplicateName(*this, TrackName::Trim(trackName->text()))
        .Done(*this, [this] { Accept(); })
        .Fail([](const Failure& failure) { Log::Warning("The name was not taken: " + failure.message); });
}
