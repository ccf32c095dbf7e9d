/*
 * Downloads the events whenever the menu is entered, sorts them and makes a card for each that has
 * tracks. If past ones may have unclaimed prizes, it first asks for the player's places, and the
 * cards stay hidden until the answer. OnFrame then moves the times and headings and scrolls to the
 * card to reveal. When an event changes its state while the menu is open, the download starts
 * over.
 */
#include "game/events/EventsMenu.h"

#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/ui/Chooser.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Rectangle.h"
#include "game/backend/ErrorUtil.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Events.h"
#include "game/backend/api/Highscores.h"
#include "game/economy/records/RaceEvents.h"
#include "game/foundation/TimeUtil.h"

#include <algorithm>

#include <boost/algorithm/string/case_conv.hpp>

using namespace Engine;
using ZarvoNet::API::Qrux::GetLeaderboardRank;
using ZarvoNet::API::Qrux::Events::GetRaceEvents;
using ZarvoNet::Qrux::UserData::RaceEvents;

ENGINE_TYPE(EventsMenu)

namespace {

// Sort compares these values, so their order is the order of the cards.
enum class State { Active, Upcoming, Past };

// What is neither active nor over counts as upcoming.
State StateOf(const RaceEvent& event, const DateTime& now) {
    return event.IsActive(now) ? State::Active : event.HasEnded(now) ? State::Past : State::Upcoming;
}

/// Those that run first, then those to come, each by their start; then the past ones, the latest first.
void Sort(std::vector<RaceEvent>& events, const DateTime& now) {
    const auto order = [&](const RaceEvent& event) {
        const State state = StateOf(event, now);
        // Negating the end turns the order round for past events: of the ends 10 and 20, -20 comes
        // before -10. Both branches must yield the same type.
        return std::pair(state, state == State::Past ? -event.endDate : event.startDate);
    };
    // Events with equal keys keep the order in which the server sent them.
    std::ranges::stable_sort(events, {}, order);
}

}  // namespace

std::string EventsMenu::TitleOf(const RaceEvent& event) {
    return boost::algorithm::to_upper_copy(event.name);
}

std::string EventsMenu::localizedTitle() const {
    return Localisation::Text("Menus/Events/Title");
}

void EventsMenu::OnCreate() {
    Menu::OnCreate();
    allowChildMenus = true;
}

void EventsMenu::OnFrame() {
    ShowTime();
    if (cardToReveal && eventScreen->isActive()) {
        // The cards may be new in this frame; Reveal needs their final places, so the layout
        // cannot wait.
        LayOut(*eventScreen->Find<Rectangle>());
        // Emptied on use, so that the row scrolls there once and the player can then move on
        // freely.
        const EventCard& card = *std::exchange(cardToReveal, nullptr);
        row->Reveal(*card.object().Find<Rectangle>());
        Service<Chooser>().GoOn(*card.openButton);
    }
    constexpr float shortest = 280;
    const Vector3 edge = row->object().Find<Rectangle>()->worldCorners()[0];
    for (const SceneObject* group : {activeUpcoming.get(), past.get()}) {
        const Rectangle& whole = *group->Find<Rectangle>();
        // How far the group has passed beyond the edge of the row. In a group 1000 wide, 150
        // hidden shifts the label by 150, but 900 only by 720, which leaves it 280 of room. A
        // negative value gives 0. The inner max keeps the upper limit from falling below 0 in a
        // narrow group, which std::clamp does not allow.
        const float hidden = group->transform.ToLocal(edge).x - whole.rect().left();
        group->FindChild("Heading")->FindChild("Label")->Find<Rectangle>()->shift.x =
            std::clamp(hidden, 0.f, std::max(whole.size().x - shortest, 0.f));
    }
}

// Whoever waits for an event sees how it comes closer, and begins.
void EventsMenu::ShowTime() {
    const DateTime now = Utils::TimeUtil::serverTime();
    if (!eventScreen->isActive() || now - shownTime < TimeSpan::Seconds(1)) return;
    bool hasChanged = false;
    eventScreen->ForEach<EventCard>([&](EventCard& card) {
        // Measured against the time shown last, so a start or end between two updates is noticed.
        // The |= keeps a change found on an earlier card.
        hasChanged |= StateOf(card.raceEvent(), now) != StateOf(card.raceEvent(), shownTime);
        card.ShowTime(now);
    });
    shownTime = now;
    // Only after the loop, as this removes the cards that it walks through.
    if (hasChanged) DownloadEvents();
}

void EventsMenu::DownloadEvents() {
    ShowOnly(loadingScreen);
    activeUpcomingCards->RemoveChildren();
    pastCards->RemoveChildren();
    GetRaceEvents::SendRequest(*this, request, {})
        .Done(*this, [this](const GetRaceEvents::Response& answer) { ShowEvents(answer.raceEvents); })
        .Fail(*this, [this](const Failure& failure) { ShowError(failure); });
}

void EventsMenu::ShowEvents(Events events) {
    const DateTime now = Utils::TimeUtil::serverTime();
    const RaceEvents& record = UserDataManager::Get<RaceEvents>().data;
    Sort(events, now);
    shownTime = now;
    // Hidden until AddCard meets an event that is over, so no heading stands without cards.
    past->SetActive(false);
    bool hasShownJam = false;
    std::vector<Ref<EventCard>> cardsWithPrizes;
    for (const RaceEvent& event : events) {
        if (event.tracks.empty()) {
            Log::Warning("event " + std::to_string(event.id) + ": \"" + event.name +
                         "\" has no tracks! It will not be shown.");
            continue;
        }
        EventCard& card = AddCard(event, now);
        if (event.HasEnded(now) && event.hasPrizes() && !record.HasClaimedPrizes(event.id))
            cardsWithPrizes.emplace_back(card);
        // The exchange runs only for an active jam, so just the first one in the sorted order can
        // be highlighted.
        if (event.IsActiveJamEvent(now) && !std::exchange(hasShownJam, true))
            card.SetHighlighted(highlightJamEvent);
    }
    if (cardsWithPrizes.empty())
        ShowOnly(eventScreen);
    else
        FindUnclaimedPrizes(std::move(cardsWithPrizes));
}

EventCard& EventsMenu::AddCard(const RaceEvent& event, const DateTime& now) {
    if (event.HasEnded(now)) past->SetActive(true);
    SceneObject& list = event.HasEnded(now) ? *pastCards : *activeUpcomingCards;
    EventCard& card = *eventTemplate->Instantiate(&list).Find<EventCard>();
    // The card gets its own copy, since the list ends with ShowEvents.
    card.Init(std::make_shared<RaceEvent>(event), now);
    // This choice comes before a card with prizes, which is taken only when none is set.
    if (event.id == openedEvent) cardToReveal = card;
    return card;
}

void EventsMenu::FindUnclaimedPrizes(std::vector<Ref<EventCard>> cards) {
    GetLeaderboardRank::Request question;
    for (const EventCard* card : cards) question.boardIds.push_back(card->raceEvent().GetPrizesBoardId());
    GetLeaderboardRank::SendRequest(*this, request, question)
        .Done(
            *this,
            [this, cards](const GetLeaderboardRank::Response& answer) {
                ShowOnly(eventScreen);
                for (EventCard* card : cards) {
                    // The cards may have been removed while the request was under way.
                    if (!card) continue;
                    // Looked up by board, so the answer may leave some out or have another order.
                    // A place that wins nothing leaves the card unmarked.
                    const auto rank = std::ranges::find(answer.ranks, card->raceEvent().GetPrizesBoardId(),
                                                        &BoardRank::boardId);
                    if (rank == answer.ranks.end() || card->raceEvent().GetPrizesForRank(rank->rank).empty())
                        continue;
                    card->ShowUnclaimedPrizes();
                    // The cards come in sorted order, so this picks the event with prizes that
                    // ended last. OnFrame reveals it, now that the screen is active.
                    if (!cardToReveal) cardToReveal = card;
                }
            })
        .Fail(*this, [this](const Failure& failure) { ShowError(failure); });
}

void EventsMenu::ShowError(const Failure& failure) {
    errorLabel->text = ErrorUtil::GetUserMessage(failure);
    ShowOnly(errorScreen);
}

// The screen passed in must be one of these three, or none is left showing.
void EventsMenu::ShowOnly(const SceneObject* screen) {
    for (SceneObject* each : {loadingScreen.get(), eventScreen.get(), errorScreen.get()})
        each->SetActive(each == screen);
}
