#pragma once

#include "game/backend/IUserData.h"
#include "game/missions/DailyGoal.h"

#include <vector>

namespace ZarvoNet::Qrux::UserData {

/// The player's goals for today, and the challenges that he has ever completed.
struct Missions : IUserData {
    std::vector<DailyGoal> dailyGoals;
    std::vector<std::string> completedTrackChallenges;  ///< their ids
    Engine::DateTime receivedDailyMissionsTime;         ///< by the server's clock

    /// None when the player no longer has it.
    DailyGoal* Find(const DailyGoal::Key& goal);

    /// What was done or claimed on either device stays so.
    void Join(const IUserData& other) override;

    ENGINE_DESCRIBE(Missions, (IUserData), dailyGoals, completedTrackChallenges, receivedDailyMissionsTime)
};

}  // namespace ZarvoNet::Qrux::UserData
