#pragma once

#include "game/backend/IUserData.h"
#include "game/backend/Shares.h"

#include <cstdint>

namespace ZarvoNet::Qrux::UserData {

/// What the player has done, in numbers.
struct Stats : IPublicUserData {
    int64_t totalAttempts = 0;  ///< career races begun
    int64_t tracksPlayed = 0;
    int64_t backflips = 0;
    int64_t frontflips = 0;
    int64_t crashes = 0;
    double timePlayed = 0;        ///< seconds on all tracks
    double distanceTraveled = 0;  ///< metres there
    double averageFps = 0;        ///< in the last one
    int attemptsOnCurrentLevel = 0;
    int versusMatchesPlayed = 0;  ///< as the server counts them
    int eventRacesFinished = 0;
    int versusLootBoxesRecieved = 0;
    int storeLootBoxesRecieved = 0;
    bool hasChosenProfilePicture = false;
    bool isCheating = false;  ///< he has altered race results with developer settings
    Shares shares;            ///< of what adds up on all devices

    void OnLoad() override;
    void BeforeSave() override;

    bool isVersusTutorialCompleted() const { return versusMatchesPlayed > 0; }
    /// What was counted on both devices adds up. Of the last race the later one tells.
    static constexpr bool changesAsOne = true;  // the numbers and their shares
    void Join(const Stats& one, const Stats& other);

    ENGINE_DESCRIBE(Stats, (IPublicUserData), totalAttempts, tracksPlayed, backflips, frontflips, crashes,
                    timePlayed, distanceTraveled, averageFps, attemptsOnCurrentLevel, versusMatchesPlayed,
                    eventRacesFinished, versusLootBoxesRecieved, storeLootBoxesRecieved,
                    hasChosenProfilePicture, isCheating, shares)
};

}  // namespace ZarvoNet::Qrux::UserData
