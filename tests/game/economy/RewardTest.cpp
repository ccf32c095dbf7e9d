/*
 * Checks rewards and prices: reading them from text, reckoning with them, showing them to the
 * player, and drawing them from tables. ToText puts a whole reward into one line, so that a single
 * comparison covers money, experience and items. The tests that need names or values of items load
 * the catalogues first, and the last one brings its own tables.
 */
#include "engine/core/Application.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/CSVRewardManager.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/Price.h"
#include "game/economy/Reward.h"
#include "game/economy/RiderGearManager.h"
#include "tests/game/economy/SmallTables.h"

#include <gtest/gtest.h>

namespace {

std::string ToText(const Reward& reward) {
    std::string text =
        std::to_string(reward.soft) + ' ' + std::to_string(reward.hard) + ' ' + std::to_string(reward.xp);
    // Items come in the order in which the reward holds them, and the expected texts rely on it.
    for (const auto& [id, amount] : reward.itemRewards) text += ' ' + id + ':' + std::to_string(amount);
    return text;
}

}  // namespace

TEST(Reward, IsReadFromText) {
    const Engine::Application application;
    // In the last case soft=2 replaces soft=1, while the differently written Soft=3 is added, 2 +
    // 3 = 5. In the same way " a =2" and "a" make 3. An item without a number counts as one, but
    // hard without a number brings nothing.
    for (const auto& [text, reward] : std::initializer_list<std::pair<const char*, const char*>>{
             {"", "0 0 0"},
             {"soft=100&hard=5&xp=20&engine_a&decal_b=2", "100 5 20 engine_a:1 decal_b:2"},
             {"&soft=1&soft=2&hard& a =2&a&Soft=3", "5 0 0 a:3"},
         })
        EXPECT_EQ(ToText(Reward::Parse(text)), reward) << text;
    EXPECT_THROW(Reward::Parse("soft=many"), Engine::FormatError);
}

TEST(Reward, AddsSubtractsAndScales) {
    const Reward a = Reward::Parse("soft=10&a&b=2"), b = Reward::Parse("soft=20&b&c");
    EXPECT_EQ(ToText(a + b), "30 0 0 a:1 b:3 c:1");
    // Money may fall below zero, but items may not: "c", which the first reward lacks, is left
    // out, and "b" disappears once its count reaches 0.
    EXPECT_EQ(ToText(a - b), "-10 0 0 a:1 b:1");
    EXPECT_EQ(ToText(a - b - b), "-30 0 0 a:1");
    // Halves are rounded to the even number, 2.5 to 2 and 3.5 to 4. The next line shows that
    // scaling leaves the items as they are.
    EXPECT_EQ(ToText(Reward(5, 7, 0) * 0.5f), "2 4 0");
    EXPECT_EQ(ToText(0.1f * (a + Reward(90, 0, 15))), "10 0 2 a:1 b:2");
}

TEST(Reward, PaysForWhatOneHas) {
    Engine::Application application;
    ASSERT_EQ(LoadTables(BikePartManager::Load), "");
    ASSERT_EQ(LoadTables(ItemColorManager::Load), "");
    ASSERT_EQ(LoadTables(RiderGearManager::Load), "");
    // An id that no catalogue knows still brings 10, while one that differs from a known id in its
    // capitals brings nothing.
    for (const auto& [id, amount] : std::initializer_list<std::pair<const char*, int>>{
             {"engine_t3_common", 50},
             {"engine_t3_epic", 400},
             {"Engine_t3_epic", 0},  // known, but written otherwise
             {"decal_krokodyn_engine_t1", 70},
             {"rough_sand", 10},
             {"gear_loud_goose_helmet", 105},
             {"spare tooth", 10},
         })
        EXPECT_EQ(Reward::GetSoftCurrencyForDuplicate(id), amount) << id;
}

TEST(Reward, IsShownInOneLine) {
    Engine::Application application;
    ASSERT_EQ(LoadTables(BikePartManager::Load), "");
    ASSERT_EQ(LoadTables(CSVRewardManager::Load), "");
    EXPECT_EQ(Reward(100, 5, 0).ToStringWithSprites(),
              "<sprite name=currency soft>100 <sprite name=currency hard>5");
    // An item is shown only under its id with "part_" in front; the bare id gives no text.
    EXPECT_EQ(Reward::Parse("engine_t2_rare").ToStringWithSprites(), "");
    const std::string name = BikePartManager::GetBikePart("engine_t2_rare")->localizedName();
    EXPECT_EQ(Reward::Parse("xp=3&part_engine_t2_rare").ToStringWithSprites(),
              "<sprite name=xp>3 1x " + name);

    const Reward one = Reward::Parse("engine_t2_rare");
    EXPECT_EQ(one.GetStoreTitle("part_engine_t2_rare", "CSV/Offer_daily_part"),
              "<color=#6A4F5E><color=#2766C8>Rare Tier 2</color></color>\n" + name);
    EXPECT_EQ(one.GetStoreTitle("t2_bikepart_gacha", "Store/Name_Engine"), "{[NAME]}");
}

TEST(Price, IsShownWithItsCurrencies) {
    const Engine::Application application;
    EXPECT_EQ(Price().ToStringWithSprites(), "Free");
    // The soft amount comes first in the braces, but the hard one is shown first.
    EXPECT_EQ((Price{30, 2}.ToStringWithSprites()),
              "<sprite name=currency hard> 2 <sprite name=currency soft> 30 ");
    EXPECT_EQ((Price{0, 7}.ToString()), "7");
    EXPECT_EQ((Price{-5, 0}.ToString()), "0");
}

TEST(CSVRewards, ReadRewardsFromWhatTheLinesAdd) {
    SmallTables tables;
    // An item that stands in a group several times is drawn more often: "things" holds "a" three
    // times and "b" once, so 75% and 25%.
    tables.Write("Colors Item Groups", "Title\nMoney,soft_currency\nthings,a,b,,a,a\nnone\n");
    tables.Fill("Gacha Rewards",
                ",,,,,money,1,100%\n"  // above the first reward: leads nowhere
                "First,1,50%,x,60%,money,250,100%\n"
                ",,,y,40%,things,1,30%\n"
                ",,,,,money,2,70%\n"
                ",,,,,unknown,2,70%\n"
                ",2,100,,100,things,3,100\n"
                "first,1,100%,x,100%,money,9,100%\n"
                ",,,,,money,9,100%\n"
                "second,1,100%,,100%,unknown,9,100%\n"
                ",,,,,money,9,100%\n"
                ",2,100%,,100%,none,9,100%\n");
    ASSERT_EQ(LoadTables(CSVRewardManager::Load), "");
    // The second "first" adds nothing, as its name differs from "First" only in capitals. Rewards
    // are kept in small letters, and GetCsvReward does not adapt the name it is given.
    EXPECT_EQ(CSVRewardManager::csvRewards().size(), 2u);
    EXPECT_EQ(CSVRewardManager::GetCsvReward("First"), nullptr);
    // Chances multiply along the way. In channel 1 money has 50% * (60% + 40% * 70%) = 44%, and
    // "things" has 50% * 40% * 30% = 6%, split into 4.5% and 1.5%. The unknown group is left out.
    EXPECT_EQ(CSVRewardManager::GetDropChancesToString("first"),
              "Channel 1: \nsoft_currency = 44%\na = 4.5%\nb = 1.5%\nChannel 2: \na = 75%\nb = 25%\n");
    // Adds up every entry regardless of its chance: 250 + 2 money, and "things" 1 + 3 times, each
    // time with three "a" and one "b".
    EXPECT_EQ(ToText(*CSVRewardManager::GetAllRewards("first")), "252 0 0 a:12 b:4");
    // This reward exists but holds nothing to give, so it is an empty reward and not the missing
    // value that an unknown name gives.
    EXPECT_EQ(ToText(*CSVRewardManager::GetReward("second")), "0 0 0");
    EXPECT_EQ(CSVRewardManager::GetReward("third"), std::nullopt);
}
