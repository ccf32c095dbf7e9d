/*
 * Checks what a career race pays and which tracks it opens, against the game's own tables. The
 * EconomyTest fixture gives every test a new player, so each begins with its own career record and
 * wallet. CompleteTrack writes to both of these, and PayMissedPrizes compares them later to make
 * up for what the wallet lacks. Several tests therefore change just one of the two by hand and
 * then look at what the other holds.
 */
#include "game/backend/UserDataManager.h"
#include "game/career/CareerMode.h"
#include "game/economy/CareerManager.h"
#include "game/economy/records/Career.h"
#include "tests/game/economy/EconomyTest.h"

using namespace CareerManager;
using ZarvoNet::Qrux::UserData::Career;

namespace {
class CareerManagerTest : public EconomyTest {};
}  // namespace

TEST_F(CareerManagerTest, FindsTracksInTheirZones) {
    EXPECT_EQ(GetRequiredLevel(1), 1);
    EXPECT_GT(GetRequiredSoftCurrency(2), 0);
    // Tracks are numbered from 1 within their zone. A number beyond the zone's tracks gives an
    // empty id, and an unknown id gives -1.
    EXPECT_EQ(GetCachedTrackId(2, 5), "zone2-05");
    EXPECT_EQ(GetCachedTrackId(2, 14), "");
    EXPECT_EQ(GetZoneNumber("zone2-05"), 2);
    EXPECT_EQ(GetTrackNumber("zone2-05"), 5);
    EXPECT_EQ(GetZoneNumber("nowhere"), -1);
    EXPECT_EQ(GetTrackNumber("nowhere"), -1);
}

TEST_F(CareerManagerTest, PaysEachPlaceOnce) {
    // In all 100 brass and 20 points; a part on the second track.
    const struct {
        // Places count from 0 for the winner, and -1 stands for no earlier result. On track 2 the
        // first three places are worth 100, 40 and 10 in all, and only the gain over the earlier
        // place is paid: from 2 to 0 brings 100 - 10 = 90, from 2 down to 4 brings nothing.
        int track, before, now, soft;
        size_t items;
    } cases[]{{2, -1, 0, 100, 1}, {2, -1, 2, 10, 0}, {2, 2, 4, 0, 0},   {2, 2, 0, 90, 1},
              {2, 0, 0, 0, 0},    {2, 4, 1, 40, 0},  {13, -1, 1, 0, 0}, {13, 1, 0, 300, 2}};
    for (const auto& [track, before, now, soft, items] : cases) {
        const Reward reward = GetReward(1, track, before, now);
        EXPECT_EQ(reward.soft, soft) << track << before << now;
        EXPECT_EQ(reward.itemRewards.size(), items) << track << before << now;
    }
}

TEST_F(CareerManagerTest, ARaceBringsTheExperienceThatItShows) {
    // Both calls mean the second track of zone 1: the rewards are asked for by number from 1, the
    // race is completed by index from 0.
    const auto rewards = GetBigMediumSmallRewards(1, 2);
    const auto payment = CareerMode::CompleteTrack(1, 1, true, 0);
    EXPECT_EQ(payment.xpProgress.xpGained, 40);  // twice what the table says
    // A first win at once brings the shares of all three places, so the three rewards on show have
    // to add up to the whole payment.
    EXPECT_EQ(rewards[0].xp + rewards[1].xp + rewards[2].xp, 40);
    EXPECT_EQ(UserDataManager::Get<ZarvoNet::Qrux::UserData::PlayerProgression>().data.currentXp, 40);
}

// As after a power failure that once kept the win and lost the wallet.
TEST_F(CareerManagerTest, APrizeThatNeverCameComesLater) {
    wallet().TakeStartEquipment();
    CareerMode::CompleteTrack(1, 0, true, 0);
    const int64_t first = wallet().softAmount();
    CareerMode::CompleteTrack(1, 1, true, 1);
    const int64_t all = wallet().softAmount();
    // Empties the wallet but leaves the career record, which still knows both results. The start
    // equipment is taken again so that the two wallets differ by nothing but the prizes.
    wallet() = {};
    wallet().TakeStartEquipment();
    // The second round shows that a prize made up for once is not paid again.
    for (int start = 0; start < 2; ++start) {
        CareerMode::PayMissedPrizes();
        EXPECT_GT(wallet().softAmount(), first);
        EXPECT_EQ(wallet().softAmount(), all);
    }
}

// As in games until prizes had names.
TEST_F(CareerManagerTest, APrizeThatCameWithoutANameDoesNotComeAgain) {
    // Writes the win straight into the career record, without CompleteTrack, so that no payment
    // goes with it.
    UserDataManager::Get<Career>().data.UpdateProgress(0, 1, 0, true);
    wallet() = {};
    // Unlike the emptied wallet of the test above, this one has already earned money when the
    // missed prizes are looked for, and it must stay at 300.
    wallet().soft.earned = 300;
    wallet().TakeStartEquipment();
    CareerMode::PayMissedPrizes();
    EXPECT_EQ(wallet().softAmount(), 300);
    CareerMode::CompleteTrack(1, 1, true, 0);
    const int64_t now = wallet().softAmount();
    EXPECT_GT(now, 300);
    CareerMode::PayMissedPrizes();
    EXPECT_EQ(wallet().softAmount(), now);
}

TEST_F(CareerManagerTest, OpensTheTrackBehindAWonOne) {
    auto& zone = UserDataManager::Get<Career>().data.GetZoneProgress(1);
    zone.trackProgressByIndex[0].won = true;
    // The older map goes by track id, the newer list by index. InitAllZoneProgress moves
    // "zone1-02" to index 1 and leaves the map empty.
    zone.trackProgresses["zone1-02"] = {.bestPlacement = 1, .won = true};  // from an earlier version
    InitAllZoneProgress();
    // A track opens once the one before it is won: wins at 0 and 1 leave 0, 1 and 2 open and 3
    // shut.
    for (size_t i = 0; i < 4; ++i) EXPECT_EQ(zone.trackProgressByIndex[i].isUnlocked, i < 3) << i;
    EXPECT_EQ(zone.trackProgressByIndex[1].bestPlacement, 1);
    EXPECT_TRUE(zone.trackProgresses.empty());
}

TEST_F(CareerManagerTest, PreparesTheUnlockedZonesAlsoWithoutAServer) {
    // The result comes in later frames, so the application has to run until it is no longer
    // pending.
    const auto ready = InitZones(application->helper());
    while (ready.isPending()) application->RunFrame();
    auto& career = UserDataManager::Get<Career>().data;
    EXPECT_TRUE(career.GetZoneProgress(1).trackProgressByIndex[0].isUnlocked);
    EXPECT_FALSE(career.GetZoneProgress(2).trackProgressByIndex[0].isUnlocked);
}
