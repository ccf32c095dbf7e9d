#include "server/UploadedRun.h"

#include "game/foundation/Packing.h"
#include "game/simulation/Replay.h"
#include "server/Call.h"
#include "server/Courses.h"

#include <cmath>

namespace BackEnd {
namespace {

bool IsAsClaimed(const Replay& run, const UploadedRun::Claim& claim) {
    constexpr double timeTolerance = 0.01, wayTolerance = 3;  // seconds and metres
    const Replay::Header& told = run.header;
    if (claim.distance > static_cast<double>(told.distanceTraveled) + wayTolerance) return false;
    return !claim.time ||
           (told.didFinish && std::abs(static_cast<double>(told.finishTime) - *claim.time) <= timeTolerance);
}

}  // namespace

UploadedRun UploadedRun::Take(Storage& storage, const Claim& claim, std::vector<ZarvoNet::ZNFile>& files) {
    constexpr size_t largestRun = 4'500'000;  // one of 15 minutes, in bytes
    const auto refuse = [](const std::string& why) {
        return Refusal(ResponseStatus::WRONG_PARAMETERS, "The run " + why);
    };
    UploadedRun taken;
    if (files.empty()) return taken;
    const auto rules = Courses::RulesOf(storage, claim.levelId);
    for (ZarvoNet::ZNFile& file : files) {
        if (file.data.size() > largestRun) throw refuse("is too long");
        try {
            const Replay run(file.data, 0);
            rules->RequireRidden(run);
            if (!IsAsClaimed(run, claim)) throw refuse("is not what you say of it");
            taken.seconds = static_cast<double>(run.recordingLength());
        } catch (const Engine::FormatError& error) {
            throw refuse("cannot be taken: " + std::string(error.what()));
        } catch (const Engine::EndOfStreamError&) {
            throw refuse("is not whole");
        }
        file.data = Utils::Packing::Pack(file.data);
    }
    return taken;
}

}  // namespace BackEnd
