#include "game/firststeps/Events.h"

#include "game/backend/UserDataManager.h"
#include "game/backend/records/Onboarding.h"
#include "game/events/EventCard.h"
#include "game/firststeps/Overlay.h"
#include "game/firststeps/Settings.h"
#include "game/services/Analytics.h"

#include <utility>

namespace Onboarding::Events {
namespace {

constexpr Engine::Vector2 bubblePlace{0, 40};

auto& record() {
    return UserDataManager::Get<ZarvoNet::Qrux::UserData::Onboarding>();
}

}  // namespace

void OnShowJamEventCard(EventCard& jamEventCard) {
    if (skipOnboarding()) return;
    if (!std::exchange(record().data.events.hasEnteredEventsMenu, true)) {
        Analytics::OnboardingEvent("show_jam_event_card");
        Overlay::Show()
            .ShowText(Settings::Text("Events/Jam"))
            .SetPosition(AnchorPresets::BottomRight, bubblePlace)
            .BlockScreen()
            .CloneOnTop(jamEventCard.object())
            .ShowArrowAtRelativeOffset(jamEventCard.object(), 180, {1, 0.3f});
    }
    record().Save();
}

void OnEnterJamEvent() {
    if (skipOnboarding() || std::exchange(record().data.events.hasEnteredJamEvent, true)) return;
    Analytics::OnboardingEvent("enter_jam_event");
}

void OnEndRaceResult() {
    if (skipOnboarding()) return;
    if (!std::exchange(record().data.events.hasEnteredEventsMenu, true))
        Overlay::Show()
            .ShowText(Settings::Text("Events/Unlimited"))
            .SetPosition(AnchorPresets::BottomCenter, bubblePlace);
    record().Save();
}

void OnGoOn() {
    Overlay::Hide();
}

}  // namespace Onboarding::Events
