#pragma once

#include "engine/data/Template.h"
#include "engine/ui/ScrollView.h"
#include "game/backend/api/Versus.h"
#include "game/menus/Menu.h"
#include "game/menus/TabBar.h"
#include "game/menus/boards/BoardList.h"

/// The trophy board: the players of one league, the player's own at first. It begins where he stands.
class VersusLeaderboardMenu : public Menu<VersusLeaderboardMenu> {
public:
    using Score = ZarvoNet::API::Qrux::Versus::Score;

    Engine::Ref<BoardList> list;
    Engine::Ref<TabBar> tabs;                ///< the highest league on top
    Engine::Ref<Engine::ScrollView> column;  ///< with the tabs
    std::shared_ptr<Engine::Template> tabTemplate;
    Engine::Ref<Engine::Text> leagueName;
    Engine::Ref<Engine::SceneObject> showTopPlayersButton,
        showYourPositionButton;  ///< in his league, one of them

    void Init();

    std::string localizedTitle() const override;
    void OnFrame() override;

    void OnChooseTab(int tab);
    void OnClickFindMe() { ShowAround(true); }
    void OnClickShowTopOfLeaderboard() { ShowAround(false); }
    void OnClickRetry();

    /// Puts a player where his trophies belong, before those who have as many, and numbers all anew. Rows
    /// without a known place keep none.
    static void Insert(std::vector<Score>& scores, Score player);

    ENGINE_DESCRIBE(VersusLeaderboardMenu, (Menu), list, tabs, column, tabTemplate, leagueName,
                    showTopPlayersButton, showYourPositionButton, OnChooseTab, OnClickFindMe,
                    OnClickShowTopOfLeaderboard, OnClickRetry)

private:
    void AddTabs(const std::vector<int>& floors);
    /// The server tells which leagues there are.
    void ShowLeagues(bool areKnown) const;
    void ShowAround(bool isAroundPlayer);
    void UpdateLeaderboard(int tier);
    void ShowScores(std::vector<Score> scores);

    int chosenTier = 0;    ///< 0 until the server has told the player's own
    int revealedTier = 0;  ///< whose tab has been scrolled into view
    bool isAroundPlayer = true;
    Engine::Ref<CancelableRequest> request;
};
