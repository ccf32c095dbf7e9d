#pragma once

#include "engine/core/Routine.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/hub/PlayerMiniProfile.h"
#include "game/menus/Menu.h"

#include <optional>
#include <vector>

/// What the TopBar tells of the player: who he is, and in the main menu how much experience he has gained. It
/// leads to his garage, his daily goals and the options.
class HubBar : public Engine::Component {
public:
    using ProgressionResult = ZarvoNet::Qrux::UserData::PlayerProgression::ProgressionResult;

    Engine::Ref<PlayerMiniProfile> playerProfile;
    Engine::Ref<Engine::SceneObject> newLevel;      ///< flashes when the player reaches a level
    Engine::Ref<Engine::SceneObject> newLevelNote;  ///< for a moment, wherever he gets there
    Engine::Ref<Engine::Text> levelUpText;          ///< "REACHED LEVEL 7", on it
    /// Beside a title; neither leads to where he is.
    Engine::Ref<Engine::SceneObject> garageButton, dailyGoalsButton;

    // In the main menu and beside a title.
    std::vector<Engine::Ref<Engine::SceneObject>> garageButtonUnseenIcons, dailyGoalsButtonUnseenIcons;
    // In the main menu: how many goals are done.
    Engine::Ref<Engine::ProgressBar> dailyGoalsProgressBar;
    Engine::Ref<Engine::Text> dailyGoalsProgressLabel;

    /// It lies in the middle of the screen, or waits for a popup to close.
    bool isTellingNewLevel() const { return newLevelNote->isActiveItself() || newLevelTime > 0; }

    void OnCreate() override;
    void OnHide() override { isShowingGain = false; }  // with its routine
    void OnFrame() override;
    void OnClickDailyGoals();
    void OnClickGarage();
    void OnClickOptions();

    ENGINE_DESCRIBE(HubBar, (Engine::Component), playerProfile, newLevel, newLevelNote, levelUpText,
                    garageButton, dailyGoalsButton, garageButtonUnseenIcons, dailyGoalsButtonUnseenIcons,
                    dailyGoalsProgressBar, dailyGoalsProgressLabel, OnClickDailyGoals, OnClickGarage,
                    OnClickOptions)

private:
    void ShowDailyGoals() const;
    void ShowFor(const Menu<>& menu);
    void InitProfile();
    /// Experience is counted up as soon as the player is in the main menu.
    void AddXpProgress(const ProgressionResult& gain);
    Engine::Routine ShowGain();
    void ShowNewLevel();

    std::optional<ProgressionResult> xpProgress;  ///< not counted up yet
    bool isShowingGain = false;
    double newLevelTime = 0;          ///< seconds for which the player still sees that he has reached a level
    std::pair<int, int64_t> shownXp;  ///< level, and experience in it
};
