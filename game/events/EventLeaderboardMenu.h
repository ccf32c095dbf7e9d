#pragma once

#include "game/events/EventLeaderboardScroller.h"
#include "game/events/EventLeaderboardTab.h"
#include "game/events/EventsMenu.h"
#include "game/levels/LevelManager.h"
#include "game/menus/TabBar.h"

/// The times on a track of a race event, or the sums of all its tracks: of everybody, of the player's nation
/// and of his region.
class EventLeaderboardMenu : public Menu<EventLeaderboardMenu> {
public:
    Engine::Ref<Engine::Text> trackName;
    Engine::Ref<EventLeaderboardScroller> scroller;
    Engine::Ref<Engine::Rectangle> tabColumn;
    Engine::Ref<TabBar> tabBar;
    std::vector<Engine::Ref<EventLeaderboardTab>> tabs;  ///< in the order of EventLeaderboardType
    Engine::Ref<Engine::SceneObject> showTopPlayersButton, showYourPositionButton;
    Engine::Ref<Engine::SceneObject> prizesRoot;  ///< only where this board decides about prizes

    void InitTrack(std::shared_ptr<RaceEvent> event, size_t trackIndex, LevelManager::Meta level);
    void InitOverall(std::shared_ptr<RaceEvent> event);

    std::string localizedTitle() const override { return EventsMenu::TitleOf(*raceEvent); }
    /// Also when he comes back from a race: his times and places are others then.
    void BeforeEnter() override { DownloadRanks(); }
    /// Its tabs no longer fit when the player has moved to another nation or region.
    void OnFrame() override;

    void OnClickTab(int tab);
    void OnClickFindMe() { Show(selectedTab, false); }
    void OnClickShowTopOfLeaderboard() { Show(selectedTab, true); }
    void OnClickRetry();
    void OnClickPrizes();
    /// The player wants to race against somebody.
    void OnClickVS(const std::string& userId);

    ENGINE_DESCRIBE(EventLeaderboardMenu, (Menu), trackName, scroller, tabColumn, tabBar, tabs,
                    showTopPlayersButton, showYourPositionButton, prizesRoot, OnClickTab, OnClickFindMe,
                    OnClickShowTopOfLeaderboard, OnClickRetry, OnClickPrizes)

private:
    void Init(EventLeaderboardScroller::Board shownBoard);
    void DownloadRanks();
    void Show(size_t tab, bool shouldShowTop);

    std::shared_ptr<RaceEvent> raceEvent;
    EventLeaderboardScroller::Board board;
    LevelManager::Meta levelMeta;
    size_t selectedTab = 0;
    bool didDownloadRanks = false;
    std::string nationKey, regionKey;  ///< of the player when it was opened
};
