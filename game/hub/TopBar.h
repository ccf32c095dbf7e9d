#pragma once

#include "engine/core/Routine.h"
#include "engine/motion/Animator.h"
#include "engine/ui/CanvasGroup.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/hub/PlayerMiniProfile.h"

#include <optional>
#include <vector>

/// Lies over the menus. In the main menu it tells who the player is and what he owns, and leads to his garage
/// and his daily goals; over any other menu that wants it stand the way back, the menu's title, and the
/// wallet or ways to other screens (Menu::showsWallet).
class TopBar : public Engine::Component {
public:
    using ProgressionResult = ZarvoNet::Qrux::UserData::PlayerProgression::ProgressionResult;

    Engine::Ref<Engine::Animator> animator;
    Engine::Ref<Engine::CanvasGroup> group;
    Engine::Ref<Engine::SceneObject> mainMenuRoot, subMenuRoot;  ///< one of them shows

    Engine::Ref<PlayerMiniProfile> playerProfile;
    Engine::Ref<Engine::SceneObject> newLevel;  ///< flashes when the player reaches a level

    Engine::Ref<Engine::Text> menuTitleLabel;
    Engine::Ref<Engine::SceneObject> wallet, ways;  ///< one of them stands beside the title
    Engine::Ref<Engine::SceneObject> garageButton, dailyGoalsButton;

    // Of both views.
    std::vector<Engine::Ref<Engine::SceneObject>> garageButtonUnseenIcons, dailyGoalsButtonUnseenIcons;
    std::vector<Engine::Ref<Engine::Text>> dailyGoalsProgressLabels;

    /// None before it was first switched on.
    static TopBar* instance();
    /// Races switch it off.
    static bool isActive();
    static void SetActive(bool isActive);
    /// A daily goal was completed, or the player has seen it.
    static void SetDailyGoalProgressFlag(bool isUnseen);

    /// Shows what the current menu wants; nothing for one that wants no bar.
    void Show();
    void Hide();
    /// Experience is counted up as soon as the player is in the main menu.
    void AddXpProgress(const ProgressionResult& gain);

    void OnCreate() override;
    void OnHide() override { isShowingGain = false; }  // with its routine
    void OnFrame() override;
    void OnClickDailyGoals();
    void OnClickGarage();
    void OnClickOptions();
    void OnClickClose();

    ENGINE_DESCRIBE(TopBar, (Engine::Component), animator, group, mainMenuRoot, subMenuRoot, playerProfile,
                    newLevel, menuTitleLabel, wallet, ways, garageButton, dailyGoalsButton,
                    garageButtonUnseenIcons, dailyGoalsButtonUnseenIcons, dailyGoalsProgressLabels,
                    OnClickDailyGoals, OnClickGarage, OnClickOptions, OnClickClose)

private:
    void SetShown(bool isShown);
    void InitProfile();
    Engine::Routine ShowGain();

    std::optional<ProgressionResult> xpProgress;  ///< not counted up yet
    bool isShowingGain = false;
};
