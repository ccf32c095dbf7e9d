/*
 * Turns a goal of the design table into a DailyGoal and looks up its texts. The id is made from
 * levels, type and amount alone, so blueprints that agree in these share one id.
 */
#include "game/missions/DailyGoalBlueprint.h"

#include "engine/data/Format.h"
#include "engine/data/Localisation.h"

using Engine::Localisation::Text;

std::string DailyGoalBlueprint::missionId() const {
    std::string type = triggerType;
    std::erase(type, ' ');
    return Engine::Format("goal_{0}-{1}_{2}_{3}", minLevel, maxLevel, type, triggerAmount);
}

DailyGoal DailyGoalBlueprint::Create(const Engine::DateTime& now) const {
    DailyGoal goal;
    goal.id = missionId();
    goal.type = triggerType;
    goal.amount = triggerAmount;
    const auto* rules = DailyGoal::FindType(triggerType);
    // A goal that wants both events gets the amount twice: 3 means 3 of each and a total of 6.
    if (rules && rules->isForEachEvent) goal.amount2 = triggerAmount;
    goal.receivedTime = now;
    return goal;
}

std::string DailyGoalBlueprint::localizedName() const {
    return Text(nameLocalizationKey);
}

std::string DailyGoalBlueprint::localizedDescription() const {
    return Text(descriptionLocalizationKey, {{"0", std::to_string(triggerAmount)}});
}
