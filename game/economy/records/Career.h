#pragma once

#include "engine/data/OrderedMap.h"
#include "game/backend/IUserData.h"

#include <string>
#include <vector>

namespace ZarvoNet::Qrux::UserData {

/// How far the player has come in the career. Places count from 0, the first one; tracks count from 0 too,
/// zones from 1.
struct Career : IPublicUserData {
    static constexpr int lastZone = 6;        ///< that can be played
    static constexpr int tracksPerZone = 13;  ///< the last one is the race against the boss

    struct TrackProgress {
        int bestPlacement = -1;  ///< -1 until he has finished
        bool isUnlocked = false;
        bool won = false;  ///< once won, always won

        ENGINE_DESCRIBE(TrackProgress, (), bestPlacement, isUnlocked, won)
    };

    struct ZoneProgress {
        /// By the track's id, from a time when zones had no fixed places for tracks. CareerManager moves
        /// them.
        Engine::OrderedMap<std::string, TrackProgress> trackProgresses;
        std::vector<TrackProgress> trackProgressByIndex;
        int zoneNumber = 0;

        bool isUnlocked() const;
        int totalTracks() const { return static_cast<int>(trackProgressByIndex.size()); }
        int completedTracks() const;
        int tracksLeftToComplete() const { return totalTracks() - completedTracks(); }
        /// The number, from 1, of the track that comes next; 0 when all are won.
        int nextTrack() const { return tracksLeftToComplete() > 0 ? completedTracks() + 1 : 0; }
        /// None for a track that the zone does not have.
        TrackProgress* GetTrackProgress(int trackIndex);
        const TrackProgress* GetTrackProgress(int trackIndex) const;

        /// How much of a track is done, 0 to 1: a place on the podium and each challenge count.
        float GetNormalizedTrackCompletion(int trackIndex, int challenges, int completedChallenges) const;

        ENGINE_DESCRIBE(ZoneProgress, (), trackProgresses, trackProgressByIndex, zoneNumber)
    };

    std::vector<ZoneProgress> zones;

    /// Raises std::out_of_range for a zone that there is not.
    ZoneProgress& GetZoneProgress(int zoneNumber) { return zones.at(static_cast<size_t>(zoneNumber - 1)); }
    const ZoneProgress& GetZoneProgress(int zoneNumber) const {
        return zones.at(static_cast<size_t>(zoneNumber - 1));
    }
    const TrackProgress* GetTrackProgress(int zoneNumber, int trackIndex) const {
        return GetZoneProgress(zoneNumber).GetTrackProgress(trackIndex);
    }
    bool GetHasTrackPlacement(int zoneNumber, int trackIndex) const {
        return GetTrackPlacement(zoneNumber, trackIndex) != -1;
    }
    int GetTrackPlacement(int zoneNumber, int trackIndex) const;
    void SetBestTrackPlacement(int zoneNumber, int trackIndex, int placement, bool won);

    /// How many places open the next track.
    static int placesThatWin();
    /// Whether a place does. Only the first one beats a boss.
    static bool DidWinByPlacement(int placement, bool isBoss);
    /// Takes the result of a race. The first win counts even when its place is worse than an earlier one.
    void UpdateProgress(int trackIndex, int zoneNumber, int placement, bool didPlayerWin);

    /// The last zone that the player can reach without meeting a locked one.
    int lastUnlockedZone() const;
    int numCompletedTracks() const;

    void OnLoad() override;
    /// What was won on either device stays won, and the better place stays.
    void Join(const Career& one, const Career& other);

    ENGINE_DESCRIBE(Career, (IPublicUserData), zones)
};

}  // namespace ZarvoNet::Qrux::UserData
