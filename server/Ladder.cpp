/*
 * Hands out recorded runs of other players on a track and takes in a player's own.
 * AddLadderOperations registers both ways: ChooseRuns only reads, while an upload goes through
 * TakeRun, whose UploadedRun StoreRun then checks and writes. Both meet in the table ladderRuns,
 * where a player has one run for a track.
 */
#include "game/backend/api/Ladder.h"

#include "server/Operations.h"
#include "server/Secrets.h"
#include "server/UploadedRun.h"

#include <algorithm>

namespace BackEnd {
namespace {

using namespace ZarvoNet::API::Qrux::Ladder;
using For = Operations::For;

constexpr double longestTime = 900;  // in seconds
constexpr int mostRuns = 20;         // in an answer

// Percentile 0 brings the fastest runs, 1 the slowest. Of 100 runs, 0.5 with 5 wanted gives 0.5 *
// 95 = 47.5, cut to 47, hence places 48 to 52. With fewer runs than wanted the product is not
// above 0, and all come. The id puts equal times in a fixed order.
void ChooseRuns(Call& call, const MatchmakeReplays::Request& request, MatchmakeReplays::Response& answer) {
    const double share = request.percentile > 0 ? std::min(request.percentile, 1.0f) : 0;
    for (auto& [id, blobKey] : call.database.Select<std::string, std::string>(
             "SELECT id, blobKey FROM (SELECT id, blobKey, count(*) OVER () AS number, "
             "row_number() OVER (ORDER BY time, id) AS place FROM ladderRuns "
             "WHERE levelId = ?1 AND tier = ?2 AND settings = ?3 AND userId <> ?4 "
             "AND (NOT ?5 OR (bikeLevel <= ?6 AND skill <= ?7))) "
             "WHERE place > CAST(?8 * (number - ?9) AS INTEGER) ORDER BY place LIMIT ?9",
             request.levelId, request.tier, request.settings, call.userId, request.easyMode,
             request.bikeLevel, request.skill, share, std::clamp(request.numReplays, 0, mostRuns))) {
        answer.replayIds.push_back(std::move(id));
        answer.blobKeys.push_back(std::move(blobKey));
    }
}

UploadedRun TakeRun(Storage& storage, const UploadReplay::Request& request,
                    std::vector<ZarvoNet::ZNFile>& files) {
    return UploadedRun::Take(storage, {.levelId = request.levelId, .time = request.finishTime}, files);
}

void StoreRun(Call& call, const UploadReplay::Request& request, const UploadedRun& run,
              UploadReplay::Response& answer) {
    // A run without a time becomes 0, which the check below refuses; being negated, that check
    // refuses NaN too.
    const double time = run.time.value_or(0);
    if (request.settings.size() > 1000 || !(time > 0 && time <= longestTime))
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "This is no run for a ladder");
    if (!call.database.Find<int>("SELECT 1 FROM levels WHERE id = ?", request.levelId))
        throw Refusal(ResponseStatus::FAILED, "There is no such track");
    // The checks come before this, so that a bad run is refused before its file is asked for.
    if (!request.uploaded) return call.AskForFiles(answer);
    const std::string blobKey = call.AddBlob(call.File("blob"));
    // The older run goes whatever its tier and settings, even if it was faster.
    call.database.Run("DELETE FROM ladderRuns WHERE levelId = ? AND userId = ?", request.levelId,
                      call.userId);
    call.database.Run(
        "INSERT INTO ladderRuns (id, levelId, userId, tier, bikeLevel, skill, settings, time, blobKey) "
        "VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)",
        Secrets::NewText(), request.levelId, call.userId, request.tier, request.bikeLevel, request.skill,
        request.settings, time, blobKey);
}

}  // namespace

void AddLadderOperations(Operations& operations) {
    operations.Read<MatchmakeReplays>(For::Players, ChooseRuns);
    operations.Change<UploadReplay>(For::Players, StoreRun, TakeRun);
}

}  // namespace BackEnd
