/*
 * Pins down how times are ordered, how a rank becomes a percentage and how board ids are put
 * together, all on plain values without an application.
 */
#include "engine/data/Culture.h"
#include "game/backend/BoardId.h"
#include "game/backend/BoardRank.h"
#include "game/backend/LeaderboardScore.h"

#include <cmath>

#include <gtest/gtest.h>

using namespace ZarvoNet;

TEST(Score, AValidTimeIsBetterThanAnyOther) {
    // Less means better. A bare comparison of the numbers would put 0 and -5 ahead of 60 and find
    // NaN neither less nor greater, so both directions are checked.
    for (const float invalid : {0.0f, -5.0f, 901.0f, std::nanf("")}) {
        EXPECT_LT(BasicScore{60}, BasicScore{invalid});
        EXPECT_GT(BasicScore{invalid}, BasicScore{60});
    }
    EXPECT_LT(BasicScore{59.9f}, BasicScore{60});
    EXPECT_EQ(BasicScore{60}.CompareTo({60}), 0);
}

TEST(Score, APlaceIsShownInWholePerCent) {
    Engine::Culture::SetCurrent(Engine::Culture::english);
    struct Case {
        int64_t rank, players;
        const char* text;
    };
    // 1 of 1000 is 0.1 per cent but shows as 1%, and 15 of 200 is 7.5 and shows as 8%. A rank or a
    // number of players below 1 gives a dash.
    for (const auto& [rank, players, text] :
         {Case{1, 1000, "1%"}, Case{15, 200, "8%"}, Case{1000, 1000, "100%"}, Case{1, 1, "100%"},
          Case{0, 5, "-"}, Case{-1, 5, "-"}, Case{3, 0, "-"}})
        EXPECT_EQ((BoardRank{"", rank, players}.ToUIPercentString()), text) << rank << " of " << players;
}

TEST(Score, BoardsAreNamedAfterNationAndRegion) {
    const Qrux::UserNation nation{.id = "SE"};
    const Qrux::UserRegion region{.id = "AB"};
    EXPECT_EQ(Qrux::BoardId::Create("zone1-01"), "zone1-01");
    EXPECT_EQ(Qrux::BoardId::Create("zone1-01", &nation), "zone1-01|SE");
    EXPECT_EQ(Qrux::BoardId::Create("zone1-01", &nation, &region), "zone1-01|SE|AB");
    // A region without its nation is ignored.
    EXPECT_EQ(Qrux::BoardId::Create("zone1-01", nullptr, &region), "zone1-01");
}
