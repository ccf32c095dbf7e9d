/*
 * Turns the run that comes with a request into a time and a distance read from its own frames.
 * Take decodes the file, has the rules of the level check it, and puts the packed form in its
 * place; a run that cannot be decoded ends in a Refusal.
 */
#include "server/UploadedRun.h"

#include "game/foundation/Packing.h"
#include "game/simulation/Replay.h"
#include "server/Call.h"
#include "server/Courses.h"

#include <algorithm>

namespace BackEnd {
namespace {

// How far it came up to the finish.
double DistanceOf(const Replay& run) {
    const auto placeOf = [](const PlayerSnapshot& frame) { return frame.bike.frame.position.x; };
    // A header that says 900 with frames that reach only 850 gives 850.
    return std::min(run.header.distanceTraveled, placeOf(std::ranges::max(run.snapshots, {}, placeOf)));
}

}  // namespace

UploadedRun UploadedRun::Take(Storage& storage, const Claim& claim, std::vector<ZarvoNet::ZNFile>& files) {
    constexpr size_t largestRun = 4'500'000;  // one of 15 minutes, in bytes
    const auto refuse = [](const std::string& why) {
        return Refusal(ResponseStatus::WRONG_PARAMETERS, "The run " + why);
    };
    // No file yet: StoreRun needs the claim to decide whether to ask for one.
    if (files.empty()) return {.time = claim.time, .distance = claim.distance};
    if (files.size() > 1) throw refuse("does not come alone");
    std::string& data = files.front().data;
    if (data.size() > largestRun) throw refuse("is too long");
    UploadedRun taken;
    try {
        const auto rules = Courses::RulesOf(storage, claim.levelId);
        const Replay run(data, 0);
        rules->RequireRidden(run);
        if (run.header.didFinish) taken.time = rules->FinishTimeOf(run);
        taken.distance = DistanceOf(run);
    } catch (const Engine::FormatError& error) {
        throw refuse("cannot be taken: " + std::string(error.what()));
    } catch (const Engine::EndOfStreamError&) {
        throw refuse("is not whole");
    }
    // This changes the caller's file in place, so it has to come after the decoding.
    data = Utils::Packing::Pack(data);
    return taken;
}

}  // namespace BackEnd
