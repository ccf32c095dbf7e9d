#include "game/levels/TrackGenerator.h"

#include <cmath>

#include <gtest/gtest.h>

TEST(TrackGeneratorTest, EveryTrackCanBeRidden) {
    for (int seed = 0; seed < 60; ++seed) {
        SCOPED_TRACE(seed);
        TrackGenerator::Settings settings;
        settings.difficulty = static_cast<float>(seed % 11) / 10;
        const TrackData track = TrackGenerator(seed).Generate(settings);

        // Laps fit together, and the racers start on level ground.
        EXPECT_NEAR(track.lapLength(), settings.length, 80);
        EXPECT_NEAR(track.points.back()->position.y, 0, 1e-4);
        for (float x = 0; x < 20; ++x) {
            ASSERT_NEAR(track.GetElevation(x), 0, 1e-4);
            ASSERT_NEAR(track.GetElevation(track.lapLength() - x), 0, 1e-4);
        }
        // No gaps and no walls: nothing is steeper than 30 degrees.
        float last = 0;
        for (float x = 0; x < track.lapLength(); x += 0.1f) {
            const float height = track.GetElevation(x);
            ASSERT_LT(std::abs(height - last), 0.058f) << x;
            last = height;
        }
    }
}

TEST(TrackGeneratorTest, ASeedAlwaysGivesTheSameTrack) {
    const auto heights = [](int seed) {
        TrackData track = TrackGenerator(seed).Generate({});
        track.BuildCache(1);
        return track.cachedHeights;
    };
    EXPECT_EQ(heights(1), heights(1));
    EXPECT_NE(heights(1), heights(2));
}
