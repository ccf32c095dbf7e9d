#pragma once

#include "game/missions/DailyGoal.h"

/// A goal that players of some levels get every day, as the design table has it.
struct DailyGoalBlueprint {
    int minLevel = 0, maxLevel = 0;  ///< both negative for the first goals of new players
    std::string triggerType;         ///< see DailyGoal::Type
    int triggerAmount = 0;
    std::string rewardId;
    std::string nameLocalizationKey;
    std::string descriptionLocalizationKey;
    std::string deeplink;  ///< where the goal can be reached: "career", "versus", "events" or nowhere

    bool isTutorialGoal() const { return minLevel < 0 && maxLevel < 0; }
    /// "goal_3-5_CareerWins_2"
    std::string missionId() const;
    DailyGoal Create(const Engine::DateTime& now) const;

    std::string localizedName() const;
    std::string localizedDescription() const;
};
