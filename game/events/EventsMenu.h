#pragma once

#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "game/backend/CancelableRequest.h"
#include "game/events/EventCard.h"
#include "game/menus/Menu.h"

/// All race events: those that run, the next ones, and the past ones with prizes that still wait.
class EventsMenu : public Menu<EventsMenu> {
public:
    std::shared_ptr<Engine::Template> eventTemplate;
    Engine::Ref<Engine::SceneObject> loadingScreen, eventScreen, errorScreen;  ///< one of them shows
    Engine::Ref<Engine::Text> errorLabel;
    // Each with a heading and a place for its cards.
    Engine::Ref<Engine::SceneObject> activeUpcoming, past;
    Engine::Ref<Engine::SceneObject> activeUpcomingCards, pastCards;
    Engine::Ref<Engine::ScrollView> row;  ///< of all cards

    bool highlightJamEvent = false;  ///< a goal of the player leads there
    int64_t openedEvent = 0;         ///< where he has been, and finds his way on when he comes back

    /// The name of an event as the title of its screens.
    static std::string TitleOf(const RaceEvent& event);

    std::string localizedTitle() const override;
    void OnCreate() override;
    void BeforeEnter() override { DownloadEvents(); }
    void OnLeave() override { highlightJamEvent = false; }
    /// The headings stay in sight while their cards pass below them.
    void OnFrame() override;
    void OnClickTryAgain() { DownloadEvents(); }

    ENGINE_DESCRIBE(EventsMenu, (Menu), eventTemplate, loadingScreen, eventScreen, errorScreen, errorLabel,
                    activeUpcoming, past, activeUpcomingCards, pastCards, row, OnClickTryAgain)

private:
    using Events = std::vector<RaceEvent>;

    void ShowTime();
    void DownloadEvents();
    void ShowEvents(Events events);
    EventCard& AddCard(const RaceEvent& event, const Engine::DateTime& now);
    void FindUnclaimedPrizes(std::vector<Engine::Ref<EventCard>> cards);
    void ShowError(const Engine::Failure& failure);
    void ShowOnly(const Engine::SceneObject* screen);

    Engine::Ref<CancelableRequest> request;
    Engine::Ref<EventCard> cardToReveal;  ///< as soon as the cards are seen; keys go on there
    Engine::DateTime shownTime;           ///< of the server, at which the cards stand
};
