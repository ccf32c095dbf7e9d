/*
 * Asks the shapes that particles and wheels collide with, a line, a height map and a box, directly
 * for their intersections. For a segment, t tells how far along the path the hit lies; for a
 * sphere it is the distance from the centre to the surface divided by the radius.
 */
#include "game/physics/CollisionHeightMap.h"
#include "game/physics/Quad.h"

#include <limits>

#include <gtest/gtest.h>

using namespace VerletPhysics;

TEST(Line, IsHitFromItsFreeSideOnly) {
    const Line line({0, 1}, {2, 1});
    struct Case {
        double from, to;
        bool isHit;
        double t;
    };
    // The start of a path counts and its end does not: 2 to 1 misses and 1 to 0 hits at t = 0, so
    // a path cut in two at the line is hit once. The last two start below the line and miss.
    for (const Case& test : {Case{2, 0, true, 0.5}, Case{1, 0, true, 0}, Case{2, 1, false, 0},
                             Case{0.5, 0, false, 0}, Case{0, 2, false, 0}}) {
        IntersectionResult result;
        EXPECT_EQ(line.IntersectSegment({1, test.from}, {1, test.to}, result), test.isHit) << test.from;
        if (!test.isHit) continue;
        EXPECT_EQ(result.t, test.t);
        EXPECT_EQ(result.intersectionPoint, Vector2d(1, 1));
        EXPECT_EQ(result.normal, Vector2d(0, 1));
    }
}

TEST(CollisionHeightMap, IsALineBetweenEachTwoSamples) {
    // The samples lie at x = 0 and 0.5 with heights of 1 * 2 and 3 * 2, so the ground is 4 high at
    // x = 0.25.
    CollisionHeightMap ground({1, 3}, {0.5, 2});
    EXPECT_EQ(ground.GetHeightAt(1), 6);
    IntersectionResult result;
    EXPECT_TRUE(ground.IntersectSegment({0.25, 5}, {0.25, 3}, result));
    EXPECT_NEAR(result.intersectionPoint.y, 4, 1e-12);
    constexpr double nan = std::numeric_limits<double>::quiet_NaN();
    for (const double x : {-0.01, 0.5, 1e300, nan}) {  // only the line under the end counts
        EXPECT_FALSE(ground.IntersectSegment({0.25, 5}, {x, -10}, result)) << x;
        EXPECT_FALSE(ground.IntersectSphere({x * 3, 6}, {0, 0}, 0.01, result)) << x;
    }
    ground.SetData({});
    EXPECT_TRUE(ground.IntersectSegment({0.25, 5}, {0.25, 3}, result)) << "the last ground stays";
    // A single sample makes no line, so nothing is left to hit.
    ground.SetData({7});
    EXPECT_FALSE(ground.IntersectSegment({0.25, 5}, {0.25, 3}, result));
    // Halves go to the even neighbour, and the stored sample is not multiplied by the height scale
    // of 2.
    for (const auto& [given, kept] : {std::pair(2.5, 2.0), std::pair(3.5, 4.0), std::pair(-2.5, -2.0)}) {
        ground.SetHeightAt(0, given);
        EXPECT_EQ(ground.data()[0], kept);
    }
}

TEST(CollisionHeightMap, MeetsWheelsOnLinesAndCorners) {
    // Flat, a step up at x = 2, flat.
    const CollisionHeightMap ground({0, 0, 0, 4, 4, 4}, {1, 1});
    struct Case {
        const char* where;
        Vector2d center;
        bool isHit;
        Vector2d point, normal;
        double t;
    };
    // With a radius of 0.5 the plain gives t = 0.4 / 0.5 = 0.8, while a centre exactly 0.5 high
    // touches without a hit. From the corner (3, 4) to the centre it is (-0.3, 0.4), which gives
    // the normal (-0.6, 0.8).
    const Case cases[] = {
        {"on the plain", {0.7, 0.4}, true, {0.7, 0}, {0, 1}, 0.8},
        {"above it", {0.7, 0.5}, false, {}, {}, 0},
        {"at the upper corner", {2.7, 4.4}, true, {3, 4}, {-0.6, 0.8}, 1},
        {"outside of the ground", {-2, 0}, false, {}, {}, 0},
    };
    for (const Case& test : cases) {
        for (const double speed : {-0.1, 0.1}) {
            IntersectionResult result;
            // The corner lies exactly a radius away from a circle of 0.5.
            const double radius = test.t == 1 ? 0.50001 : 0.5;
            EXPECT_EQ(ground.IntersectSphere(test.center, test.center - Vector2d(speed, 0), radius, result),
                      test.isHit)
                << test.where;
            if (!test.isHit) continue;
            EXPECT_LT((result.intersectionPoint - test.point).length(), 1e-4) << test.where;
            EXPECT_LT((result.normal - test.normal).length(), 1e-4) << test.where;
            EXPECT_NEAR(result.t, test.t, 1e-4) << test.where;
        }
    }
}

TEST(Quad, MeetsWheelsOnEdgesAndCorners) {
    const Quad box({0, 1}, {1, 0});
    IntersectionResult result;
    // The nearest point is the corner (1, 1), 0.4243 away, so t is 0.4243 / 0.5 and the normal
    // lies on the diagonal.
    EXPECT_TRUE(box.IntersectSphere({1.3, 1.3}, {1.4, 1.3}, 0.5, result));
    EXPECT_LT((result.normal - Vector2d(0.7071, 0.7071)).length(), 1e-4);
    EXPECT_NEAR(result.t, 0.8485, 1e-4);
    EXPECT_TRUE(box.IntersectSphere({-0.2, 0.5}, {-0.3, 0.5}, 0.5, result));
    EXPECT_EQ(result.normal, Vector2d(-1, 0));
    EXPECT_FALSE(box.IntersectSphere({1.6, 0.5}, {1.6, 0.5}, 0.5, result));

    EXPECT_TRUE(box.IntersectSegment({-1, 0.5}, {0.5, 0.5}, result));
    EXPECT_EQ(result.intersectionPoint, Vector2d(0, 0.5));
    EXPECT_FALSE(box.IntersectSegment({-1, 1.5}, {0.5, 1.2}, result));
}
