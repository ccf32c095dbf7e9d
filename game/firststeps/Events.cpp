/*
 * Tells the player about race events at three moments: when a live jam stands among the event
 * cards, when he enters a jam, and when an event race has given its time. Begin hooks into both
 * menus before they enter and starts a routine on each, which waits for the menu's content and
 * then looks for the jam. Flags in the onboarding record keep a message from being repeated.
 */
#include "game/firststeps/Events.h"

#include "game/backend/UserDataManager.h"
#include "game/backend/records/Onboarding.h"
#include "game/events/EventEndRaceMenu.h"
#include "game/events/EventTracksMenu.h"
#include "game/firststeps/Lessons.h"
#include "game/firststeps/Overlay.h"
#include "game/firststeps/Settings.h"
#include "game/services/Analytics.h"

#include <utility>

using namespace Engine;

namespace Onboarding::Events {
namespace {

// Overlay::SetPosition adds y to its usual height of 44, so the bubble stands at 84.
constexpr Vector2 bubblePlace{0, 40};

auto& record() {
    return UserDataManager::Get<ZarvoNet::Qrux::UserData::Onboarding>();
}

void OnShowJamEventCard(EventCard& jamEventCard) {
    if (skipOnboarding()) return;
    // The exchange sets the flag and returns its old value, so the card is explained only on the
    // first call that finds the flag unset.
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
    // When skipping, the first condition ends the test, and the flag stays as it is.
    if (skipOnboarding() || std::exchange(record().data.events.hasEnteredJamEvent, true)) return;
    Analytics::OnboardingEvent("enter_jam_event");
}

void OnEndRaceResult() {
    if (skipOnboarding()) return;
    if (!std::exchange(record().data.events.hasEnteredEventsMenu, true))
        Overlay::Show()
            .ShowText(Settings::Text("Events/Unlimited"))
            .SpeakBriefly(AnchorPresets::TopRight, {-40, -10}, 720)
            .PlaceSkip({0, 0}, {396, 56});
    record().Save();
}

// Both menus show nothing until the server has answered.

Routine FindJam(EventsMenu& menu) {
    co_await Until([&menu] { return menu.eventScreen->isActive(); });
    EventCard* jam = nullptr;
    // The first live jam in the order of the cards is kept; later ones are passed over. Without
    // one nothing is shown and no flag changes.
    menu.activeUpcomingCards->ForEach<EventCard>([&jam](EventCard& card) {
        if (!jam && card.liveView->isActive() && card.raceEvent().isJamEvent()) jam = &card;
    });
    if (jam) OnShowJamEventCard(*jam);
}

Routine FollowIntoEvent(EventTracksMenu& menu) {
    co_await Until([&menu] { return menu.trackScreen->isActive(); });
    // The event is asked for only now, after the wait, when the track screen is showing it.
    if (menu.shownEvent().isJamEvent()) OnEnterJamEvent();
}

}  // namespace

void Begin(Lessons& lessons) {
    using enum GameScreen::Moment;
    lessons.When<EventsMenu>(BeforeEnter, [](EventsMenu& menu) { menu.StartRoutine(FindJam(menu)); });
    lessons.When<EventTracksMenu>(BeforeEnter,
                                  [](EventTracksMenu& menu) { menu.StartRoutine(FollowIntoEvent(menu)); });
    News<EventTimeNews>().Add(lessons, [](const EventTimeNews&) { OnEndRaceResult(); });
}

}  // namespace Onboarding::Events
