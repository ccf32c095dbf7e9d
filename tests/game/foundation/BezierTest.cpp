/*
 * Checks the curve and number helpers against values that can be worked out by hand. The Bezier
 * tests go from an x to the parameter t or to the point there, near zero and far out; the MathUtil
 * tests cover roots of polynomials, turns, rounding and indices.
 */
#include "game/foundation/Bezier.h"
#include "game/foundation/MathUtil.h"

#include <vector>

#include <gtest/gtest.h>

using namespace Utils;
using Engine::Vector3;

TEST(Bezier, FindsThePointAtAnX) {
    // The inner control points are crossed in x, yet x still grows along the curve. At t = 0.5 the
    // height is (3 * 500 + 3 * 500) / 8 = 375.
    const Vector3 bump[] = {{-1000, 0, 0}, {500, 500, 0}, {-500, 500, 0}, {1000, 0, 0}};
    float t;
    EXPECT_TRUE(Bezier::GetTFromX(bump[0], bump[1], bump[2], bump[3], 0, t));
    EXPECT_NEAR(t, 0.5, 1e-5);
    Vector3 point;
    EXPECT_TRUE(Bezier::GetPointFromX(bump[0], bump[1], bump[2], bump[3], 0, point));
    EXPECT_NEAR(point.y, 375, 1e-2);

    const Vector3 line[] = {{0, 0, 0}, {1, 1, 0}, {2, 2, 0}, {3, 3, 0}};
    EXPECT_TRUE(Bezier::GetPointFromNormalizedX(line[0], line[1], line[2], line[3], 0.5f, point));
    EXPECT_LT(glm::distance(point, {1.5f, 1.5f, 0}), 1e-5f);
    EXPECT_TRUE(Bezier::GetTFromX(line[0], line[1], line[2], line[3], 0, t));
    EXPECT_EQ(t, 0);
    EXPECT_FALSE(Bezier::GetTFromX(line[0], line[1], line[2], line[3], -1, t));
    EXPECT_EQ(t, 0);
    // Outside the curve the call fails but still writes its result: the point becomes zero, and t
    // goes to the nearer end, 1 for an x of 4.
    EXPECT_FALSE(Bezier::GetPointFromX(line[0], line[1], line[2], line[3], 4, point));
    EXPECT_EQ(point, Vector3(0));
    EXPECT_FALSE(Bezier::GetTFromX(line[0], line[1], line[2], line[3], 4, t));
    EXPECT_EQ(t, 1);
}

TEST(Bezier, FindsEveryXOfATrackAlsoFarOut) {
    for (const float start : {0.0f, 90.0f, 2000.0f}) {
        const Vector3 p0(start, 0, 0), p1(start + 3, 4, 0), p2(start + 5, -2, 0), p3(start + 9, 1, 0);
        for (float x = start + 0.2f; x < p3.x; x += 0.2f) {
            Vector3 point;
            ASSERT_TRUE(Bezier::GetPointFromX(p0, p1, p2, p3, x, point)) << x;
            // Floats are coarser around 2000, so the error may be larger there.
            ASSERT_NEAR(point.x, x, start > 100 ? 0.02 : 0.001);
        }
    }
}

TEST(MathUtil, SolvesPolynomialsWithTheirRootsInOrder) {
    struct Case {
        double a, b, c, d;
        std::vector<double> realParts;
    };
    // Larger real roots come first, and a complex pair adds its real part twice, as -1 for x³ = 8.
    // A double root of a quadratic counts once, but the triple root of (x - 1)³ fills two places.
    // Without an x, 5 = 0 has no root and 0 = 0 reports one, 0.
    const Case cases[] = {
        {1, 0, 0, -8, {2, -1, -1}}, {1, -6, 11, -6, {3, 2, 1}}, {1, -3, 3, -1, {1, 1}},
        {0, 1, 0, -4, {2, -2}},     {0, 1, 2, 5, {-1, -1}},     {0, 1, -2, 1, {1}},
        {0, 0, 2, -4, {2}},         {0, 0, 0, 5, {}},           {0, 0, 0, 0, {0}},
    };
    for (const Case& test : cases) {
        std::array<MathUtil::Complex, 3> roots;
        const int count = MathUtil::SolveCubic(test.a, test.b, test.c, test.d, roots);
        ASSERT_EQ(count, test.realParts.size());
        for (int i = 0; i < count; ++i) EXPECT_NEAR(roots[i].real, test.realParts[i], 1e-6);
    }
}

TEST(MathUtil, TurnsTheShorterWay) {
    const auto turn = [](const Vector3& from, const Vector3& to) {
        return MathUtil::FromToRotationZ(from, to) * Vector3(1, 0, 0);
    };
    // From -90 to almost 180 degrees the short way is about 90 degrees clockwise, which takes the
    // x axis to (0, -1, 0).
    EXPECT_LT(glm::distance(turn({0, -1, 0}, {-1, 0.0001f, 0}), {0, -1, 0}), 1e-3f);
    EXPECT_LT(glm::distance(turn({2, 0, 0}, {0, 3, 0}), {0, 1, 0}), 1e-5f);
    // A vector without length has no direction, so nothing is turned.
    EXPECT_EQ(turn({0, 0, 0}, {0, 1, 0}), Vector3(1, 0, 0));
    // The angles are radians: from 3 to -3 it is -6 directly, but about 0.28 across the half turn.
    EXPECT_NEAR(MathUtil::ShortestSignedDeltaAngle(3, -3), 2 * M_PI - 6, 1e-12);
}

TEST(MathUtil, RoundsAndWraps) {
    // Halves are rounded away from zero on both sides.
    EXPECT_EQ(MathUtil::RoundToClosestMultipleOf(2.5f, 5), 5);
    EXPECT_EQ(MathUtil::RoundToClosestMultipleOf(-2.5f, 5), -5);
    EXPECT_EQ(MathUtil::FloorToDecimals(1.29f, 1), 1.2f);
    EXPECT_EQ(MathUtil::WrapIndex(-1, 3), 2);
    EXPECT_EQ(MathUtil::WrapIndex(-3, 3), 0);
    // Four items 10 apart lie at -15, -5, 5 and 15; this is the first.
    EXPECT_EQ(MathUtil::CenteredList(0, 4, 10), -15);
}
