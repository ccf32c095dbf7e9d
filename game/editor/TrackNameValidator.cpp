/*
 * Asks the server whether a track name is still free, behind a spinner, and leaves the decision to
 * the player if it is taken. An empty name passes without a question.
 */
#include "game/editor/TrackNameValidator.h"

#include "engine/data/Localisation.h"
#include "game/backend/api/Tracks.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/GenericActivitySpinnerPopup.h"
#include "game/menus/GenericErrorPopup.h"

using namespace Engine;

Promise<> TrackNameValidator::WarnIfDuplicateName(Component& listener, std::string trackName) {
    if (trackName.empty()) co_return;
    const ZarvoNet::API::Qrux::GetIsPublishedLevelNameAvailable::Request question{.levelName = trackName};
    const auto request =
        GenericActivitySpinnerPopup::Wait(Localisation::Text("Editor/Publishing"), [&](Component& host) {
            return ZarvoNet::API::Qrux::GetIsPublishedLevelNameAvailable::SendRequest(host, question);
        });
    request.Fail(listener, [](const Failure& failure) { GenericErrorPopup::Open()->Init(failure); });
    if ((co_await request).available) co_return;
    const auto answer =
        co_await AlertPopup::Show(AlertPopup::Type::YesNo, "Editor/NameTakenTitle", "Editor/NameTaken");
    // Any answer but Yes rejects the promise, so a caller that waits for it can tell a refusal
    // from a name that may be used.
    if (answer != AlertPopup::Button::Yes) throw Rejection("Cancelled by user");
}
