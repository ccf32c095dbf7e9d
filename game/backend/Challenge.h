#pragma once

#include "engine/core/PerRun.h"
#include "engine/data/Describe.h"

#include <cstdint>
#include <optional>
#include <string>

/// One side of a versus match: the best run of a player on its track, and what the match did to his trophies.
struct Challenge {
    enum class Status : int32_t {
        Active,       ///< he may still race
        Finished,     ///< he is done; his opponent may not be
        Rewarded,     ///< the match is decided
        ToBeDeleted,  ///< and the server is about to forget it
    };
    BOOST_DESCRIBE_NESTED_ENUM(Status, Active, Finished, Rewarded, ToBeDeleted)

    std::string id;
    Status status{};
    int64_t creationDate = 0;  ///< in milliseconds since 1970 UTC
    std::string levelId;
    float secondsUsed = 0;             ///< of challengeSeconds
    std::optional<double> finishTime;  ///< in seconds; none while no run has reached the finish
    std::optional<double> distance;    ///< of the run that came farthest, in metres; none before one
    int challengeSeconds = 0;          ///< how long he may race, all runs together
    int trophiesBeforeChallenge = 0;
    int trophiesWonOrLost = 0;   ///< negative when lost
    int tierAfterChallenge = 0;  ///< from 1
    std::string blobKey;         ///< of the run, for GetBlob
    bool isTutorial = false;
    bool isCheating = false;

    // How long a side may race, in seconds. Developers can set another time; 0 for none.
    static inline Engine::PerRun<int> debugChallengeSeconds;
    static inline Engine::PerRun<int> debugTutorialChallengeSeconds;
    static int defaultChallengeSeconds();
    static int defaultTutorialChallengeSeconds();
    static bool isDebuggingChallengeSeconds();
    static bool isDebuggingTutorialChallengeSeconds();

    int trophiesAfterChallenge() const;
    bool isCompleted() const { return status != Status::Active; }
    /// -1 when this side was faster, 1 when the other was, 0 when nobody was.
    int CompareTo(const Challenge& other) const;
    /// With its sign, which for 0 tells whether the match was lost.
    std::string GetTrophiesWonOrLostText(bool wonOrDraw) const;

    ENGINE_DESCRIBE(Challenge, (), id, status, creationDate, levelId, secondsUsed, finishTime, distance,
                    challengeSeconds, trophiesBeforeChallenge, trophiesWonOrLost, tierAfterChallenge, blobKey,
                    isTutorial, isCheating)
};
