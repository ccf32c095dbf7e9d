/*
 * Brings the game into a known state and lists the views that the screen tests walk through. Start
 * loads the data, sets the clock, the language and what the player owns, and leaves the main menu
 * open; All then builds the list, whose openers run only when a test calls them. The openers work
 * on shared services and go on from what earlier ones left, such as the clock that the store views
 * set. Start has to come first, since they look up rewards and user data.
 */
#include "tests/flows/ShopScreens.h"

#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Enum.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Onboarding.h"
#include "game/career/CareerMenu.h"
#include "game/career/TrackChallengeInfoPopup.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/CSVRewardManager.h"
#include "game/economy/CareerManager.h"
#include "game/economy/Catalogues.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/RiderGearManager.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/Career.h"
#include "game/economy/records/LootBoxInfo.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/foundation/TimeUtil.h"
#include "game/garage/GarageMenu.h"
#include "game/garage/InventoryRiderTab.h"
#include "game/hub/MainMenu.h"
#include "game/levels/LevelManager.h"
#include "game/menus/TopBar.h"
#include "game/missions/DailyGoalsMenu.h"
#include "game/missions/MissionManager.h"
#include "game/store/DetailComparisonPopup.h"
#include "game/store/LootBoxInfoPopup.h"
#include "game/store/LootBoxPopup.h"
#include "game/store/LootBoxRewardPopup.h"
#include "game/store/ShowStoreOffersPopup.h"
#include "game/store/ShowStorePurchasePopup.h"
#include "game/store/StoreMenu.h"
#include "game/tracks/MyTracksMenu.h"
#include "tests/flows/CurrentMenu.h"

#include <algorithm>

using namespace Engine;
using namespace LootBoxManager;
using ZarvoNet::Qrux::Wallet;
using ZarvoNet::Qrux::UserData::Career;
using ZarvoNet::Qrux::UserData::LootBoxInfo;
using ZarvoNet::Qrux::UserData::Onboarding;
using ZarvoNet::Qrux::UserData::PlayerProgression;

namespace {

// A Friday evening of the first and of the sixth week of the store's cycle.
const DateTime gearWeek = DateTime::FromDate(2026, 5, 8) + TimeSpan::Hours(20);
// 35 days are five whole weeks, so it is a Friday at the same hour again, and the first week
// becomes the sixth.
const DateTime bikeWeek = gearWeek + TimeSpan::Days(35);

Wallet& wallet() {
    return Service<Wallet>();
}

void TakeEverything() {
    // Takes any catalogue whose entries have an id, and passes over what the wallet already holds,
    // so that no entry is earned twice.
    const auto own = [](const auto& catalogue) {
        for (const auto& thing : catalogue)
            if (!wallet().OwnsItem(thing.id)) wallet().EarnItems(thing.id, 1);
    };
    own(BikePartManager::allParts());
    own(BikePartManager::allPartDecals());
    own(ItemColorManager::allColors());
    own(RiderGearManager::allRiderGearDecals());
    for (const RiderGearSet* set : RiderGearManager::GetAllRiderEquippableSets())
        RiderGearManager::EarnEquippableRiderGearSet(set->id, "everything");
}

// Tracks count from 0 and zones from 1: with ten tracks to a zone, i = 12 would be track 2 of zone
// 2. The third value runs through 0, 1 and 2, so the results differ from track to track. The level
// follows the count, so 19 wins make level 20.
void WinTracks(int count) {
    for (int i = 0; i < count; ++i)
        UserDataManager::Get<Career>().data.UpdateProgress(i % Career::tracksPerZone,
                                                           i / Career::tracksPerZone + 1, i % 3, true);
    UserDataManager::Get<PlayerProgression>().data.level = 1 + count;
}

// Opens the garage only if it is not the current menu, and then gives it a second to become so:
// the static_cast below does not check what it gets.
void OpenGarage(int page) {
    if (!CurrentMenu<GarageMenu>()) {
        GarageMenu::Open();
        Application::Current().RunFor(1);
    }
    auto& garage = *static_cast<GarageMenu*>(Menu<>::current());
    // Sets the selector and then calls the handler with the same number, so that both agree on the
    // page.
    garage.pages->Choose(page);
    garage.OnClickChangePage(page);
}

void AddGarage(std::vector<ShopScreens::View>& views) {
    // The place in this list is the number handed to OnChangeCategory, so the order has to be that
    // of the categories.
    const std::vector<std::string> parts{"plastics", "engine",     "ecu",    "handlebar",
                                         "exhaust",  "suspension", "wheels", "tires"};
    // Makes 8 views of parts and 7 of design. The design tab goes without "ecu", but the index is
    // skipped and not closed up, so "handlebar" is 3 in both.
    for (const int subTab : {0, 1})
        for (int i = 0; i < std::ssize(parts); ++i)
            if (subTab == 0 || i != 2)
                views.push_back(
                    {"garage-" + std::string(subTab ? "design-" : "parts-") + parts[static_cast<size_t>(i)],
                     [subTab, i] {
                         // Both numbers are captured by value, because the loops are long over
                         // when a test calls this.
                         OpenGarage(0);
                         auto& tab = *FindInScenes<InventoryBikeTab>();
                         tab.subTabs->Choose(subTab);
                         tab.OnChangeSubTab(subTab);
                         tab.OnChangeCategory(i);
                     }});
    // One number serves as gear type for the name and as category for the tab, so the enum has to
    // keep the order of the categories.
    for (int i = 0; i < 7; ++i)
        views.push_back({"garage-rider-" + NameOf(static_cast<RiderGearType>(i)), [i] {
                             OpenGarage(1);
                             auto& tab = *FindInScenes<InventoryRiderTab>();
                             tab.categories->Choose(i);
                             tab.OnChangeCategory(i);
                         }});
}

void AddStore(std::vector<ShopScreens::View>& views) {
    // Two weeks, each seen from the top and from the end, make four views, from "store-gear-week"
    // to "store-bike-week-end". The first entry spells out std::pair because it gives the list its
    // type; the braces after it follow. A test tells these views by the "store" at the start of
    // their names.
    for (const auto& [name, time] : {std::pair("gear-week", gearWeek), {"bike-week", bikeWeek}})
        for (const bool isAtEnd : {false, true})
            views.push_back({std::string("store-") + name + (isAtEnd ? "-end" : ""), [time, isAtEnd] {
                                 // Set before the store opens, so that it is filled for that week.
                                 // The clock stays there for the views that come later.
                                 Utils::TimeUtil::UpdateServerTime(time);
                                 StoreMenu::Open()->Init();
                                 StoreManager::TakePopupOffers();
                                 // The end of the list is asked for only after these frames, when
                                 // the store has had time to lay itself out.
                                 Application::Current().RunFor(0.5);
                                 auto& scroller = *FindInScenes<StoreMenu>()->scroller;
                                 if (isAtEnd) scroller.SetScrolled(scroller.farthest());
                             }});
    views.push_back({"offers-octane", [] {
                         ShowStoreOffersPopup::Open()->InitGetCurrencyOffer({0, 100000});
                     }});
    views.push_back({"offers-brass", [] {
                         ShowStoreOffersPopup::Open()->InitGetCurrencyOffer({1000000, 0});
                     }});
    // The reward is a pointer to a string literal, which lives as long as the program, so the
    // opener may keep it after the loop.
    for (const auto& [name, reward] :
         {std::pair("one", "part_engine_t2_rare"), {"kit", "welcome_kit"}, {"many", "whole_bike_t2"}})
        views.push_back({std::string("bought-") + name, [reward] {
                             ShowStorePurchasePopup::Open()->Init("Krokodyn",
                                                                  *CSVRewardManager::GetReward(reward));
                         }});
    views.push_back({"compare", [] { DetailComparisonPopup::Open()->Init("engine_t2_epic"); }});
    views.push_back({"contents", [] {
                         LootBoxInfoPopup::Open()->Init(*CSVRewardManager::GetCsvReward("t2_bikepart_gacha"),
                                                        "CSV/Offer_mystery_part");
                     }});
}

// A new bag beside the one that the player keeps, if any.
LootBoxInfo& TakeBags(const char* fresh, const char* kept = nullptr) {
    // Empties the stored record first, so that no bag of an earlier view is left. The result is a
    // reference to that record and not a copy: what a caller changes through it is what the popups
    // find.
    LootBoxInfo& bags = UserDataManager::Get<LootBoxInfo>().data = {};
    if (kept) {
        // Each bag arrives in the temporary place. The kept one is assigned at once, which makes
        // room there for the fresh one, so they end up as currentLootBox and temporaryLootBox.
        ReceiveTemporaryLootBox(*ReceiveNewSpecificLootBox(kept));
        AssignTemporaryLootBox();
    }
    ReceiveTemporaryLootBox(*ReceiveNewSpecificLootBox(fresh));
    return bags;
}

void AddBags(std::vector<ShopScreens::View>& views) {
    views.push_back({"bags-new", [] {
                         TakeBags("bag_first");
                         LootBoxPopup::Open()->Init();
                     }});
    views.push_back({"bags-two", [] {
                         TakeBags("bag_common_t1", "bag_epic_t2");
                         LootBoxPopup::Open()->Init();
                     }});
    views.push_back({"bags-ready", [] {
                         // Lies 50 days before the earlier of the two weeks, so the bag is ready
                         // whichever of them the clock shows. It is set before the popup opens.
                         TakeBags("bag_common_t1", "bag_epic_t2").currentLootBox->endTime =
                             gearWeek - TimeSpan::Days(50);
                         LootBoxPopup::Open()->Init();
                     }});
    views.push_back({"bag-contents", [] {
                         LootBoxInfoPopup::Open()->Init(*TakeBags("bag_epic_t2").temporaryLootBox, false);
                     }});
    for (const bool isTurned : {false, true})
        views.push_back({isTurned ? "bag-turned" : "bag-open", [isTurned] {
                             wallet().EarnHard(1000);
                             LootBoxRewardPopup::OpenBox(TakeBags("bag_ultra_t3").temporaryLootBox);
                             // The cards are looked for only after the opening has had four
                             // seconds to bring them. If there were none, the loop below would
                             // turn nothing and say nothing.
                             Application::Current().RunFor(4);
                             if (isTurned)
                                 ForEachInScenes<LootBoxRewardPopupReward>(
                                     [](auto& card) { card.OnClickOpenCard(); });
                         }});
}

}  // namespace

// Knows two names: "new" has the start equipment and no wins, "all" has won each track and owns
// everything. Any other name, such as "rich", gets an account, money, a bag and 19 wins.
void ShopScreens::Start(std::string_view player, const std::string& language) {
    Application& application = Application::Current();
    // One load is finished before the next begins, so a later one can build on those before it.
    // The frames are run here because the caller is not running them meanwhile.
    for (const auto& load : {LevelManager::LoadBundledLevels, Catalogues::Load, MissionManager::Load,
                             UserDataManager::LoadAll, Wallet::Load}) {
        const Promise<> loaded = load(application.helper());
        while (loaded.isPending()) application.RunFrame();
    }
    // Holds for the views until one of the store sets its own week.
    Utils::TimeUtil::UpdateServerTime(bikeWeek);
    Localisation::SetLanguage(language);
    wallet().TakeStartEquipment();
    CareerManager::InitAllZoneProgress();
    UserDataManager::Get<Onboarding>().data.versus = {true, true, true, true, true, true, true, true};
    if (player != "new") {
        Service<ZarvoNet::GlobalSettings>().credential = {.userId = "1", .username = "Mara Holt"};
        wallet().EarnSoft(123456);
        wallet().EarnHard(12345);
        ReceiveTemporaryLootBox(*ReceiveNewSpecificLootBox("bag_epic_t2"));
        AssignTemporaryLootBox();
        // For "all" the last win falls on the last track of the last zone: three zones of ten
        // would give 30 wins, and i = 29 is track 9 of zone 3.
        WinTracks(player == "all" ? Career::lastZone * Career::tracksPerZone : 19);
    }
    if (player == "all") TakeEverything();
    TopBar::SetActive(true);
    MainMenu::Open();
    application.RunFor(1);
    // Closes whatever came up during the menu's first second, so that the caller begins with the
    // bare menu.
    Popup<>::DestroyAll();
}

std::vector<ShopScreens::View> ShopScreens::All() {
    // The first view opens nothing: it shows the main menu that Start left open, and so it has to
    // stay ahead of those that open other menus.
    std::vector<View> views{{"menu", [] {}},
                            {"map", [] { CareerMenu::Open(); }},
                            {"track", [] { TrackChallengeInfoPopup::Open()->Init(1, 1); }},
                            {"goals", [] { DailyGoalsMenu::Open()->Init(); }},
                            {"tracks", [] { MyTracksMenu::Open(); }}};
    AddGarage(views);
    AddStore(views);
    AddBags(views);
    return views;
}
