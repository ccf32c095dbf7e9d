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

    void BeforeSave() override;
    /// What was done on both devices adds up, and what was reached or claimed on either stays so.
    void Join(const Missions& one, const Missions& other);

    ENGINE_DESCRIBE(Missions, (IUserData), dailyGoals, completedTrackChallenges, receivedDailyMissionsTime)
};

}  // namespace ZarvoNet::Qrux::UserData
