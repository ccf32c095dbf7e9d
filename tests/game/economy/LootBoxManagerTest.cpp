/*
 * Follows loot boxes from their arrival to their end. A received box first waits as the temporary
 * one, and AssignTemporaryLootBox makes it the current one, whose time then runs. Either can be
 * opened for its price, and a temporary one can also be dismantled to shorten the wait for the
 * current one. The LootBoxInfo record holds the boxes, while the wallet holds the money and
 * remembers which boxes are finished. Many tests pull these two apart, by a crash or a second
 * device, to show that no box is opened twice or lost.
 */
#include "game/backend/UserDataManager.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/CSVLootboxReader.h"
#include "game/economy/Draw.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/Reward.h"
#include "game/economy/records/LootBoxInfo.h"
#include "tests/game/economy/EconomyTest.h"

using namespace LootBoxManager;
using Engine::TimeSpan;
using ZarvoNet::Qrux::UserData::LootBoxInfo;

namespace {

class LootBoxManagerTest : public EconomyTest {
protected:
    static LootBoxInfo& info() { return UserDataManager::Get<LootBoxInfo>().data; }
    // The key has to be in the tables: for an unknown one there is no box to dereference.
    static void Receive(const char* key) { ReceiveTemporaryLootBox(*ReceiveNewSpecificLootBox(key)); }
    static void BeginToOpen(const char* key) {
        Receive(key);
        AssignTemporaryLootBox();
    }
};

}  // namespace

TEST_F(LootBoxManagerTest, TheFirstWinsBringBagsOfTheirOwn) {
    for (const char* key : {"bag_first", "bag_second", "bag_third"}) {
        const auto box = ReceiveNewVersusLootBox(3);
        EXPECT_EQ(box->internalNameKey, key);
        ReceiveTemporaryLootBox(*box);
    }
    // After the three bags of their own the tier follows the number asked for. It is held to 6 at
    // most, and 0 brings no bag.
    EXPECT_EQ(ReceiveNewVersusLootBox(3)->tier, 3);
    EXPECT_EQ(ReceiveNewVersusLootBox(9)->tier, 6);
    EXPECT_EQ(ReceiveNewVersusLootBox(0), std::nullopt);
    EXPECT_EQ(ReceiveNewSpecificLootBox("bag_of_gold"), std::nullopt);
    // The bag is drawn at random, so one draw would prove little.
    for (int i = 0; i < 20; ++i) EXPECT_EQ(GetRandomFreeLootBox()->tier, 2);  // for a player of tier 1
}

TEST_F(LootBoxManagerTest, ThePriceFallsWithTheTimeLeft) {
    EXPECT_FALSE(isCurrentBoxReadyToOpen());
    BeginToOpen("bag_rare_t1");  // 8 hours, 40 octane
    EXPECT_EQ(GetCurrentBoxTimeLeft(), TimeSpan::Hours(8));
    // The waits add up: after 0, 3, 7.9 and 8 hours there are 8, 5, 0.1 and 0 hours left. Five of
    // eight hours cost 40 * 5 / 8 = 25, and the half octane for the last 0.1 hours is rounded up
    // to 1.
    for (const auto& [hours, cost] : {std::pair(0.0, 40), {3, 25}, {4.9, 1}, {0.1, 0}}) {
        Wait(TimeSpan::Hours(hours));
        EXPECT_EQ(GetInstantOpenLootBoxCost(*info().currentLootBox), cost) << hours;
    }
    EXPECT_TRUE(isCurrentBoxReadyToOpen());
    Receive("bag_rare_t1");
    // Time does not run for a bag that is still temporary, so it costs its full price.
    EXPECT_EQ(GetInstantOpenLootBoxCost(*info().temporaryLootBox), 40);
}

TEST_F(LootBoxManagerTest, AClockThatWasAheadHoldsNoBagBack) {
    Wait(TimeSpan::Days(90));
    BeginToOpen("bag_rare_t1");
    // With the clock set back, the bag would be ready only after 90 days and 8 hours. UpdateBoxes
    // cuts this down to the bag's own 8 hours.
    Wait(TimeSpan::Days(-90));
    UpdateBoxes();
    EXPECT_EQ(GetCurrentBoxTimeLeft(), TimeSpan::Hours(8));
}

TEST_F(LootBoxManagerTest, DismantlingOneBagOpensTheOtherSooner) {
    BeginToOpen("bag_epic_t1");  // 12 hours
    // Five of the six bags save an hour each, 12 - 5 = 7. The sixth is refused and has to stay
    // where it is.
    for (int i = 0; i < 6; ++i) {
        Receive("bag_common_t1");  // saves an hour
        DismantleTemporaryBox();
    }
    EXPECT_EQ(GetCurrentBoxTimeLeft(), TimeSpan::Hours(7));
    EXPECT_TRUE(info().temporaryLootBox);  // five are allowed
}

TEST_F(LootBoxManagerTest, OpensForItsPriceAndOnce) {
    wallet().EarnHard(50);
    Receive("bag_rare_t1");
    // Keeps a copy, because opening takes the bag out of the record and the test puts it back
    // later.
    const LootBox bag = *info().temporaryLootBox;
    const auto result = OpenTemporaryBox();
    ASSERT_TRUE(result);
    EXPECT_EQ(result->boxRarity, BoxRarity::Rare);
    EXPECT_EQ(wallet().hardAmount(), 10);
    // Experience goes to the player and not into the wallet, so it is the one kind of item that
    // the wallet need not own.
    for (const auto& item : result->items)
        EXPECT_TRUE(item.id == RewardResult::experienceId || wallet().OwnsItem(item.id)) << item.id;
    EXPECT_EQ(OpenTemporaryBox(), std::nullopt);

    // The game ended before the record knew: the bag comes back, and goes without being opened again.
    info().temporaryLootBox = bag;
    EXPECT_EQ(OpenTemporaryBox(), std::nullopt);
    EXPECT_FALSE(info().temporaryLootBox);

    Wait(TimeSpan::Seconds(1));
    Receive("bag_rare_t1");
    // Only 10 of the 50 octane are left for a price of 40. The result is the same as for the
    // repeated bag above, but here the bag stays.
    EXPECT_EQ(OpenTemporaryBox(), std::nullopt);  // too expensive
    EXPECT_TRUE(info().temporaryLootBox);
}

TEST_F(LootBoxManagerTest, ABagIsOpenedOnceWhereverTheGameEnds) {
    // Each round lets the game live one frame longer after the opening, so that the crash falls
    // before, between and after the steps of saving.
    for (int frames = 0; frames < 5; ++frames) {
        wallet().EarnHard(40);
        Wait(TimeSpan::Seconds(1));
        Receive("bag_rare_t1");
        // Saves the money and the bag first, so that the crash can undo nothing but the opening.
        application->RunFor(0.1);
        const auto spent = wallet().hard.spent;
        ASSERT_TRUE(OpenTemporaryBox());
        for (int i = 0; i < frames; ++i) application->RunFrame();
        Restart(true);
        UpdateBoxes();
        // Either both sides know of the opening or neither does: the bag is still there exactly
        // when its price has not been spent.
        EXPECT_EQ(info().temporaryLootBox.has_value(), wallet().hard.spent == spent) << frames;
        DiscardTemporaryLootBox();
    }
}

TEST_F(LootBoxManagerTest, ABagHoldsTheSameOnAllDevices) {
    Receive("bag_rare_t1");
    const LootBox bag = *info().temporaryLootBox;
    const std::string contents = bag.GetReward()->ToString();
    // Takes a number from the common draw in between. The contents must depend on the bag alone
    // and not on how much was drawn before.
    Draw::Percent();
    EXPECT_EQ(bag.GetReward()->ToString(), contents);
}

TEST_F(LootBoxManagerTest, BagsOfTwoDevicesAllStayAndOpenOneAfterTheOther) {
    const Engine::DateTime noon = Engine::DateTime::FromDate(2026, 6, 1) + TimeSpan::Hours(12);
    // The fixture's clock stands at noon, so the first bag is ready now and the second needs four
    // more hours.
    const LootBox ready{.id = "ready", .endTime = noon},
        opening{.id = "opening", .endTime = noon + TimeSpan::Hours(4)},
        older{.id = "older", .receiveTime = noon},
        newer{.id = "newer", .receiveTime = noon + TimeSpan::Hours(1)};
    LootBoxInfo phone, tablet;
    std::tie(phone.currentLootBox, phone.temporaryLootBox) = std::tie(ready, older);
    std::tie(tablet.currentLootBox, tablet.temporaryLootBox) = std::tie(opening, newer);
    // Which device saved last must make no difference, so both orders are tried.
    for (const auto& [later, earlier] : {std::pair(phone, tablet), {tablet, phone}}) {
        info() = later;
        info().Join(later, earlier);
        // The bag that is ready sooner comes first. Discarding it brings up the other one, whose
        // end time has not moved.
        for (const LootBox* bag : {&ready, &opening}) {
            ASSERT_TRUE(info().currentLootBox);
            EXPECT_EQ(info().currentLootBox->id, bag->id);
            EXPECT_EQ(info().currentLootBox->endTime, bag->endTime);
            DiscardCurrentLootBox();
        }
        // Of the temporary bags the one received last comes first.
        for (const LootBox* bag : {&newer, &older}) {
            ASSERT_TRUE(info().temporaryLootBox);
            EXPECT_EQ(info().temporaryLootBox->id, bag->id);
            DiscardTemporaryLootBox();
        }
        info().Join(later, earlier);  // the other device has not heard of it yet
        EXPECT_FALSE(info().currentLootBox || info().temporaryLootBox);
        // The wallet still remembers these four bags as finished. Without clearing this, the
        // second round would begin with none of them.
        wallet().doneOnce.clear();
    }
}

TEST_F(LootBoxManagerTest, KeepsABagWhoseContentsNobodyKnows) {
    BeginToOpen("bag_common_t1");
    info().currentLootBox->rewardKey = "of another version";
    Wait(TimeSpan::Hours(5));
    // When the contents cannot be found, nothing is given and the bag stays in the record, so that
    // it is not lost.
    EXPECT_EQ(OpenCurrentBox(), std::nullopt);
    EXPECT_TRUE(info().currentLootBox);
}

TEST_F(LootBoxManagerTest, ContentsFollowTheTierOfTheBag) {
    // The rule is added to the bag's tier and the sum is held between 1 and 7: 3 + 1 gives 4, 7 +
    // 1 stays at 7, and 0 + 0 is raised to 1.
    for (const auto& [rule, tier, chosen] : {std::tuple(0, 3, 3), {1, 3, 4}, {1, 7, 7}, {0, 0, 1}})
        EXPECT_EQ(CSVLootboxReader::GetChosenTier(rule, 1, 7, tier), chosen) << rule << tier;
    const auto& contents = *CSVLootboxReader::GetLootbox("ultra");
    for (int i = 0; i < 50; ++i)
        for (const auto& [id, count] : contents.GetReward(5).itemRewards) {
            // Items that are not bike parts have no tier to compare and pass. Parts from a bag of
            // tier 5 may be of that tier or one above.
            const BikePart* part = BikePartManager::GetBikePart(id);
            EXPECT_TRUE(!part || part->tier == 5 || part->tier == 6) << id;
        }
}

TEST_F(LootBoxManagerTest, TellsWhatABagCanHold) {
    double sum = 0;
    for (const auto& [example, item] :
         CSVLootboxReader::GetLootbox("common")->channels[1].labels[0]->GetGenericItemsAndDropChances(2)) {
        // Each line on show stands for one item, and the chances of all lines together have to
        // make up the whole.
        EXPECT_EQ(example.itemRewards.size(), 1u) << item.title;
        EXPECT_TRUE(item.title.starts_with("Tier 1-3 ")) << item.title;
        sum += item.dropChance;
    }
    EXPECT_NEAR(sum, 1, 1e-6);
}
