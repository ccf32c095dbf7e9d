#pragma once

#include "game/backend/CancelableRequest.h"
#include "game/events/EventTrackCard.h"
#include "game/events/EventsMenu.h"

/// The tracks of a race event. Entering gives the player his free sessions, also those that become due while
/// the menu is open.
class EventTracksMenu : public Menu<EventTracksMenu> {
public:
    std::shared_ptr<Engine::Template> trackTemplate;
    Engine::Ref<Engine::SceneObject> cards;                                    ///< takes the cards
    Engine::Ref<Engine::SceneObject> loadingScreen, trackScreen, errorScreen;  ///< one of them shows
    Engine::Ref<Engine::Text> errorLabel;
    Engine::Ref<Engine::SceneObject> overallButton;  ///< only for several tracks

    void Init(std::shared_ptr<RaceEvent> event);
    const RaceEvent& shownEvent() const { return *raceEvent; }

    std::string localizedTitle() const override { return EventsMenu::TitleOf(*raceEvent); }
    void OnCreate() override;
    void BeforeEnter() override { Load(); }
    void OnFrame() override;
    void OnClickTryAgain() { Load(); }
    void OnClickOverallLeaderboard();

    ENGINE_DESCRIBE(EventTracksMenu, (Menu), trackTemplate, cards, loadingScreen, trackScreen, errorScreen,
                    errorLabel, overallButton, OnClickTryAgain, OnClickOverallLeaderboard)

private:
    void Load();
    void DownloadTracks();
    void EnterEvent();
    void DownloadRanks();
    void ShowRanks();
    void TryShowTracks();
    void ShowError(const std::string& message);
    void ShowOnly(const Engine::SceneObject* screen);

    std::shared_ptr<RaceEvent> raceEvent;
    std::vector<Engine::Ref<EventTrackCard>> tracks;  ///< none until their levels are known
    bool hasEntered = false;                          ///< the server has told the player's sessions
    bool isEntering = false;
    Engine::DateTime lastEntry;       ///< by the server's clock
    Engine::DateTime nextEntryAfter;  ///< not before this, as the last one has failed

    std::string nationKey, regionKey;  ///< of the player when the ranks were asked for
    Engine::Ref<CancelableRequest> rankRequest;
    std::vector<BoardRank> ranks;  ///< of one track after the other
    size_t boardsPerTrack = 0;     ///< in that list
};
