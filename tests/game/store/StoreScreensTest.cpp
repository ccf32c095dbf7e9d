/*
 * Plays the store, the loot bag popups and the rewarded ads much as a player would: a test opens a
 * menu or popup, clicks objects by their path or presses keys, lets the application run for a
 * while and then checks the wallet, the user data and which popup is left. The fixture starts with
 * a player who has the start equipment, 5000 soft currency and the lessons already seen. The
 * stretches of running time matter, because popups come, go and count down in them. Bags move from
 * a temporary place, where the player decides about them, to the current one, where they wait to
 * open.
 */
#include "engine/core/Scene.h"
#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/input/Keys.h"
#include "engine/ui/Chooser.h"
#include "engine/ui/Control.h"
#include "engine/ui/Rectangle.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Onboarding.h"
#include "game/economy/CSVRewardManager.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/RiderGearManager.h"
#include "game/economy/records/Equipment.h"
#include "game/economy/records/LootBoxInfo.h"
#include "game/firststeps/Lessons.h"
#include "game/firststeps/Overlay.h"
#include "game/foundation/TimeUtil.h"
#include "game/hub/MainMenu.h"
#include "game/menus/TopBar.h"
#include "game/services/AdsManager.h"
#include "game/store/LootBoxInfoPopup.h"
#include "game/store/LootBoxPopup.h"
#include "game/store/LootBoxRewardPopup.h"
#include "game/store/MainMenuRewardedAdButton.h"
#include "game/store/ShoppingCartPopup.h"
#include "game/store/ShowStoreOffersPopup.h"
#include "game/store/ShowStorePurchasePopup.h"
#include "game/store/StoreMenu.h"
#include "game/store/StoreOfferMainMenuDisplay.h"
#include "tests/flows/CurrentMenu.h"
#include "tests/flows/Hand.h"
#include "tests/flows/RunUntil.h"
#include "tests/game/economy/EconomyTest.h"

#include <algorithm>
#include <set>

using ZarvoNet::Qrux::UserData::Equipment;
using ZarvoNet::Qrux::UserData::LootBoxInfo;

namespace {

// Has an ad ready at all times and resolves its promises at once, Show with true, so what follows
// an ad can be tested without a network.
struct FakeAds : AdNetwork {
    Engine::Promise<> Load(const std::string&) override { return Engine::Promise<>::Resolved(); }
    bool IsReady(const std::string&) const override { return true; }
    Engine::Promise<bool> Show(const std::string&, const std::string&) override {
        return Engine::Promise<bool>::Resolved(true);
    }
    void Hide() override {}
};

class StoreScreens : public EconomyTest {
protected:
    // Gives a reference into the live record, so a test can switch a single lesson on again by
    // setting its flag to false.
    static auto& lessons() {
        return UserDataManager::Get<ZarvoNet::Qrux::UserData::Onboarding>().data.versus;
    }
    StoreScreens() {
        // With the flags set, no lesson steps between a test and the screen it looks at.
        lessons() = {true, true, true, true, true, true, true, true};
        wallet().TakeStartEquipment();
        wallet().EarnSoft(5000);
        application->RunFor(0.1);
    }

    static LootBoxInfo& bags() { return UserDataManager::Get<LootBoxInfo>().data; }
    // Counts from 0 in the order of the manager's container and does not check the end, so the
    // number must be smaller than the number of boxes. The reference points into that container.
    static const LootBoxManager::LootBox& bag(size_t number) {
        return std::next(LootBoxManager::allLootBoxes().begin(), static_cast<long>(number))->second;
    }
    // The 1.5 seconds let popups open or close before the next check. A test with a countdown has
    // to add them to its own waiting time.
    void Click(const std::string& path) {
        Hand::Click(path);
        application->RunFor(1.5);
    }
};

}  // namespace

TEST_F(StoreScreens, WhatIsBoughtCanBeWornAtOnce) {
    StoreManager::UpdateStoreOffers();
    StoreManager::TakePopupOffers();
    StoreMenu::Open()->Init();
    application->RunFor(1);
    const auto offers = StoreMenu::GetSortedOffers();
    // Looks for a single part sold for soft currency, which the fixture's 5000 are there to pay.
    const auto part = std::ranges::find_if(offers, [](const auto& offer) {
        return offer.price.soft > 0 && offer.rewardKey.starts_with("part_") && offer.offerSpace == 1;
    });
    ASSERT_NE(part, offers.end());
    const auto before = wallet().softAmount();
    // A copy, as the record itself changes when the part is put on.
    const auto bike = UserDataManager::Get<Equipment>().data.bike;
    // Calls the handler instead of clicking, so it does not matter where in the scrolled store the
    // card stands.
    Engine::ForEachInScenes<StoreOfferWidget>([&](StoreOfferWidget& widget) {
        if (widget.offer() == *part) widget.OnClickBuy();
    });
    application->RunFor(1);
    EXPECT_EQ(wallet().softAmount(), before - part->price.soft);
    Click("Bought/Equip");
    EXPECT_EQ(Popup<>::current(), nullptr);  // nothing was left to take
    EXPECT_FALSE(UserDataManager::Get<Equipment>().data.bike == bike);

    application->RunFor(11);  // the store has looked for news
    int bought = 0;
    Engine::ForEachInScenes<StoreOfferWidget>([&](const StoreOfferWidget& widget) {
        bought += widget.offer() == *part && widget.infoText->text == "BOUGHT";
    });
    // Exactly one card: none would mean that the refresh dropped the bought offer, two that it was
    // added again.
    EXPECT_EQ(bought, 1);
}

TEST_F(StoreScreens, WhatThePlayerHadBeforeBringsMoneyAndCanBeWornToo) {
    Reward reward;
    reward.AddItem("engine_t2_epic", 1);
    // The same reward is given twice. The first pass closes the popup without equipping, so the
    // engine is owned but not worn; the second gets it as a duplicate, must name the 400 paid for
    // it, and equips it from there.
    for (const bool hadIt : {false, true}) {
        ShowStorePurchasePopup::Open()->Init("", reward, wallet().BuyReward(reward, {}, "test"));
        application->RunFor(1);
        auto& card = *Engine::FindInScenes<DisplayItemWidget>();
        EXPECT_EQ(card.duplicate->isActive(), hadIt);
        EXPECT_EQ(card.duplicateLabel->text.find("400") != std::string::npos, hadIt);
        Click(hadIt ? "Bought/Equip" : "ShowStorePurchasePopup/Close");
        EXPECT_EQ(Popup<>::current(), nullptr);
        EXPECT_EQ(
            UserDataManager::Get<Equipment>().data.bike.GetPart(BikePartType::Engine)->id == "engine_t2_epic",
            hadIt);
    }
}

TEST_F(StoreScreens, AnOfferThatEndsLeavesItsPopup) {
    // Lets a second pass first, so the popup can react to the time, then gathers the reward keys
    // on show. No store menu is open here, so the cards are those of the popup.
    const auto rewards = [&] {
        std::set<std::string> keys;
        application->RunFor(1);
        Engine::ForEachInScenes<StoreOfferWidget>(
            [&](const StoreOfferWidget& widget) { keys.insert(widget.offer().rewardKey); });
        return keys;
    };
    StoreManager::UpdateStoreOffers();
    StoreManager::TakePopupOffers();
    const auto offers = StoreMenu::GetSortedOffers();
    const auto daily =
        std::ranges::find(offers, StoreManager::OfferType::Daily, &StoreManager::StoreOffer::offerType);
    ASSERT_NE(daily, offers.end());
    ShowStoreOffersPopup::Open()->InitNewOffer({*daily});
    EXPECT_EQ(rewards(), std::set{daily->rewardKey});
    // A day later the daily offer is over. The popup has to remove its card and, being empty,
    // close by itself.
    Wait(Engine::TimeSpan::Hours(24));
    EXPECT_TRUE(rewards().empty());
    EXPECT_EQ(Popup<>::current(), nullptr);

    ShowStoreOffersPopup::Open()->InitGetCurrencyOffer({0, 100000});  // there is free octane every day
    const auto today = rewards();
    EXPECT_FALSE(today.empty());
    Wait(Engine::TimeSpan::Hours(24));
    const auto tomorrow = rewards();
    EXPECT_FALSE(tomorrow.empty());
    // This popup fills itself again instead of closing, and the new day brings other offers than
    // the old one.
    EXPECT_NE(tomorrow, today);
}

// On Fridays a price comes to lie where the player was just about to press something else.
TEST_F(StoreScreens, WhatIsNewSellsNothingBeforeItIsSeen) {
    UserDataManager::Get<ZarvoNet::Qrux::UserData::Onboarding>().data.career.hasShownTrack3 = true;
    wallet().EarnHard(1000);
    // 4 * 24 + 5 makes 101 hours, which leads from the fixture's starting time to the Friday meant
    // above. Another start would need another number here.
    Wait(Engine::TimeSpan::Hours(4 * 24 + 5));
    MainMenu::Open();
    // Stops as soon as a popup is there, so the first click below falls on the moment it appears.
    RunUntil([] { return Popup<>::current(); }, 20, 0);
    auto& price = Engine::FindInScenes<StoreOfferWidget>()->offerButton->object();
    const int64_t hard = wallet().hardAmount();
    // The clicks come 0, 0.2, 0.4 and 0.6 seconds after the popup and must buy nothing. The one
    // after the loop comes at 0.8 + 0.3 = 1.1 seconds and must buy, so ignored presses may not put
    // off the moment for long.
    for (int i = 0; i < 4; ++i) {  // whoever is ignored presses again
        Hand::Click(price);
        application->RunFor(0.2);
    }
    EXPECT_EQ(wallet().hardAmount(), hard);
    application->RunFor(0.3);
    Hand::Click(price);
    EXPECT_LT(wallet().hardAmount(), hard);
}

TEST_F(StoreScreens, AnOfferCanBeAMerePicture) {
    StoreManager::UpdateStoreOffers();
    StoreManager::TakePopupOffers();
    StoreMenu::Open()->Init();
    application->RunFor(1);
    auto& widget = *Engine::FindInScenes<StoreOfferWidget>();
    const Reward reward = *CSVRewardManager::GetReward("part_engine_t2_rare");
    // Keeps the widget's own offer but hands over another reward, so the title can only be right
    // if it is taken from the reward. With nothing to buy or view, both buttons have to go.
    widget.InitializeGraphicsOnly(widget.offer(), reward);
    application->RunFor(2);
    EXPECT_EQ(widget.titleText->text, Thing::Of(reward).front().name());
    EXPECT_FALSE(widget.offerButton->object().isActive());
    EXPECT_FALSE(widget.viewButton->object().isActive());
}

TEST_F(StoreScreens, SeveralThingsAreBoughtAfterAQuestion) {
    std::string answers;
    // The inner function keeps the pointer by value, since it outlives this call, and the string
    // by reference, so the string must outlive the popup.
    const auto note = [&](const char* answer) { return [&answers, answer] { answers += answer; }; };
    ShoppingCartPopup::Open()->Init(3, {250, 0}, note("buy "), note("no "), note("cancel "));
    application->RunFor(1);
    EXPECT_TRUE(Hand::Find<Engine::Text>("Panel/Details").text.starts_with("3 items for "));
    Click("Panel/Buy");
    Click("Panel/No");
    Click("Panel/Close");
    // Each button calls its own function once and in turn. Neither Buy nor No takes the panel
    // away, as the next click still finds its button there.
    EXPECT_EQ(answers, "buy no cancel ");
}

// The sign that tells more belongs to its offer: nobody lands on it who comes from another one.
TEST_F(StoreScreens, ArrowsLeadFromPriceToPrice) {
    StoreManager::UpdateStoreOffers();
    StoreManager::TakePopupOffers();
    StoreMenu::Open()->Init();
    application->RunFor(1);
    for (int i = 0; i < 6; ++i) {
        // Press and release get a frame each, so that every round counts as one separate key
        // press.
        Engine::Keys::Press(Engine::Key::Right);
        application->RunFrame();
        Engine::Keys::Release(Engine::Key::Right);
        application->RunFrame();
        const auto* chosen = Engine::Service<Engine::Chooser>().chosen();
        ASSERT_TRUE(chosen);
        if (i == 0) continue;  // the first press shows the ring
        EXPECT_EQ(chosen->object().name, "Buy") << i;
    }
}

// All at once or by a single garment, some of which are worn as a set only.
TEST_F(StoreScreens, ABoughtSetIsWornInItsColours) {
    // A copy from before the purchase. Inside the loop the rider is a reference to the live
    // record, so assigning this copy undresses him again before the second button is tried.
    const Equipment::Rider before = UserDataManager::Get<Equipment>().data.rider;
    const auto reward = *CSVRewardManager::GetReward("gear_set_royal_pickle");
    wallet().BuyReward(reward, {}, "test");
    for (const char* button : {"EquipAll", "Bought/Equip"}) {
        Equipment::Rider& rider = UserDataManager::Get<Equipment>().data.rider;
        rider = before;
        ShowStorePurchasePopup::Open()->Init("", reward);
        application->RunFor(1);
        // Uses the plain click, which lets no extra time pass: the clothes have to be on as soon
        // as the button is pressed.
        Hand::Click(button);
        Equipment::Rider set;
        set.SetFromRiderGearSet(*RiderGearManager::GetRiderGearSet("royal_pickle_set"));
        EXPECT_TRUE(rider == set);
        Popup<>::DestroyAll();
        application->RunFor(1);
    }
}

TEST_F(StoreScreens, TheMainMenuShowsOneOfferAfterTheOtherBesideTheWelcome) {
    MainMenu::Open();
    application->RunFor(1);
    const auto& display = *Engine::FindInScenes<StoreOfferMainMenuDisplay>();
    std::set<std::string> first, second;
    // Looks six times, 7 seconds apart. The first place has to show at least three different
    // titles in that time and never the welcome, while the second shows nothing but the welcome.
    for (int i = 0; i < 6; ++i) {
        first.insert(display.firstOffer->titleText->text);
        second.insert(display.secondOffer->titleText->text);
        application->RunFor(7);
    }
    const std::string welcome = Engine::Localisation::Text("CSV/Offer_welcome");
    EXPECT_GE(first.size(), 3u);
    EXPECT_FALSE(first.contains(welcome));
    EXPECT_EQ(second, std::set{welcome});

    Popup<>::DestroyAll();  // which may tell of the same offers
    Hand::Click("Offers/Second");
    application->RunFor(1);
    EXPECT_TRUE(CurrentMenu<StoreMenu>());
}

TEST_F(StoreScreens, APurseLeadsToWhereItsCurrencyIsToBeHad) {
    TopBar::SetActive(true);
    MainMenu::Open();
    application->RunFor(1);
    Popup<>::DestroyAll();
    // The first purse is clicked in the main menu, the other two while the store is already open,
    // so they have to move the store and not only open it.
    for (const std::string_view purse : {"Main/Octane", "Wallet/Brass", "Wallet/Octane"}) {
        Click(std::string(purse));
        const auto& store = *CurrentMenu<StoreMenu>();
        const StoreManager::StoreOffer* first = nullptr;
        store.object().ForEach<StoreOfferWidget>([&](const StoreOfferWidget& card) {
            const auto reward = CSVRewardManager::GetReward(card.offer().rewardKey);
            // Wanted is a card that can still be bought and brings the purse's currency alone,
            // without items. A reward key that finds nothing is passed over.
            const bool isWanted = reward && reward->itemRewards.empty() && card.offerButton->isActive() &&
                                  (purse.ends_with("Octane") ? reward->hard : reward->soft) > 0;
            // The card's place in the content less what is scrolled gives its place in view: a
            // card at 1500 with 1200 scrolled stands at 300. Between 0 and 1000 its left edge can
            // be seen.
            const float left =
                card.object().Find<Engine::Rectangle>()->offsetMin.x - store.scroller->scrolled().x;
            if (isWanted && !first && left > 0 && left < 1000) first = &card.offer();
        });
        ASSERT_TRUE(first) << purse;
        if (first->price.isZero())
            StoreManager::TakeOffer(*first);  // that of today: the next way leads elsewhere
    }
}

TEST_F(StoreScreens, KeysBeginWithSomethingThatIsSeen) {
    StoreManager::UpdateStoreOffers();
    StoreManager::TakePopupOffers();
    for (const auto& offer : StoreMenu::GetSortedOffers())
        if (offer.offerType == StoreManager::OfferType::Daily && offer.price.isZero())
            StoreManager::TakeOffer(offer);
    StoreMenu::Open()->Init();  // what else is free stands at its other end
    auto& chooser = Engine::Service<Engine::Chooser>();
    // Begins before any time has passed, so the choice is made while the store is still coming in.
    chooser.Begin();
    application->RunFor(1);
    ASSERT_TRUE(chooser.chosen());
    // The store is wider than the screen, so a choice at its far end would lie beyond this.
    EXPECT_LT(chooser.chosen()->placeOnScreen().centre().x, 1280);
}

TEST_F(StoreScreens, WhatChanceDecidesIsNotToldBefore) {
    StoreMenu::Open()->Init();
    application->RunFor(0.1);
    int mysteries = 0;
    Engine::ForEachInScenes<StoreOfferWidget>([&](const StoreOfferWidget& widget) {
        if (!widget.offer().rewardKey.ends_with("_gacha")) return;
        ++mysteries;
        // The title has to be the name of the offer itself; a name taken from the reward would
        // give away a result.
        EXPECT_EQ(widget.titleText->text, Engine::Localisation::Text(widget.offer().nameLocKey));
    });
    // Without this the test would also pass if no such offer were found and nothing compared.
    EXPECT_GT(mysteries, 3);
}

TEST_F(StoreScreens, TheBagOfTheDayIsTheOneWhoseContentsItShows) {
    StoreMenu::Open()->Init();
    application->RunFor(0.1);
    StoreOfferWidget* offer = nullptr;
    Engine::ForEachInScenes<StoreOfferWidget>([&](StoreOfferWidget& widget) {
        if (widget.offer().rewardKey == "free_bag") offer = &widget;
    });
    ASSERT_TRUE(offer);
    offer->OnClickView();
    // The text is copied, because the popup that holds it is destroyed before the purchase.
    const std::string shown = Engine::FindInScenes<LootBoxInfoPopup>()->titleLabel->text;
    Popup<>::DestroyAll();
    offer->OnClickBuy();
    ASSERT_TRUE(bags().temporaryLootBox);
    EXPECT_EQ(Engine::Localisation::Text(bags().temporaryLootBox->nameLocalizeKey), shown);
}

TEST_F(StoreScreens, ANewBagStaysUntilThePlayerDecides) {
    LootBoxPopup::Open()->Init(bag(2));
    application->RunFor(1);
    // Going back must not lose the bag: the next click still finds its buttons.
    Popup<>::current()->OnBack();
    application->RunFor(1);
    Click("New/Contents/Start");
    ASSERT_TRUE(bags().currentLootBox);
    EXPECT_EQ(Popup<>::current(), nullptr);

    LootBoxPopup::Open()->Init(bag(20));
    application->RunFor(1);
    // Kept from before the click, because dismantling the second bag changes the end time of the
    // first, by exactly that second bag's effect.
    const auto end = bags().currentLootBox->endTime;
    Click("New/Contents/Dismantle");
    EXPECT_EQ(bags().currentLootBox->endTime, end - bag(20).dismantleEffect);
    EXPECT_FALSE(bags().temporaryLootBox);
    EXPECT_TRUE(Popup<>::current());  // one sees the shorter time
    // Enter has to close what is left of the popup. It must not press a button that leads on to
    // the information about the bag.
    Engine::Service<Engine::Chooser>().Begin();
    Engine::Keys::Press(Engine::Key::Enter);
    application->RunFor(0.1);
    Engine::Keys::Release(Engine::Key::Enter);
    application->RunFor(0.1);
    EXPECT_FALSE(Engine::FindInScenes<LootBoxInfoPopup>());
    application->RunFor(1);
    EXPECT_EQ(Popup<>::current(), nullptr);
}

TEST_F(StoreScreens, ABagIsThrownAwayAfterAQuestion) {
    LootBoxPopup::Open()->Init(bag(2));
    application->RunFor(1);
    // "No" comes first, and the check at the start of the next round shows that it kept the bag.
    // Pressing Discard alone must not remove it either, only the "Yes" after it.
    for (const char* answer : {"No", "Yes"}) {
        EXPECT_TRUE(bags().temporaryLootBox);
        Click("New/Contents/Discard");
        EXPECT_TRUE(bags().temporaryLootBox);
        Click(std::string("AlertPopup/Panel/") + answer);
    }
    EXPECT_FALSE(bags().temporaryLootBox);
}

TEST_F(StoreScreens, OneEnterNeverUsesUpANewBag) {
    // Receiving and then assigning puts this bag in the current place, so the new one below finds
    // it taken and can't simply be started.
    LootBoxManager::ReceiveTemporaryLootBox(bag(2));
    LootBoxManager::AssignTemporaryLootBox();
    auto& chooser = Engine::Service<Engine::Chooser>();
    // While a dismantle is left the ring starts on Dismantle, after that on Open. The loop below
    // uses them up until the wanted number remains.
    for (const auto& [left, button] : {std::pair(1, "Dismantle"), {0, "Open"}}) {
        while (bags().GetDismantlesLeft() > left) bags().AddDismantle();
        chooser.Begin();
        LootBoxPopup::Open()->Init(bag(20));
        application->RunFor(1);
        Engine::Keys::Press(Engine::Key::Enter);
        application->RunFor(0.1);
        Engine::Keys::Release(Engine::Key::Enter);
        application->RunFor(1);
        // The first Enter only shows where the ring is, so the bag is still there and the button
        // not yet pressed.
        EXPECT_TRUE(bags().temporaryLootBox);
        ASSERT_TRUE(chooser.chosen());
        EXPECT_EQ(chooser.chosen()->object().name, button);
        Popup<>::DestroyAll();
    }
}

TEST_F(StoreScreens, ANewBagOnlyLosesTimeWhileThePlayerCanDecide) {
    // This bag is already waiting when the popup gets another. The popup shows bag 2 first and
    // goes on to bag 20 when that one is gone.
    LootBoxManager::ReceiveTemporaryLootBox(bag(20));
    application->RunFor(1);
    LootBoxPopup* popup = LootBoxPopup::Open();
    popup->Init(bag(2));
    for (const size_t number : {2, 20}) {  // each has its time
        application->RunFor(1);
        // Set on each pass, since the next bag begins with a time of its own. The information
        // stays open for 1.5 + 3 seconds, longer than these 2, and the bag must survive it; the 4
        // seconds after going back are enough to lose it.
        popup->secondsToDecide = 2;
        Click("New/Contents/Information");
        application->RunFor(3);
        ASSERT_TRUE(bags().temporaryLootBox);
        EXPECT_EQ(bags().temporaryLootBox->internalNameKey, bag(number).internalNameKey);
        Popup<>::current()->OnClickBack();
        application->RunFor(4);
    }
    EXPECT_FALSE(bags().temporaryLootBox);
    EXPECT_EQ(Popup<>::current(), nullptr);
}

TEST_F(StoreScreens, ABagWaitsThroughARestartAndOpensForNothingInTime) {
    const auto patience = Engine::TimeSpan::Hours(9);
    LootBoxPopup::Open()->Init(bag(2));
    application->RunFor(1);
    // Nine hours pass before the restart and nine after it, and the undecided bag still has to be
    // offered.
    Wait(patience);
    Restart();
    MainMenu::Open();
    application->RunFor(2);
    Wait(patience);
    application->RunFor(2);
    Click("New/Contents/Start");
    ASSERT_TRUE(bags().currentLootBox);

    Restart();
    Wait(bag(2).openDuration + patience);
    MainMenu::Open();
    application->RunFor(2);
    const auto hard = wallet().hardAmount();
    Click("Bag/Open");
    EXPECT_TRUE(Engine::FindInScenes<LootBoxRewardPopup>());
    // The opening time is over by now, so nothing may be charged for opening.
    EXPECT_EQ(wallet().hardAmount(), hard);
    EXPECT_FALSE(bags().currentLootBox);
}

TEST_F(StoreScreens, ABagIsOpenedOnceAndEveryCardTurned) {
    // Fetched only to have the lessons at work. Without them the last check, that no overlay
    // appears, would prove nothing.
    Engine::Service<Onboarding::Lessons>();
    lessons().hasShownClaimRewardMessage = false;
    wallet().EarnHard(1000);
    LootBoxPopup::Open()->Init(bag(20));
    application->RunFor(1);
    Click("New/Contents/Open");
    // 1050 is the 1000 earned above and 50 the player had from the start.
    EXPECT_EQ(wallet().hardAmount(), 1050 - bag(20).instantOpenCost + wallet().hard.bought);
    auto* reward = Engine::FindInScenes<LootBoxRewardPopup>();
    ASSERT_TRUE(reward);
    EXPECT_FALSE(reward->claimButton->isActive());
    // Going back turns cards here and does not close the popup, which is still used below.
    for (int press = 0; press < 3; ++press) reward->OnBack();  // who is in a hurry sees them, too
    application->RunFor(3);
    EXPECT_TRUE(reward->areCardsOpen());
    Click("LootBoxRewardPopup/Claim");
    EXPECT_EQ(Popup<>::current(), nullptr);
    EXPECT_FALSE(Engine::FindService<Onboarding::Overlay>());  // there is no next race to speak of
}

TEST_F(StoreScreens, TheCrewChiefSpeaksOfTakingABagApartWhenThatHelps) {
    Engine::Service<Onboarding::Lessons>();
    lessons().hasShownLootBoxPopupDismantleMessage = false;
    LootBoxManager::ReceiveTemporaryLootBox(bag(2));
    LootBoxManager::AssignTemporaryLootBox();
    // At -1 the current bag is ready and taking the new one apart would save no time, so nothing
    // is said. This case comes first, because the lesson must still be unseen when the second one
    // needs it.
    for (const double hoursLeft : {-1, 1}) {
        bags().currentLootBox->endTime = Utils::TimeUtil::serverTime() + Engine::TimeSpan::Hours(hoursLeft);
        LootBoxPopup::Open()->Init(bag(20));
        application->RunFor(1);
        EXPECT_EQ(Engine::FindService<Onboarding::Overlay>() != nullptr, hoursLeft > 0);
        Popup<>::current()->Close();
        application->RunFor(1);
    }
}

TEST_F(StoreScreens, AnyNumberOfCardsFitsOnTheScreen) {
    RewardResult result;
    for (int i = 0; i < 8; ++i) result.AddItem("rough_sand", true, 10);
    LootBoxRewardPopup* popup = LootBoxRewardPopup::Open();
    popup->Init(result, "CSV/Bag_ultra");
    application->RunFor(6);
    // Corner 0 gives the left edge and corner 2 the right one. Only the width is checked, with
    // eight cards side by side.
    const auto screen = popup->object().Find<Engine::Rectangle>()->worldCorners();
    popup->object().ForEach<LootBoxRewardPopupReward>([&](auto& card) {
        const auto corners = card.object().template Find<Engine::Rectangle>()->worldCorners();
        EXPECT_GT(corners[0].x, screen[0].x);
        EXPECT_LT(corners[2].x, screen[2].x);
    });
}

TEST_F(StoreScreens, NobodyPaysOctaneToGetOctane) {
    wallet().EarnHard(1000);
    // With no soft currency left, the whole price of 1000 is missing and the popup has to offer
    // ways to get it.
    wallet().SpendSoft(wallet().softAmount());
    StoreManager::UpdateStoreOffers();
    const auto countForOctane = [&](const Reward& wanted) {
        ShowStoreOffersPopup::Open()->InitGetCurrencyOffer({1000, 0}, wanted);
        application->RunFor(0.5);
        int count = 0;
        Engine::ForEachInScenes<StoreOfferWidget>(
            [&](const StoreOfferWidget& widget) { count += widget.offer().price.hard > 0; });
        Popup<>::DestroyAll();
        return count;
    };
    EXPECT_GT(countForOctane({}), 0);
    // If the player wants octane himself, no offer that costs octane may be among them. The check
    // before shows that there are such offers otherwise.
    EXPECT_EQ(countForOctane({0, 10, 0}), 0);
}

TEST_F(StoreScreens, TellWhatIsMissingForAPrice) {
    // Takes away what the player has from the start, so the bag can't be paid for. The bag must
    // then stay, and offers for the missing currency open.
    wallet().SpendHard(50);
    LootBoxPopup::Open()->Init(bag(20));
    application->RunFor(1);
    Click("New/Contents/Open");
    EXPECT_TRUE(bags().temporaryLootBox);
    EXPECT_TRUE(Engine::FindInScenes<ShowStoreOffersPopup>());
}

TEST_F(StoreScreens, ThreeBagsInThreeHoursComeFromTheSponsor) {
    auto& ads = Engine::Service<AdsManager>();
    ads.Initialize(std::make_unique<FakeAds>());
    ads.autoRequest = true;
    MainMenu* menu = MainMenu::Open();
    application->RunFor(1);
    auto& place = Engine::Resources::Load<Engine::Template>("Store/RewardedAd")->Instantiate(&menu->object());
    // Five tries in each round, of which three bring a bag and the others find the button gone.
    // Three hours later the same number has to be possible again.
    for (const int expected : {3, 3}) {
        int count = 0;
        for (int i = 0; i < 5; ++i) {
            application->RunFor(2);
            if (!place.Find<MainMenuRewardedAdButton>()->button->object().isActive()) continue;
            place.Find<MainMenuRewardedAdButton>()->OnClickWatchVideo();
            application->RunFor(2);
            count += Engine::FindInScenes<LootBoxRewardPopup>() != nullptr;
            Popup<>::DestroyAll();
        }
        EXPECT_EQ(count, expected);
        Wait(Engine::TimeSpan::Hours(3));
    }
}
