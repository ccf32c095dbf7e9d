/*
 * Checks rounding, blending and angles on plain numbers, mostly at the edges where a simple
 * formula would go wrong.
 */
#include "engine/math/Scalar.h"

#include <cmath>
#include <limits>

#include <gtest/gtest.h>

using namespace Engine;

TEST(Scalar, RoundsHalvesToTheEvenNeighbour) {
    for (const auto& [value, rounded] : {std::pair{0.5f, 0.0f}, {1.5f, 2.0f}, {2.5f, 2.0f}, {-2.5f, -2.0f}})
        EXPECT_EQ(Round(value), rounded) << value;
    EXPECT_EQ(RoundToInt(2.5), 2);
    EXPECT_EQ(Truncate(-2.9), -2);
    // Out of range it stops at the largest int, and NaN gives 0; a bare cast would be undefined
    // for both.
    EXPECT_EQ(Truncate(1e20), std::numeric_limits<int>::max());
    EXPECT_EQ(Truncate(std::nan("")), 0);
}

TEST(Scalar, BlendsAndMovesWithinBounds) {
    EXPECT_EQ(Lerp(2.0f, 4.0f, 1.5f), 4);
    EXPECT_EQ(LerpUnclamped(2.0f, 4.0f, 1.5f), 5);
    EXPECT_EQ(InverseLerp(-70, -5, -80), 0);
    // The range may run downwards: (2.5 - 10) / (0 - 10) = 0.75.
    EXPECT_EQ(InverseLerp(10, 0, 2.5f), 0.75f);
    // An empty range must not divide by zero.
    EXPECT_EQ(InverseLerp(3, 3, 3), 0);
    EXPECT_EQ(MoveTowards(1, -4, 2), -1);
    EXPECT_EQ(MoveTowards(1, 2, 5), 2);
    EXPECT_EQ(Repeat(-90, 360), 270);
    // It turns back at 80 and again at 160: 100 gives 160 - 100 = 60.
    for (const auto& [value, result] :
         {std::pair{30.0f, 30.0f}, {100.0f, 60.0f}, {170.0f, 10.0f}, {-10.0f, 10.0f}})
        EXPECT_EQ(PingPong(value, 80), result) << value;
}

TEST(Scalar, TurnsAnglesTheShorterWay) {
    EXPECT_EQ(DeltaAngle(350, 10), 20);
    EXPECT_EQ(DeltaAngle(10, 350), -20);
    EXPECT_EQ(DeltaAngle(0, -180), 180);
    // The result is not wrapped, so it is 360 and not 0.
    EXPECT_EQ(LerpAngle(350, 10, 0.5f), 360);
    EXPECT_EQ(LerpAngle(10, -710, 0.5f), 10);
}
