/*
 * Checks rotations by turning the three axes and comparing where they end, so that the sign of a
 * quaternion does not matter. Angles are in degrees.
 */
#include "engine/math/Quaternion.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

void ExpectNear(const Vector3& actual, const Vector3& expected) {
    EXPECT_LT(glm::length(actual - expected), 1e-4f)
        << actual.x << ' ' << actual.y << ' ' << actual.z << " instead of " << expected.x << ' ' << expected.y
        << ' ' << expected.z;
}

const Vector3 right(1, 0, 0), up(0, 1, 0), forward(0, 0, 1);

}  // namespace

TEST(Quaternion, EulerAnglesTurnAboutZThenXThenY) {
    ExpectNear(AngleAxis(90, forward) * right, up);
    // Z takes right to up, and Y leaves up alone. The other way round it would not end there.
    ExpectNear(FromEulerAngles({0, 90, 90}) * right, up);
    ExpectNear(FromEulerAngles({90, 0, 90}) * right, forward);
    // Angles come back from 0 to 360. With X at 90, Y and Z turn about the same line, and Z comes
    // back as 0.
    for (const Vector3 angles : {Vector3(10, 200, 340), Vector3(350, 0, 90), Vector3(90, 30, 0)})
        ExpectNear(ToEulerAngles(FromEulerAngles(angles)), angles);
}

TEST(Quaternion, LooksAlongADirection) {
    const Quaternion look = LookRotation({-3, 0, 0});
    ExpectNear(look * forward, -right);
    ExpectNear(look * up, up);
    ExpectNear(LookRotation({0, 2, 0}) * forward, up);
    // No direction at all gives no rotation.
    ExpectNear(LookRotation({0, 0, 0}) * right, right);
}

TEST(Quaternion, TurnsAndBlendsTheShorterWay) {
    const Quaternion from = AngleAxis(10, forward), to = AngleAxis(350, forward);
    EXPECT_NEAR(AngleBetween(from, to), 20, 1e-3);
    ExpectNear(ToEulerAngles(Slerp(from, to, 0.25f)), {0, 0, 5});
    // Twice the way of -20 degrees from 10 is -30, which reads as 330.
    ExpectNear(ToEulerAngles(SlerpUnclamped(from, to, 2)), {0, 0, 330});
}

TEST(Quaternion, BlendsDirectionAndLengthOfVectors) {
    // Halfway in direction and in length: (1 + 3) / 2 = 2.
    ExpectNear(Slerp(right, up * 3.0f, 0.5f), Vector3(1, 1, 0) * std::sqrt(2.0f));
    EXPECT_NEAR(glm::length(Slerp(right, -right, 0.5f)), 1, 1e-5);  // by way of any direction between
    ExpectNear(Slerp(Vector3(0), up, 0.5f), up * 0.5f);
}
