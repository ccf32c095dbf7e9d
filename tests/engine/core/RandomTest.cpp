/*
 * Checks the bounds and spread of random numbers, and that a seed or a copied generator repeats
 * the same sequence.
 */
#include "engine/core/Random.h"

#include <climits>

#include <gtest/gtest.h>

using namespace Engine;

TEST(Random, DrawsEvenlyWithinItsBounds) {
    Random random(7);
    int counts[5] = {};
    float lowest = 1, highest = 0;
    for (int i = 0; i < 100000; ++i) {
        // The upper bound is exclusive: Int gives -2 to 2, and adding 2 makes that an index from 0
        // to 4.
        ++counts[random.Int(-2, 3) + 2];
        const float number = random.Float();
        lowest = std::min(lowest, number);
        highest = std::max(highest, number);
        ASSERT_LT(random.Double(), 1);
    }
    // 100000 draws over 5 values give about 20000 each, and 500 is roughly four standard
    // deviations.
    for (const int count : counts) EXPECT_NEAR(count, 20000, 500);
    EXPECT_GE(lowest, 0);
    EXPECT_LE(highest, 1);
    EXPECT_NEAR(lowest, 0, 1e-3);
    EXPECT_NEAR(highest, 1, 1e-3);
    // Equal bounds are allowed and give that bound.
    EXPECT_EQ(random.Int(4, 4), 4);
    EXPECT_LT(random.Int(INT_MIN, INT_MAX), INT_MAX);
}

TEST(Random, RepeatsItselfFromASeedOrASavedState) {
    Random random(42);
    EXPECT_EQ(random.Int(0, 1000000), 741564);  // recorded runs and decorated tracks rely on the very numbers
    const Random saved = random;
    const float next = random.Float();
    random.Int(0, 9);
    random = saved;
    EXPECT_EQ(random.Float(), next);
}
