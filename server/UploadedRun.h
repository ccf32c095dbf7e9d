#pragma once

#include "game/backend/ZNFile.h"
#include "server/Storage.h"

#include <optional>
#include <string>
#include <vector>

namespace BackEnd {

/// A run that a player offers, as the request claims it, or one that he has sent, as its frames tell it.
struct UploadedRun {
    /// What the request says of it.
    struct Claim {
        std::string levelId;
        std::optional<double> time;  ///< at the finish line; none for a run that did not come there
        double distance = 0;         ///< in metres
    };

    std::optional<double> time;
    double distance = 0;

    /// Looks at the run that comes with a request, and packs it. From then on only the run itself counts;
    /// refused is one that nobody can have ridden on the level.
    static UploadedRun Take(Storage& storage, const Claim& claim, std::vector<ZarvoNet::ZNFile>& files);
};

}  // namespace BackEnd
