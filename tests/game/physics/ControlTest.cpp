/*
 * Tries four small helpers on their own, without a physics system. Each test takes one object
 * through a short run of calls, so later values depend on the calls before them.
 */
#include "game/physics/Bag.h"
#include "game/physics/GradualTransition.h"
#include "game/physics/Interpolator.h"
#include "game/physics/PIDController.h"

#include <gtest/gtest.h>

using namespace VerletPhysics;

TEST(PIDController, AddsUpErrorItsSumAndItsChange) {
    PIDController controller(2);
    controller.setPoint = 10;
    // The error is 6, its sum 6 * 0.5 = 3 and its change 6 / 0.5 = 12. The next call has error 2,
    // sum (6 + 2) * 0.5 = 4 and change (2 - 6) / 0.5 = -8.
    EXPECT_DOUBLE_EQ(controller.GetOutput(4, 0.5), 6 + 3 + 12);
    EXPECT_DOUBLE_EQ(controller.GetOutput(8, 0.5), 2 + 4 - 8);
    controller.doD = controller.doP = false;
    EXPECT_DOUBLE_EQ(controller.GetOutput(8, 0.5), 2) << "the first error has left the sum";
    controller.Reset(10);
    EXPECT_DOUBLE_EQ(controller.GetOutput(10, 0.5), 0);
}

TEST(Bag, FillsGapsFromItsEnd) {
    Bag<char> bag;
    for (const char item : {'a', 'b', 'c', 'b'}) bag.Add(item);
    // An absent item changes nothing, and of two equal items just one goes.
    bag.Remove('x');
    bag.Remove('b');
    bag.RemoveAt(0);
    ASSERT_EQ(bag.Count(), 2);
    EXPECT_EQ(bag[0], 'c');
    EXPECT_EQ(bag[1], 'b');
}

TEST(Interpolator, KeepsToItsRangeAlsoWhenReversed) {
    struct Case {
        double min, max, given, value, interpolant;
    };
    // The value is clamped before the interpolant is taken: 12 between 10 and 0 becomes 10, which
    // is the start, so 0. A range without width gives 0 as well.
    for (const Case& test : {Case{0, 10, 12, 10, 1}, Case{0, 10, 5, 5, 0.5}, Case{10, 0, 12, 10, 0},
                             Case{10, 0, -3, 0, 1}, Case{4, 4, 9, 4, 0}}) {
        Interpolator interpolator(test.min, test.max);
        EXPECT_EQ(interpolator.value, (test.min + test.max) / 2);
        interpolator.SetValue(test.given);
        EXPECT_EQ(interpolator.value, test.value);
        EXPECT_EQ(interpolator.Interpolate(100, 200), 100 + 100 * test.interpolant);
    }
}

TEST(GradualTransition, ChangesInItsTime) {
    GradualTransition transition(2, 0);
    EXPECT_EQ(transition.Update(true, 0.5), 0.75);
    EXPECT_EQ(transition.GetInterpolant(false), 0.25);
    EXPECT_EQ(transition.Update(false, 0), 0.75);
    // With a duration of 0 this direction jumps to its end, but not before some time has passed.
    EXPECT_EQ(transition.Update(false, 1e-9), 0);
    EXPECT_EQ(transition.Interpolate(3, 4), 3);
}
