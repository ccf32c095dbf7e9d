/*
 * Opens the events menu once the player is signed in, and whenever it is shown asks the server for
 * the race events to tell how many are under way.
 */
#include "game/events/MainMenuEventsButton.h"

#include "engine/data/Type.h"
#include "engine/ui/LocalisedText.h"
#include "game/account/LoginPopup.h"
#include "game/backend/api/Events.h"
#include "game/events/EventsMenu.h"
#include "game/foundation/TimeUtil.h"

#include <algorithm>

using namespace Engine;
using ZarvoNet::API::Qrux::Events::GetRaceEvents;

ENGINE_TYPE(MainMenuEventsButton)

void MainMenuEventsButton::OpenEvents(bool highlightJamEvent) {
    LoginPopup::SignInFor([highlightJamEvent] { EventsMenu::Open()->highlightJamEvent = highlightJamEvent; });
}

void MainMenuEventsButton::OnShow() {
    GetRaceEvents::SendRequest(*this).Done(*this, [this](const GetRaceEvents::Response& answer) {
        // The server's clock decides what is under way, not the clock of the device. With no
        // active event the label still gets its text, with a count of 0.
        const auto now = Utils::TimeUtil::serverTime();
        const auto count = std::ranges::count_if(answer.raceEvents,
                                                 [&](const RaceEvent& event) { return event.IsActive(now); });
        liveLabel->SetParameter("COUNT", std::to_string(count));
        liveLabel->SetTerm("Menus/Events/LiveNow");
    });
}
