#include "game/editor/TrackNameValidator.h"

#include "engine/data/Localisation.h"
#include "engine/data/Unicode.h"
#include "game/backend/api/Tracks.h"
#include "game/foundation/StringExt.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/GenericActivitySpinnerPopup.h"
#include "game/menus/GenericErrorPopup.h"

using namespace Engine;

char32_t TrackNameValidator::Validate(char32_t character) {
    const bool isPlain = character >= U' ' && character <= U'~';
    const bool isWestern = character >= U'À' && character <= U'ÿ';
    const bool isSign =
        std::u32string_view(U"£¤¥§\u00AD´¿–—‘’‚„€").find(character) != std::u32string_view::npos;
    return isPlain || isWestern || isSign ? character : U'?';
}

std::string TrackNameValidator::Trim(std::string_view trackName) {
    return ToText(ToCharacters(StringExt::Trim(trackName)).substr(0, maxLength));
}

bool TrackNameValidator::IsLongEnough(std::string_view trackName) {
    return ToCharacters(Trim(trackName)).size() >= minLength;
}

bool TrackNameValidator::IsTooShort(std::string_view trackName) {
    return !Trim(trackName).empty() && !IsLongEnough(trackName);
}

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
    if (answer != AlertPopup::Button::Yes) throw Rejection("Cancelled by user");
}
