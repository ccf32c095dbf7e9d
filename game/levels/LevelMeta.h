#pragma once

#include "game/backend/api/Tracks.h"
#include "game/foundation/Path.h"
#include "game/levels/LevelEnvironmentType.h"

struct DraftMeta;

/// What there is to know of a level beside its track. The server tells it of published levels, and it is kept
/// in a file for a while: see Cached. Attempts include those that the server has not been told of yet.
struct LevelMeta {
    Engine::DateTime updated;  ///< when the server told it, in UTC
    std::string id;            ///< none for a draft
    std::string name;
    std::string creatorId;
    std::string creatorName;
    int targetBikeTier = 1;  ///< the bikes that the track is made for, from 1 up
    int laps = 0;
    LevelEnvironmentType environment{};
    std::string environmentVariation = "default";  ///< names one of the LevelEffects
    Engine::DateTime uploaded;                     ///< in local time
    bool isImmortalized = false;                   ///< its creator can no longer delete it
    float ratingRatio = 0;
    int64_t ratingVotes = 0;
    int64_t globalAttempts = 0;

    // The player's own.
    int64_t playerAttempts = 0;
    int64_t bestScore = 0;
    int64_t bestLapScore = 0;
    ZarvoNet::API::Qrux::LevelProgress progress{};
    bool isFavorite = false;
    std::optional<bool> isLiked;  ///< none until the player has rated it

    LevelMeta() = default;
    /// Of a draft that is ridden or edited.
    explicit LevelMeta(const DraftMeta& draft);
    explicit LevelMeta(const ZarvoNet::API::Qrux::PublishedLevel& level) { CopyFromLevel(level); }

    void CopyFromLevel(const ZarvoNet::API::Qrux::PublishedLevel& level);

    /// The player begins a race on it. The server is told later.
    void CountAttempt();

    /// Keeps this as the newest state of the level on the device.
    Engine::Promise<> Cache() const;

    // --- For Cached

    static constexpr float cachedDefaultDuration = 600;
    static constexpr size_t fileLimit = 30;
    Utils::Path cachedPath() const;
    bool IsCacheValid(const LevelMeta& loaded) const { return loaded.id == id; }
    Engine::Promise<> OnCacheRefresh(Engine::Component& listener);
    /// Leaves the newest files, up to the limit and some more. Each one takes the level's data along.
    void Collect(int extra) const;

    void OnRead() { uploaded = uploaded.kind == Engine::DateTime::Kind::Utc ? uploaded.ToLocal() : uploaded; }
    ENGINE_DESCRIBE(LevelMeta, (), updated, id, name, creatorId, creatorName, targetBikeTier, laps,
                    environment, environmentVariation, uploaded, isImmortalized, ratingRatio, ratingVotes,
                    globalAttempts, playerAttempts, bestScore, bestLapScore, progress, isFavorite, isLiked)
};
