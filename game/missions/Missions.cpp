/*
 * Holds the record of daily goals and completed track challenges, and joins two states of it, as
 * from two devices. Join first settles which day's goals hold, then adds from both sides the
 * progress, the challenges and the rewards still to be claimed.
 */
#include "game/missions/Missions.h"

#include "game/backend/UserDataManager.h"
#include "game/missions/MissionManager.h"

#include <algorithm>

namespace ZarvoNet::Qrux::UserData {

// Nobody reads the value; its initialiser is what makes the record known to UserDataManager.
[[maybe_unused]] static const bool isUserData = UserDataManager::Add<Missions>();

DailyGoal* Missions::Find(const DailyGoal::Key& goal) {
    const auto found = std::ranges::find(dailyGoals, goal, &DailyGoal::key);
    return found == dailyGoals.end() ? nullptr : &*found;
}

void Missions::BeforeSave() {
    for (DailyGoal& goal : dailyGoals) goal.BeforeSave();
}

void Missions::Join(const Missions& one, const Missions& other) {
    const auto endOf = [](const DailyGoal& goal) {
        return MissionManager::GetUniversalDailyGoalExpireTime(goal.receivedTime);
    };
    // Who still had the goals of an earlier day has changed nothing of the later ones. The time beside them
    // may have come from the other device.
    const auto lastOf = [](const Missions& side) {
        Engine::DateTime last;
        for (const DailyGoal& goal : side.dailyGoals) last = std::max(last, goal.receivedTime);
        return last;
    };
    const auto dayOf = MissionManager::GetUniversalDailyGoalExpireTime;
    // The later day wins as a whole. On the same day the goals already in this record stay, and
    // are joined below.
    if (dayOf(lastOf(one)) != dayOf(lastOf(other)))
        dailyGoals = (lastOf(one) < lastOf(other) ? other : one).dailyGoals;
    // RefreshDailyGoals goes by this time, so it has to fit the goals that were kept.
    if (!dailyGoals.empty() && dayOf(receivedDailyMissionsTime) != dayOf(lastOf(*this)))
        receivedDailyMissionsTime = lastOf(*this);
    for (const Missions* side : {&one, &other}) {
        for (const std::string& id : side->completedTrackChallenges)
            if (std::ranges::find(completedTrackChallenges, id) == completedTrackChallenges.end())
                completedTrackChallenges.push_back(id);
        for (const DailyGoal& their : side->dailyGoals) {
            const auto same = std::ranges::find_if(dailyGoals, [&](const DailyGoal& goal) {
                return goal.id == their.id && endOf(goal) == endOf(their);
            });
            // The goal may have been copied from this very side, so joining it with its equal must
            // change nothing.
            if (same != dailyGoals.end())
                same->Join(their);
            else if (their.isCompleted && !their.hasClaimedReward)
                dailyGoals.push_back(their);
        }
    }
}

}  // namespace ZarvoNet::Qrux::UserData
