#pragma once

#include "engine/ui/Plate.h"
#include "engine/ui/Slab.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/missions/DailyGoal.h"

/// The player wants to go where a daily goal can be reached: "career", "versus" or "events".
struct DailyGoalFollowed {
    std::string_view deeplink;
};

/// A daily goal in the list: how far it is, what it pays, and what the player can do about it.
class DailyGoalEntry : public Engine::Component {
public:
    Engine::Ref<Engine::Panel> openGround;
    Engine::Ref<Engine::Plate> claimedGround;
    Engine::Ref<Engine::SceneObject> allGround;  ///< of the goal that counts the others

    Engine::Ref<Engine::Plate> progressPlate;
    Engine::Ref<Engine::SceneObject> check;  ///< in the place of the progress when it is reached
    Engine::Ref<Engine::Text> progressText, goalName, goalDescription;
    Engine::Ref<Engine::Text> xpRewardText, softCurrencyRewardText, hardCurrencyRewardText;
    Engine::Ref<Engine::ProgressBar> progressSlider;
    // At most one of them shows.
    Engine::Ref<Engine::SceneObject> claimRoot, actionButton, claimedRoot, cup;

    std::string type;  ///< of the goal, as DailyGoal::Type names it

    void Init(const DailyGoal& goal);
    void OnClickClaim();
    void OnClickActionButton();

    ENGINE_DESCRIBE(DailyGoalEntry, (Engine::Component), openGround, claimedGround, allGround, progressPlate,
                    check, progressText, goalName, goalDescription, xpRewardText, softCurrencyRewardText,
                    hardCurrencyRewardText, progressSlider, claimRoot, actionButton, claimedRoot, cup,
                    OnClickClaim, OnClickActionButton)

private:
    DailyGoal::Key shownGoal;
    std::string deeplink;  ///< where the goal can be reached
};
