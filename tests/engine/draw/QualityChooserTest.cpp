/*
 * Feeds a QualityChooser invented picture lengths and checks which entry of its table of steps it
 * settles on. Index 0 is the finest, and slow pictures push the choice to higher ones. All lengths
 * go through StepAfter, which plays the clock and hands over a length when the chooser asks for
 * one.
 */
#include "engine/draw/QualityChooser.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// The steps that it is at after so many pictures of a length in milliseconds.
size_t StepAfter(QualityChooser& chooser, int pictures, double length) {
    // Static, so time runs on across calls and tests and no chooser sees it go back.
    static double now = 0;
    for (int i = 0; i < pictures; ++i) {
        now += 0.2;
        if (chooser.WantsTime(now)) chooser.AddTime(now, length / 1000);
    }
    // This works because current() refers to an element of the table itself, so the distance from
    // its start is the index.
    return static_cast<size_t>(&chooser.current() - QualityChooser::steps.data());
}

}  // namespace

TEST(QualityChooser, GoesDownBeforePicturesAreLateAndNotUpByItself) {
    QualityChooser chooser;
    EXPECT_EQ(StepAfter(chooser, 100, 8), 0u);
    EXPECT_EQ(StepAfter(chooser, 3, 900), 0u) << "a race that begins";
    EXPECT_EQ(StepAfter(chooser, 97, 8), 0u);
    EXPECT_EQ(StepAfter(chooser, 9, 14), 1u) << "in time, but only just";
    EXPECT_EQ(StepAfter(chooser, 100, 1), 1u);
    EXPECT_EQ(StepAfter(chooser, 9, 300), QualityChooser::steps.size() - 1);
}

TEST(QualityChooser, TriesAgainWhereNobodySeesItButNotForEver) {
    QualityChooser chooser;
    StepAfter(chooser, 9, 40);
    chooser.TryAgain();
    EXPECT_EQ(StepAfter(chooser, 100, 8), 0u) << "something else had kept the machine busy";
    chooser.TryAgain();

    // Each race pushes it down again, yet just 4 of the 30 requests bring back the finest step.
    int tries = 0;
    for (int race = 0; race < 30; ++race) {
        StepAfter(chooser, 9, 40);
        chooser.TryAgain();
        tries += chooser.isFinest();
    }
    EXPECT_EQ(tries, 4) << "a slow machine stays slow";
}

TEST(QualityChooser, GoesNoFartherDownThanItMust) {
    QualityChooser chooser;
    EXPECT_EQ(StepAfter(chooser, 9, 40), 1u) << "smooth edges are most of the work";
    EXPECT_EQ(StepAfter(chooser, 9, 15), 3u);
}

TEST(QualityChooser, IsNeverFinerThanWanted) {
    QualityChooser chooser;
    chooser.SetFinest(3);
    EXPECT_EQ(StepAfter(chooser, 100, 1), 3u);
    EXPECT_GT(StepAfter(chooser, 9, 300), 3u) << "a slow machine still goes down";
    chooser.SetFinest(0);
    EXPECT_EQ(StepAfter(chooser, 1, 8), 0u);
    // The limit set next does not lift it off the frugal step.
    chooser.BeginWithoutCard();
    chooser.SetFinest(1);
    EXPECT_EQ(StepAfter(chooser, 1, 8), QualityChooser::frugal);
}
