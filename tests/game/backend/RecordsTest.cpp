/*
 * Checks the rules of the saved career, loot box, versus and race event records. The tests change
 * a record through its own methods, or through the wallet, and read the outcome from what
 * UserDataManager::Get returns. Two of them call Restart in between, so what they expect
 * afterwards has to have been stored and loaded again.
 */
#include "game/backend/RaceEvent.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/records/Career.h"
#include "game/economy/records/LootBoxInfo.h"
#include "game/economy/records/RaceEvents.h"
#include "game/economy/records/Versus.h"
#include "tests/game/economy/EconomyTest.h"

using namespace ZarvoNet::Qrux::UserData;
using Engine::TimeSpan;

namespace {
class RecordsTest : public EconomyTest {};
}  // namespace

TEST_F(RecordsTest, TheCareerKeepsTheBestPlaceAndTheFirstWin) {
    Career& career = UserDataManager::Get<Career>().data;
    const struct {
        int placement, best;
        bool hasWon;
    } races[]{{4, 4, false}, {3, 3, false}, {5, 3, false}, {2, 2, true}, {4, 2, true}, {0, 0, true}};
    for (const auto& [placement, best, hasWon] : races) {
        // UpdateProgress takes the track before the zone while the getters take the zone first, so
        // 3, 1 here and 1, 3 below mean the same track. A 5 after a 3 leaves the best at 3, and a
        // 4 after the first win leaves hasWon true.
        career.UpdateProgress(3, 1, placement, Career::DidWinByPlacement(placement, false));
        EXPECT_EQ(career.GetTrackPlacement(1, 3), best) << placement;
        EXPECT_EQ(career.GetTrackProgress(1, 3)->won, hasWon) << placement;
    }
    EXPECT_FALSE(Career::DidWinByPlacement(1, true));
    EXPECT_EQ(career.numCompletedTracks(), 1);
    EXPECT_EQ(career.GetTrackPlacement(1, 13), -1);

    // Zone 3 is left out, so the unbroken row ends at 2 although zone 4 is bought too.
    for (const int zone : {1, 2, 4}) wallet().BuyZone(zone, {});
    EXPECT_EQ(career.lastUnlockedZone(), 2);
}

TEST_F(RecordsTest, BagsCanBeDismantledFiveTimesADay) {
    LootBoxInfo& info = UserDataManager::Get<LootBoxInfo>().data;
    for (int left = 5; left > 0; --left) {
        EXPECT_EQ(info.GetDismantlesLeft(), left);
        info.AddDismantle();
        Wait(TimeSpan::Hours(1));
    }
    EXPECT_EQ(info.GetDismantlesLeft(), 0);
    // The five were used at hours 0 to 4 and the loop ends at hour 5, so this is hour 23. At hour
    // 24 all five return together, even the last one, which is then only 20 hours old.
    Wait(TimeSpan::Hours(18));
    EXPECT_EQ(info.GetDismantlesLeft(), 0);
    Wait(TimeSpan::Hours(1));
    EXPECT_EQ(info.GetDismantlesLeft(), 5);
}

TEST_F(RecordsTest, VersusKnowsTheLastFiveTracks) {
    for (const char* track : {"a", "b", "b", "c", "d", "e", "f", ""})
        Versus::SetChallenge({.levelId = track});
    const Versus& versus = UserDataManager::Get<Versus>().data;
    // Newest first: the repeated "b" counts once, the empty id is not kept, and "a" drops out as
    // the sixth.
    EXPECT_EQ(versus.lastPlayedTracks, (std::vector<std::string>{"f", "e", "d", "c", "b"}));
    Versus::SetChallenge({.challenge = Challenge{.id = "mine"}, .botChallenge = BotChallenge{.id = 7}});
    EXPECT_TRUE(versus.isRacingBot && versus.isCurrentChallengeUpdated() &&
                versus.isCurrentBotChallengeUpdated());
    Restart();
    const Versus& loaded = UserDataManager::Get<Versus>().data;
    EXPECT_EQ(loaded.currentBotChallengeId, 7);
    EXPECT_FALSE(loaded.isCurrentChallengeUpdated() || loaded.isCurrentBotChallengeUpdated());
}

TEST_F(RecordsTest, EventPrizesReachThePurseAndAreKeptInMind) {
    const RaceEvent event{
        .id = 7, .parsedEventPrizes = {{"hardCurrency", "40", 1, 1}, {"softCurrency", "1000", 2, 10}}};
    // Claiming with 11 leaves the event unclaimed, so the claim with 1 that follows still pays
    // out.
    RaceEvents::ClaimPrizes(event, 11);
    EXPECT_FALSE(UserDataManager::Get<RaceEvents>().data.HasClaimedPrizes(7));
    RaceEvents::ClaimPrizes(event, 1);
    Restart();
    EXPECT_TRUE(UserDataManager::Get<RaceEvents>().data.HasClaimedPrizes(7));
    EXPECT_EQ(wallet().hardAmount(), 40);
    EXPECT_EQ(wallet().softAmount(), 1000);
}
