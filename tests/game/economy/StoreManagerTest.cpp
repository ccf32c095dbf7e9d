/*
 * Checks which offers the store shows at a given time and what taking one does to the wallet. The
 * StoreSchedule and StoreOffer tests build offers by hand and ask them about made-up clocks. The
 * StoreManagerTest ones go through the list in the StoreInfo record: UpdateStoreOffers fills it,
 * Find looks an offer up, and TakeOffer or TakeFreeBox takes it. An offer that is used after the
 * list may have changed is copied first, because Find points into the list itself.
 */
#include "engine/core/Application.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/RiderGearManager.h"
#include "game/economy/StoreManager.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/economy/records/StoreInfo.h"
#include "game/foundation/TimeUtil.h"
#include "game/services/GameABTests.h"
#include "game/store/StoreMenu.h"
#include "tests/game/economy/EconomyTest.h"

#include <algorithm>
#include <cmath>
#include <set>

using namespace StoreManager;
using Engine::DateTime;
using Engine::TimeSpan;
using ZarvoNet::Qrux::UserData::StoreInfo;

namespace {

// A time in the first cycle.
DateTime At(int week, int day, double hour) {
    // Weeks count from 1 and days from 0, which is Monday, as the cycle begins on Monday 2
    // September 2019. At(3, 4, 0) is 14 + 4 days later, Friday 20 September. Weeks above 12 lie in
    // the next cycle.
    return DateTime::FromDate(2019, 9, 2) + TimeSpan::Days((week - 1) * 7 + day) + TimeSpan::Hours(hour);
}

// For tests in which the server's time and the player's own must not differ.
Clocks Everywhere(const DateTime& time) {
    return {time, time};
}

class StoreManagerTest : public EconomyTest {
protected:
    static std::vector<StoreOffer>& shown() {
        return UserDataManager::Get<StoreInfo>().data.currentStoreOffers;
    }
    // The pointer leads into the list and is good only until offers are added or removed; it is
    // null when no offer has the key.
    static StoreOffer* Find(std::string_view rewardKey) {
        const auto found = std::ranges::find(shown(), rewardKey, &StoreOffer::rewardKey);
        return found == shown().end() ? nullptr : &*found;
    }
};

}  // namespace

TEST(StoreSchedule, GoesRoundInTwelveWeeks) {
    // 24 November is 83 days after the start and so the last day of week 12; one day more begins
    // week 1 again. The day before the start must give 12, so the count has to wrap backwards too.
    for (const auto& [date, week] : {std::pair(DateTime::FromDate(2019, 9, 2), 1),
                                     {DateTime::FromDate(2019, 11, 24), 12},
                                     {DateTime::FromDate(2019, 11, 25), 1},
                                     {DateTime::FromDate(2019, 9, 1), 12}})
        EXPECT_EQ(GetWeekCalculation(date), week) << date.ToIsoText();
}

TEST(StoreSchedule, TellsHowLongAnOfferIsShown) {
    const Engine::Application application;
    const StoreOffer friday{.week1 = "3", .day = "friday"};
    // This one runs from Sunday 20:00 to Monday 4:00, across the end of the cycle. On Monday at
    // 1:00 three hours are left, in week 13 as in week 1, though the offer names week 12.
    const StoreOffer night{
        .duration = TimeSpan::Hours(8), .timeOfDay = TimeSpan::Hours(20), .week1 = "12", .day = "sunday"};
    // It names no time of day, and its two hours do not end it at 2:00: at 23:00 it is still there
    // for the hour until midnight.
    const StoreOffer gift{
        .offerType = OfferType::Freebie, .duration = TimeSpan::Hours(2), .week1 = "all", .day = "all"};
    const struct {
        const StoreOffer& offer;
        DateTime time;
        double hoursLeft;  ///< -1 when it is not shown
    } cases[]{
        {friday, At(3, 4, 0), 24}, {friday, At(3, 4, 23), 1},   {friday, At(3, 5, 0.1), -1},
        {friday, At(2, 4, 1), -1}, {friday, At(15, 4, 12), 12}, {night, At(12, 6, 20), 8},
        {night, At(13, 0, 1), 3},  {night, At(1, 0, 1), 3},     {night, At(1, 0, 4.1), -1},
        {gift, At(5, 2, 23), 1},
    };
    for (const auto& [offer, time, hoursLeft] : cases) {
        const auto left = GetTimeLeft(offer, Everywhere(time));
        EXPECT_NEAR(left ? left->totalHours() : -1, hoursLeft, 1e-6) << time.ToIsoText();
    }
}

TEST(StoreSchedule, OffersWithATimeOfDayGoByThePlayersClock) {
    // The clocks are eight hours apart, so a wrong choice cannot pass by chance. A flash offer
    // goes by the local one even without a time of day.
    const Clocks clocks{At(1, 0, 1), At(1, 0, 9)};
    EXPECT_EQ(StoreOffer().ClockOf(clocks), clocks.server);
    EXPECT_EQ(StoreOffer{.offerType = OfferType::Flash}.ClockOf(clocks), clocks.serverLocal);
    EXPECT_EQ(StoreOffer{.timeOfDay = TimeSpan::Hours(1)}.ClockOf(clocks), clocks.serverLocal);
}

TEST(StoreOffer, IsForPlayersWhoMeetBothConditions) {
    const StoreOffer offer{.firstSegmentationMetric = SegmentationMetric::MinLevel,
                           .firstSegmentationAmount = 5,
                           .secondSegmentationMetric = SegmentationMetric::MaxTrophies,
                           .secondSegmentationAmount = 100};
    // Both limits belong to the range: level 5 and 100 trophies are just enough.
    EXPECT_TRUE(offer.IsWithinSegmentationMetrics({5, 1, 100}));
    EXPECT_FALSE(offer.IsWithinSegmentationMetrics({4, 1, 100}));
    EXPECT_FALSE(offer.IsWithinSegmentationMetrics({5, 1, 101}));
}

TEST(StoreOffer, IsKnownByWhatTheTableSays) {
    StoreOffer offer{
        .nameLocKey = "CSV/Offer", .price = {100, 0}, .rewardKey = "part", .week1 = "all", .day = "all"};
    StoreOffer taken = offer;
    // What the player did with an offer and when it ends must not count for equality or hash, or a
    // taken offer would no longer match its row in the table. The price does count.
    taken.purchaseAmount = 1;
    taken.endTime = At(1, 0, 0);
    EXPECT_EQ(offer, taken);
    EXPECT_EQ(offer.GetHashCode(), -699714492);  // stored by players: it must never change
    taken.price.soft = 99;
    EXPECT_NE(offer, taken);
    EXPECT_NE(offer.GetHashCode(), taken.GetHashCode());
}

// The offers that change, as a player in the second zone finds them.
TEST_F(StoreManagerTest, ShowsWhatTheTableNamesForTwelveWeeks) {
    const std::vector<std::string> parts{"bar",     "engine",  "ecu",   "suspension",
                                         "exhaust", "plastic", "tires", "wheels"};
    const std::vector<std::string> weekends{"gear_set_disco_marmot", "decal_set_krokodyn",
                                            "gear_set_moonbucket",   "decal_set_nonna_turbo",
                                            "gear_set_royal_pickle", "whole_bike_t3"};
    int seasonOpenings = 0;
    bool wasOpening = false;
    // Steps of three hours from 7:30 never fall on a moment of change, such as 6:00, 16:00 or
    // midnight, so no expectation hangs on which side such a moment belongs to.
    for (double hour = 7.5; hour < 13 * 7 * 24; hour += 3) {  // into the next cycle
        const Clocks clocks = Everywhere(At(1, 0, hour));
        UpdateStoreOffers({.level = 20, .highestZone = 2}, clocks);
        const auto day = static_cast<size_t>(hour / 24);
        const double hourOfWeek = std::fmod(hour, 7 * 24);

        // Eight parts share seven days, so Sunday has both tires and wheels. A multiset also finds
        // an offer that is shown twice.
        std::multiset<std::string> expected{"part_" + parts[day % 7] + "_t3_rare"};
        if (day % 7 == 6) expected.insert("part_wheels_t3_rare");
        // At 1:30 on the second Monday, hour 169.5, this gives 163.5 / 168, still week 0. Weeks 8
        // to 11 show the first four parts again, and week 12 becomes 0 and starts over.
        const size_t week = static_cast<size_t>((hour - 6) / (7 * 24)) % 12;  // changes on Monday at 6
        expected.insert("part_" + parts[week % 8] + "_t3_epic");
        // Weekend offers begin on Friday at 16:00 and last until the week ends. Six of them take
        // turns, so each comes twice in a cycle.
        if (hourOfWeek > 4 * 24 + 16) expected.insert(weekends[day / 7 % 6]);

        std::multiset<std::string> changing;
        for (const StoreOffer& offer : StoreMenu::GetSortedOffers()) {
            EXPECT_GT(offer.endTime, offer.ClockOf(clocks)) << offer.rewardKey;
            // Offers that do not take turns are left out, since the expected set knows nothing of
            // them.
            if (offer.rewardKey.starts_with("part_") || std::ranges::count(weekends, offer.rewardKey) > 0)
                changing.insert(offer.rewardKey);
        }
        ASSERT_EQ(changing, expected) << "day " << day << ", hour " << std::fmod(hour, 24);
        const bool isOpening = Find("season_opener");
        // Counts only the step from hidden to shown, not each time that the offer is seen.
        seasonOpenings += isOpening && !wasOpening;
        wasOpening = isOpening;
    }
    EXPECT_EQ(seasonOpenings, 1);  // it comes once, and the next cycle does not bring it again
}

TEST_F(StoreManagerTest, SellsAnItemOnce) {
    UpdateStoreOffers();
    StoreOffer* offer = Find("part_bar_t2_rare");
    ASSERT_TRUE(offer);
    EXPECT_TRUE(offer->isAvailable());
    EXPECT_EQ(offer->price.soft, 600);
    wallet().EarnItems("bar_t2_rare", 1);
    EXPECT_FALSE(offer->isAvailable());
    // More than the price of 600, so the refusal below comes from owning the item and not from
    // lack of money.
    wallet().EarnSoft(1000);
    EXPECT_EQ(TakeOffer(*offer), std::nullopt);  // the store may show it still
}

TEST_F(StoreManagerTest, TakesThePriceAndGivesTheContents) {
    UpdateStoreOffers();
    const StoreOffer part = *Find("part_bar_t2_rare");
    EXPECT_EQ(TakeOffer(part), std::nullopt);  // too expensive
    wallet().EarnSoft(1000);
    ASSERT_TRUE(TakeOffer(part));
    EXPECT_EQ(wallet().softAmount(), 400);
    EXPECT_TRUE(wallet().OwnsItem("bar_t2_rare"));
    EXPECT_EQ(TakeOffer(part), std::nullopt);  // once a day

    // The taking must have been stored: after a restart the offer is still refused, and the
    // balance stays at 1000 - 600.
    Restart();
    EXPECT_EQ(TakeOffer(part), std::nullopt);
    EXPECT_EQ(wallet().softAmount(), 400);
}

TEST_F(StoreManagerTest, GiftsOpenAgainAfterAWhile) {
    UpdateStoreOffers();
    const StoreOffer snack = *Find("pit_snack"), bag = *Find("free_bag");  // every 4 and 20 hours
    // The waits add up: three hours after the first taking it is closed, and one more makes the
    // four that it needs.
    for (const auto& [hours, isOpen] : {std::pair(0, true), {3, false}, {1, true}}) {
        Wait(TimeSpan::Hours(hours));
        EXPECT_EQ(TakeOffer(snack).has_value(), isOpen) << hours;
    }
    EXPECT_TRUE(TakeFreeBox(bag));
    EXPECT_EQ(LootBoxManager::ReceiveNewVersusLootBox(3)->internalNameKey, "bag_first");  // that is still due
    EXPECT_FALSE(TakeFreeBox(bag));
    // Looked up again, because bag is a copy from before the taking.
    EXPECT_EQ(GetOfferState(*Find("free_bag"), Clocks::Now()), OfferState::Locked);
}

TEST_F(StoreManagerTest, AClockThatWasAheadHoldsNoGiftBack) {
    UpdateStoreOffers();
    const StoreOffer snack = *Find("pit_snack");
    Wait(TimeSpan::Days(90));
    EXPECT_TRUE(TakeOffer(snack));
    // The gift was taken at a time that now lies 90 days ahead. It must neither open at once nor
    // stay shut for those days, but wait its usual four hours.
    Wait(TimeSpan::Days(-90));
    UpdateStoreOffers();
    EXPECT_FALSE(TakeOffer(snack));
    Wait(TimeSpan::Hours(4));
    UpdateStoreOffers();
    EXPECT_TRUE(TakeOffer(snack));
}

TEST_F(StoreManagerTest, AGiftThatBringsTheNextLevelIsTakenOnce) {
    auto& progress = UserDataManager::Get<ZarvoNet::Qrux::UserData::PlayerProgression>().data;
    UpdateStoreOffers();
    const StoreOffer snack = *Find("pit_snack");
    // One point is missing, so the experience in the gift raises the level while the gift is being
    // taken.
    progress.currentXp = progress.xpForNextLevel() - 1;
    // With only the gift in the list, a size above 1 afterwards proves that the offers were
    // renewed during the taking. The gift must stay taken all the same.
    shown() = std::vector{snack};  // the others begin as soon as the level rises
    EXPECT_TRUE(TakeOffer(snack));
    EXPECT_EQ(progress.level, 2);
    EXPECT_GT(shown().size(), 1u);
    EXPECT_FALSE(TakeOffer(snack));
}

TEST_F(StoreManagerTest, TriesOffersOutOnAPartOfThePlayers) {
    UpdateStoreOffers();
    EXPECT_EQ(Find("welcome_kit")->price.hard, 45);
    RemoteConfigurableObject::SetValues({{"store_welcome_offer_1", "1"}});
    UpdateStoreOffers();
    EXPECT_EQ(Find("welcome_kit")->price.hard, 35);
}

TEST_F(StoreManagerTest, ForgetsOffersOfAnotherTable) {
    UpdateStoreOffers();
    const size_t count = shown().size();
    shown().push_back({.rewardKey = "of another version"});
    ClearDeprecatedItems();
    EXPECT_EQ(shown().size(), count);
}

TEST_F(StoreManagerTest, KnowsWhatItSells) {
    // Blanks around an id and capitals in it do not matter.
    for (const auto& [id, type] : {std::pair("engine_t1_rare", ItemType::BikePart),
                                   {" Rough_Sand ", ItemType::Color},
                                   {"decal_krokodyn_tires", ItemType::BikeDecal},
                                   {"gear_moonbucket_helmet", ItemType::RiderGear},
                                   {"spare tooth", ItemType::Unknown}})
        EXPECT_EQ(GetItemType(id), type) << id;
    EXPECT_EQ(GetItemNameLocalized("spare tooth"), "spare tooth");
    EXPECT_EQ(GetItemNameAndPrefixLocalized("rough_sand"), "<size=-5>Bike & Gear color</size>\nRough Sand");

    // The better part comes first, so a gain in speed is a positive difference.
    const auto stats = CompareParts(*BikePartManager::GetBikePart("engine_t2_rare"),
                                    *BikePartManager::GetBikePart("engine_t1_common"));
    ASSERT_EQ(stats.size(), 3u);
    EXPECT_EQ(stats[0].type, BikePartStat::Speed);
    EXPECT_GT(stats[0].difference, 0);
}

TEST_F(StoreManagerTest, TheGarageListsWhatThePlayerOwns) {
    EXPECT_TRUE(BikePartManager::GetAllOwnedBikeParts(BikePartType::Engine).empty());
    for (const char* id : {"engine_t3_epic", "bar_t1_rare", "engine_t1_rare", "nothing"})
        wallet().EarnItems(id, 1);
    // The epic engine was earned first but is listed last; the bar and the unknown id are left
    // out.
    const auto engines = BikePartManager::GetAllOwnedBikeParts(BikePartType::Engine);
    ASSERT_EQ(engines.size(), 2u);
    EXPECT_EQ(engines[0]->id, "engine_t1_rare");

    using namespace RiderGearManager;
    EarnEquippableRiderGearSet(RiderGearSet::defaultId, "test");
    ASSERT_EQ(GetAllOwnedEquippableRiderGearSets().size(), 1u);
    // A set is listed only while all its pieces are owned, so losing the boots removes it.
    wallet().SpendItems("gear_unbranded1_boots", 1);
    EXPECT_TRUE(GetAllOwnedEquippableRiderGearSets().empty());
}
