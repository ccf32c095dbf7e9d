#pragma once

#include "game/missions/challenges/TrackChallenge.h"

/// The challenges of all career tracks, by zone, track and number.
struct CareerChallenges {
    struct Track {
        std::vector<std::unique_ptr<TrackChallenge>> challenges;

        ENGINE_DESCRIBE(Track, (), challenges)
    };
    struct Zone {
        std::vector<Track> tracks;

        ENGINE_DESCRIBE(Zone, (), tracks)
    };
    std::vector<Zone> zones;

    /// Reads them from their file, each with its id and its texts. A fault raises an Engine::FormatError.
    static CareerChallenges Parse(std::string_view json);

    /// Zones and tracks count from 1. None for a track that there is not.
    const Track* GetTrack(int zoneNumber, int trackNumber) const;

    ENGINE_DESCRIBE(CareerChallenges, (), zones)
};
