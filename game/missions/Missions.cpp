#include "game/missions/Missions.h"

#include "game/backend/UserDataManager.h"
#include "game/missions/MissionManager.h"

#include <algorithm>

namespace ZarvoNet::Qrux::UserData {

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<Missions>();

DailyGoal* Missions::Find(const DailyGoal::Key& goal) {
    const auto found = std::ranges::find(dailyGoals, goal, &DailyGoal::key);
    return found == dailyGoals.end() ? nullptr : &*found;
}

void Missions::Join(const IUserData& other) {
    const auto& theirs = static_cast<const Missions&>(other);
    for (const std::string& id : theirs.completedTrackChallenges)
        if (std::ranges::find(completedTrackChallenges, id) == completedTrackChallenges.end())
            completedTrackChallenges.push_back(id);
    const auto endOf = [](const DailyGoal& goal) {
        return MissionManager::GetUniversalDailyGoalExpireTime(goal.receivedTime);
    };
    for (DailyGoal& goal : dailyGoals)
        for (const DailyGoal& their : theirs.dailyGoals) {
            if (goal.id != their.id || endOf(goal) != endOf(their)) continue;
            goal.stored = std::max(goal.stored, their.stored);
            goal.stored2 = std::max(goal.stored2, their.stored2);
            goal.isCompleted |= their.isCompleted;
            goal.hasClaimedReward |= their.hasClaimedReward;
        }
}

}  // namespace ZarvoNet::Qrux::UserData
