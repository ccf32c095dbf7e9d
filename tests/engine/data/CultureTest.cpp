/*
 * Checks that comparing texts follows the language, with Ä after Z in Swedish but before it in
 * English, and that lower case works beyond Latin letters.
 */
#include "engine/data/Culture.h"

#include <gtest/gtest.h>

using Engine::Culture;

TEST(Culture, PutsWordsInTheOrderOfItsLanguage) {
    EXPECT_LT(Culture::english.Compare("Ärla", "zebra"), 0);
    EXPECT_GT(Culture::swedish.Compare("Ärla", "zebra"), 0);
    EXPECT_EQ(Culture::swedish.Compare("ÄRLA", "ärla", true), 0);
    EXPECT_NE(Culture::swedish.Compare("ÄRLA", "ärla"), 0);
    // Ignoring case does not ignore the dots of the Ä.
    EXPECT_NE(Culture::english.Compare("Ärla", "arla", true), 0);
}

TEST(Culture, KnowsSmallLettersOfAllAlphabets) {
    EXPECT_EQ(Culture::invariant.ToLower("ÅNGA Ω Ж 7"), "ånga ω ж 7");
}
