/*
 * Exercises the wallet on one device across restarts, and then on several devices that share one
 * account through a test server. The shared tests run one device at a time: starting a device
 * loads its folder, the test acts on the wallet, and saving keeps the result for that device's
 * next turn. What one device did reaches another only through the server, so the order in which
 * devices synchronise decides which amounts can be expected. Several tests also stop the server or
 * swap its database to see that nothing is lost or counted twice.
 */
#include "engine/core/Files.h"
#include "engine/data/Service.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Unsent.h"
#include "game/economy/Catalogues.h"
#include "game/economy/Prizes.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/Equipment.h"
#include "game/economy/records/PlayerProgression.h"
#include "tests/game/economy/EconomyTest.h"
#include "tests/game/economy/SmallTables.h"
#include "tests/game/levels/OnlineTest.h"

using ZarvoNet::Qrux::Wallet;
using ZarvoNet::Qrux::UserData::Equipment;
using ZarvoNet::Qrux::UserData::PlayerProgression;

namespace {

class WalletTest : public EconomyTest {};

// A player with two devices and one account.
class SharedWalletTest : public OnlineTest {
protected:
    void Start(const TemporaryFolder& device) {
        OnlineTest::Start(device, player);
        EXPECT_EQ(LoadTables(Wallet::Load), "");
    }
    static Wallet& wallet() { return Engine::Service<Wallet>(); }
    // Runs one turn of a device. The save comes after act, so a later turn with the same folder
    // begins where this one ended; the folder stands for the device.
    template <class Function>
    void play(const TemporaryFolder& device, Function act) {
        Start(device);
        act();
        wallet().Save();
        application->RunFor(0.1);
    }
    const std::function<void()> synchronise = [this] {
        EXPECT_TRUE(Settle(wallet().Synchronize()).isResolved());
    };
    // The server is down while its files change. The old folder is removed first so that no newer
    // file mixes with the copy; copying then creates it again, and an empty source gives an empty
    // database.
    void ReplaceDatabase(const std::filesystem::path& other) {
        StopServer();
        std::filesystem::remove_all(serverFolder.path);
        std::filesystem::copy(other, serverFolder.path, std::filesystem::copy_options::recursive);
        StartServer();
    }

    // Signed up once per test and passed to every Start, which is what makes the devices share an
    // account.
    TestClient player = SignUp();
};

}  // namespace

// Earned, spent and bought amounts are kept apart, and the balance is derived: 100 - 30 + 5 = 75.
// Spending an item the player never had must not make it owned. A price equal to the balance is
// affordable.
TEST_F(WalletTest, KeepsWhatWasEarnedSpentAndBought) {
    wallet().EarnSoft(100);
    wallet().SpendSoft(30);
    wallet().BuySoft(5);
    wallet().EarnItems("engine", 2);
    wallet().SpendItems("engine", 1);
    wallet().SpendItems("never had", 1);
    wallet().Save();
    Restart();
    EXPECT_EQ(wallet().softAmount(), 75);
    EXPECT_EQ(wallet().soft, (Wallet::Currency{100, 30, 5}));
    EXPECT_EQ(wallet().NumItems("engine"), 1);
    EXPECT_FALSE(wallet().OwnsItem("never had"));
    EXPECT_TRUE(wallet().CanAfford({75, 0}));
    EXPECT_FALSE(wallet().CanAfford({75, 1}));
}

// The experience comes first in the result and the engine second. The second purchase finds the
// engine owned and pays 150 soft instead, booked as bought, while the experience is given again:
// 30 + 30 = 60.
TEST_F(WalletTest, GivesMoneyForWhatThePlayerHas) {
    wallet().EarnSoft(500);
    const Reward reward = Reward::Parse("engine_t2_rare&xp=30");
    const auto first = wallet().BuyReward(reward, {100, 0}, "test");
    ASSERT_EQ(first.items.size(), 2u);
    EXPECT_EQ(first.items[0].experience, 30);
    EXPECT_FALSE(first.items[1].isDuplicate);
    const auto second = wallet().BuyReward(reward, {100, 0}, "test");
    EXPECT_TRUE(second.items[1].isDuplicate);
    EXPECT_EQ(second.items[1].duplicateSoftCurrency, 150);
    EXPECT_EQ(wallet().softAmount(), 500 - 2 * 100 + 150);
    EXPECT_EQ(wallet().soft.bought, 150);

    wallet().BuyReward({}, {100, 0}, "test");  // nothing costs nothing
    EXPECT_EQ(wallet().softAmount(), 450);
    Restart();
    EXPECT_EQ(wallet().softAmount(), 450);
    EXPECT_EQ(UserDataManager::Get<PlayerProgression>().data.currentXp, 60);
}

// The owned wheels turn into 150 soft on top of the 300, and only the plastic remains as an item.
TEST_F(WalletTest, WhatOneOwnsIsNoPrize) {
    wallet().EarnItems("wheels_t2_rare", 1);
    const Reward won =
        Prizes::WithoutDuplicates(Reward::Parse("soft=300&hard=20&wheels_t2_rare&plastic_t2_rare"));
    EXPECT_EQ(won.soft, 300 + 150);
    EXPECT_EQ(won.hard, 20);
    EXPECT_EQ(won.itemRewards.size(), 1u);
    EXPECT_TRUE(won.itemRewards.contains("plastic_t2_rare"));
}

TEST_F(WalletTest, GivesNewPlayersWhatTheyNeedOnce) {
    // The second round follows a restart, so unchanged amounts and a single engine show that the
    // grant is remembered in the saved data.
    for (int run = 0; run < 2; ++run) {
        wallet().TakeStartEquipment();
        EXPECT_EQ(wallet().hardAmount(), 50);
        EXPECT_EQ(wallet().softAmount(), 200);
        EXPECT_TRUE(wallet().OwnsZone(1) && wallet().OwnsItem("rough_sand") &&
                    wallet().OwnsItem("engine_t1_rare"));
        EXPECT_EQ(wallet().NumItems("engine_t1_rare"), 1);
        const Equipment& equipment = UserDataManager::Get<Equipment>().data;
        EXPECT_TRUE(equipment.hasValidBike() && equipment.hasValidRiderAndGearSet());
        Restart();
    }
}

TEST_F(WalletTest, SetsABrokenFileAside) {
    wallet().EarnSoft(100);
    wallet().Save();
    application->RunFor(0.1);
    const std::filesystem::path file = Wallet::savePath().unsafePath();
    // Cut-off JSON cannot be parsed, yet the 100 must still be there after the restart.
    Engine::ReplaceFile(file, "{\"soft\":");
    Restart();
    EXPECT_EQ(wallet().softAmount(), 100);
    wallet().Save();
    application->RunFor(0.1);
    // The broken text must survive in exactly one file of the folder, even after a new save: 0
    // would mean it was lost, 2 that it was kept twice.
    size_t count = 0;
    for (const auto& entry : std::filesystem::directory_iterator(file.parent_path()))
        count += Engine::ReadFile(entry.path()) == "{\"soft\":";
    EXPECT_EQ(count, 1u);
}

TEST_F(SharedWalletTest, BringsBothDevicesTogether) {
    Start(phone);
    wallet().EarnSoft(100);
    wallet().EarnItems("engine", 1);
    EXPECT_TRUE(Settle(wallet().Synchronize()).isResolved());
    wallet().Save();
    application->RunFor(0.1);

    Start(tablet);
    wallet().EarnItems("wheel", 1);
    EXPECT_TRUE(Settle(wallet().Synchronize()).isResolved());
    EXPECT_EQ(wallet().softAmount(), 100);
    EXPECT_TRUE(wallet().OwnsItem("engine") && wallet().OwnsItem("wheel"));
    wallet().SpendSoft(40);
    wallet().SpendItems("engine", 1);
    EXPECT_TRUE(Settle(wallet().Synchronize()).isResolved());

    Start(phone);
    // Still the phone's own saved state; the tablet's spending of 40 shows up only after
    // synchronising.
    EXPECT_EQ(wallet().softAmount(), 100);
    EXPECT_TRUE(Settle(wallet().Synchronize()).isResolved());
    EXPECT_EQ(wallet().softAmount(), 60);
    EXPECT_FALSE(wallet().OwnsItem("engine"));
    EXPECT_TRUE(wallet().OwnsItem("wheel"));
}

// Soft ends at 720 - 400 - 200 = 120. The gift is worth 60 + 10 + 40 = 110 and both devices take
// it under the same name, so it counts once: 4 + 5 + 110 = 119 hard.
TEST_F(SharedWalletTest, CountsWhatBothDevicesDidApart) {
    const auto giveGift = [] {
        wallet().Once("gift", [] {
            wallet().EarnHard(60);
            wallet().Once("part of it", [] { wallet().EarnHard(10); });
            wallet().EarnHard(40);
        });
    };
    play(phone, [&] {
        wallet().EarnSoft(720);
        synchronise();
    });
    play(tablet, [&] {
        synchronise();
        wallet().SpendSoft(400);
        wallet().EarnHard(4);
        giveGift();
    });
    play(phone, [&] {
        wallet().SpendSoft(200);
        wallet().EarnHard(5);
        giveGift();
        synchronise();
    });
    // The tablet goes first because it has not yet sent its last turn. Were the phone first, it
    // would still show 520 soft.
    for (const TemporaryFolder* device : {&tablet, &phone}) {
        play(*device, synchronise);
        EXPECT_EQ(wallet().softAmount(), 120);
        EXPECT_EQ(wallet().hardAmount(), 119);
    }
}

TEST_F(SharedWalletTest, WhatWasWonWhileTheOtherDeviceWasOnAnotherServerStays) {
    // The win happens while a synchronisation is already under way. Its deed must be gone from the
    // list once that one settles, without a second call.
    const auto win = [&](const std::string& name) {
        const auto earlier = wallet().Synchronize();
        wallet().Once(name, [] { wallet().EarnSoft(3000); });
        EXPECT_TRUE(Settle(earlier).isResolved());
        EXPECT_TRUE(wallet().deeds.empty());  // it did not wait for the next time
    };
    play(phone, [&] { win("first"); });
    play(tablet, synchronise);
    play(phone, [&] { win("second"); });
    play(tablet, [&] {
        // Telling everything again must not add the first win twice: 3000 + 3000 + 5 = 6005.
        wallet().TellAllAgain();
        wallet().EarnSoft(5);
        synchronise();
    });
    for (const TemporaryFolder* device : {&phone, &tablet}) {
        play(*device, synchronise);
        EXPECT_EQ(wallet().softAmount(), 6005);
    }
}

TEST_F(SharedWalletTest, SendsAgainWhatDidNotArrive) {
    Start(phone);
    StopServer();
    wallet().EarnItems("engine", 1);
    EXPECT_TRUE(Settle(wallet().Synchronize()).isRejected());
    // The flag has to outlive the save and the next start, or the engine would never reach the
    // tablet.
    EXPECT_TRUE(wallet().hasDataToUpload);
    wallet().Save();
    application->RunFor(0.1);
    StartServer();

    Start(phone);
    EXPECT_TRUE(Settle(wallet().Synchronize()).isResolved());
    EXPECT_FALSE(wallet().hasDataToUpload);
    Start(tablet);
    EXPECT_TRUE(Settle(wallet().Synchronize()).isResolved());
    EXPECT_TRUE(wallet().OwnsItem("engine"));
}

TEST_F(SharedWalletTest, ADatabaseOfYesterdayOrAnEmptyOneLosesNothingAndGivesNothingTwice) {
    const auto begin = [] { wallet().Once("start", [] { wallet().EarnHard(50); }); };
    play(phone, [&] {
        begin();
        synchronise();
    });
    const TemporaryFolder yesterday, nothing, watch;
    StopServer();
    std::filesystem::copy(serverFolder.path, yesterday.path, std::filesystem::copy_options::recursive);
    StartServer();
    const auto earn = [&](const TemporaryFolder& device, int64_t money) {
        play(device, [&] {
            synchronise();
            wallet().EarnSoft(money);
            synchronise();
        });
    };
    // These two gains are missing from yesterday's copy, so the devices must bring them back: 300
    // + 1000 + 500 = 1800. Earning 0 afterwards just synchronises.
    earn(phone, 300);
    earn(tablet, 1000);
    ReplaceDatabase(yesterday.path);
    earn(phone, 500);
    for (const auto* device : {&tablet, &phone}) {
        earn(*device, 0);
        EXPECT_EQ(wallet().softAmount(), 1800);
    }

    ReplaceDatabase(nothing.path);
    // A new device meets an empty database and takes the start gift under the same name, so hard
    // currency must stay at 50 when the older devices return.
    play(watch, [&] {
        begin();
        synchronise();
    });
    // The watch comes last and therefore sees all three gains: 1800 + 3 * 10 = 1830.
    for (const auto* device : {&tablet, &phone, &watch}) earn(*device, 10);
    EXPECT_EQ(wallet().softAmount(), 1830);
    EXPECT_EQ(wallet().hardAmount(), 50);
}

TEST_F(SharedWalletTest, WhoDeletesHisWalletBeginsAnewOnAllDevices) {
    const auto take = [&] {
        // Starting a shared device loads only the wallet's tables, so the catalogues are loaded
        // here before the start equipment is taken.
        EXPECT_EQ(LoadTables(Catalogues::Load), "");
        wallet().TakeStartEquipment();
        synchronise();
    };
    play(phone, take);
    play(tablet, [&] {
        take();
        wallet().EarnSoft(1000);
        synchronise();
    });
    player.Ask<ZarvoNet::API::Qrux::DeleteWallet>();
    // The phone comes twice: its second turn shows that the tablet, which still had the 1000
    // saved, did not bring the deleted money back.
    for (const auto* device : {&phone, &tablet, &phone}) {
        play(*device, take);
        EXPECT_TRUE(wallet().OwnsZone(1));
        EXPECT_EQ(wallet().softAmount(), 200);
    }
}
