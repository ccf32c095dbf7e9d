#pragma once

#include "game/backend/ZNFile.h"
#include "server/Storage.h"

#include <optional>
#include <string>
#include <vector>

namespace BackEnd {

/// A run that a player has sent, as its frames tell it: the request that brings it can claim anything.
struct UploadedRun {
    /// What the request says of it.
    struct Claim {
        std::string levelId;
        std::optional<double> time;  ///< at the finish line; none for a run that did not come there
        double distance = 0;         ///< in metres
    };

    double seconds = 0;  ///< from the start to the last frame: it cannot have begun later than so long ago

    /// Looks at the run among a request's files, and packs it. Refused is one that nobody can have ridden on
    /// the level, and one that is not what the request says. Without files there is nothing to tell yet.
    static UploadedRun Take(Storage& storage, const Claim& claim, std::vector<ZarvoNet::ZNFile>& files);
};

}  // namespace BackEnd
