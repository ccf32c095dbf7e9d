/*
 * Fills a level's meta from a draft or from the server's answer, and ties it to its file on the
 * device. A refresh asks the server for this one id and copies the answer over the old values.
 * Attempts that the server has not counted yet are added on each copy, so the shown numbers do not
 * drop back.
 */
#include "game/levels/LevelMeta.h"

#include "engine/core/Application.h"
#include "game/backend/GamePaths.h"
#include "game/backend/UnsyncedTrackStats.h"
#include "game/economy/BikePart.h"
#include "game/foundation/Cached.h"
#include "game/foundation/PathUtil.h"
#include "game/levels/DraftMeta.h"
#include "game/levels/TrackName.h"

#include <algorithm>

using Engine::Promise;
using ZarvoNet::API::Qrux::GetPublishedLevelsFromIds;
using ZarvoNet::API::Qrux::PublishedLevel;

namespace {

constexpr std::string_view metaEnding = ".meta.qrux";
constexpr std::string_view dataEnding = ".data.qrux";

}  // namespace

LevelMeta::LevelMeta(const DraftMeta& draft)
    : targetBikeTier(draft.targetBikeTier),
      environment(draft.environment),
      environmentVariation(draft.environmentVariation) {}

void LevelMeta::CopyFromLevel(const PublishedLevel& level) {
    updated = Engine::Application::Current().clock.utcNow();
    id = level.id;
    name = TrackName::Clean(level.name);
    creatorId = level.creatorId;
    creatorName = level.creatorName;
    // Limited while it still has 64 bits, so that a huge number cannot wrap in the cast; 0 becomes
    // 1.
    targetBikeTier = static_cast<int>(std::clamp<int64_t>(level.targetBikeTier, 1, BikePart::maxTier));
    laps = static_cast<int>(level.laps);
    environment = LevelEnvironmentTypeMethods::Parse(level.environment);
    environmentVariation = level.environmentVariation;
    uploaded = Utils::TimeUtil::MillisecondsToLocalDate(level.uploaded);
    isImmortalized = level.isImmortalized;
    ratingRatio = level.ratingRatio;
    ratingVotes = level.ratingVotes;
    // Needs the id set above. With 2 new attempts, a server that tells 7 of the player's and 5 of
    // all gives 9 and 7; the maximum lifts the latter to 9, since the player's own are among all.
    const int newAttempts = UnsyncedTrackStats::GetNewAttempts(id);
    playerAttempts = level.playerAttempts + newAttempts;
    globalAttempts = std::max(level.globalAttempts + newAttempts, playerAttempts);
    bestScore = level.bestScore;
    bestLapScore = level.bestLapScore;
    progress = level.progress;
    isFavorite = level.isFavorite;
    isLiked = level.isLiked;
}

// Counted here for whoever shows this meta, and by id for the next CopyFromLevel, which overwrites
// both numbers.
void LevelMeta::CountAttempt() {
    ++playerAttempts;
    ++globalAttempts;
    UnsyncedTrackStats::IncrementAttempts(id);
}

Promise<> LevelMeta::Cache() const {
    return Cached<LevelMeta>{*this}.Store();
}

Utils::Path LevelMeta::cachedPath() const {
    return GamePaths::cachedLevelMetas().WithFileName(Utils::PathUtil::FileNameOf(id) +
                                                      std::string(metaEnding));
}

Promise<> LevelMeta::OnCacheRefresh(Engine::Component& listener) {
    const GetPublishedLevelsFromIds::Request request{.levelIds = std::vector{id}};
    const auto answer = co_await GetPublishedLevelsFromIds::SendRequest(listener, request);
    // A level missing from the answer rejects the promise before anything is copied, so the old
    // values stay.
    const auto found = answer.levels.find(id);
    if (found == answer.levels.end()) throw Engine::Rejection("There is no such track");
    CopyFromLevel(found->second);
}

void LevelMeta::Collect(int extra) const {
    LimitFiles(GamePaths::cachedLevelMetas(), metaEnding, fileLimit + static_cast<size_t>(extra),
               [](const Utils::Path& file) {
                   const std::string name =
                       file.filename->substr(0, file.filename->size() - metaEnding.size());
                   // "a.meta.qrux" leads to "a.data.qrux". The data goes first: without its meta
                   // file nothing here would find it again.
                   Utils::FileUtil::SafeDeleteFile(file.WithFileName(name + std::string(dataEnding)));
                   Utils::FileUtil::SafeDeleteFile(file);
               });
}
