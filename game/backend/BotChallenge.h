#pragma once

#include "engine/data/Describe.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

/// An opponent in versus that the computer plays: stored runs on one track. Each list has one entry for each
/// run.
struct BotChallenge {
    int64_t id = 0;  ///< from 1
    std::string levelId;
    int trophies = 0;
    std::vector<std::optional<double>> finishTimes;  ///< in seconds; none for a run that did not finish
    std::vector<double> distances;                   ///< in metres
    std::vector<float> secondsUsed;
    std::vector<std::string> blobKeys;  ///< for GetBlob

    size_t numReplays() const { return blobKeys.size(); }

    ENGINE_DESCRIBE(BotChallenge, (), id, levelId, trophies, finishTimes, distances, secondsUsed, blobKeys)
};
