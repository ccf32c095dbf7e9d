#pragma once

#include "engine/core/Promise.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "game/backend/TrophyCount.h"
#include "game/menus/Menu.h"

class MainMenuVersusButton;

/// The hub: from here the player goes to races and to all other screens, and he comes back to it after each.
/// The TopBar over it tells who he is and what he owns.
class MainMenu : public Menu<MainMenu> {
public:
    Engine::Ref<Engine::Text> trackLabel;                ///< comes next in the career
    Engine::Ref<Engine::Text> challengesCompletedLabel;  ///< how many of all in the career

    Engine::Ref<Engine::SceneObject> trophyNode;  ///< only for those who are signed in
    Engine::Ref<Engine::Text> trophyLabel;        ///< is seen as soon as the server has answered

    Engine::Ref<MainMenuVersusButton> versusButton;

    // The gear bag that is opening.
    Engine::Ref<Engine::SceneObject> lootboxNode;
    Engine::Ref<Engine::Picture> lootboxGearBag;
    Engine::Ref<Engine::Text> lootboxNameLabel, lootboxTimeLabel, lootboxCostLabel;
    Engine::Ref<Engine::SceneObject> lootboxUnlockNode, lootboxOpenNode;  ///< one of them shows

    /// Waits for what the store needs, and opens it.
    static void OpenStore();
    /// Goes where a daily goal leads: "career", "versus" or "events".
    static void Follow(std::string_view deeplink);

    /// It comes together with the player's racer.
    bool isDoneLoading() const override;
    void BeforeEnter() override;
    void OnEnter() override;
    void OnFrame() override;

    void UpdateMissionsCompleted();
    void DownloadTrophyCount();
    void SetTrophyCount(const TrophyCount& count);
    /// What a match has brought counts at once; then the server is asked.
    void WonOrLostTrophies(int change);
    void UpdateLootbox();

    void OnClickCareer();
    void OnClickTracks();
    void OnClickVersus();
    void OnClickLeaderboardButton();
    void OnClickStore() { OpenStore(); }
    void OnClickOpenLootbox();
    void OnClickGearBoxInfo();

    ENGINE_DESCRIBE(MainMenu, (Menu), trackLabel, challengesCompletedLabel, trophyNode, trophyLabel,
                    versusButton, lootboxNode, lootboxGearBag, lootboxNameLabel, lootboxTimeLabel,
                    lootboxCostLabel, lootboxUnlockNode, lootboxOpenNode, OnClickCareer, OnClickTracks,
                    OnClickVersus, OnClickLeaderboardButton, OnClickStore, OnClickOpenLootbox,
                    OnClickGearBoxInfo)

private:
    void ShowTrophies();
    double nextBagUpdate = 0;
};
