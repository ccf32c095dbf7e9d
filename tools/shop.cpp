// ./tool shop FOLDER [WORD...]: takes pictures of garage, store and gear bags as a new player sees them, a
// rich one and one who owns everything, in both languages, on screens of three shapes. With words only those
// whose names have all of them, such as "new English wide garage".

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/data/Enum.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Onboarding.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/CSVRewardManager.h"
#include "game/economy/Catalogues.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/RiderGearManager.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/LootBoxInfo.h"
#include "game/foundation/TimeUtil.h"
#include "game/garage/GarageMenu.h"
#include "game/garage/InventoryRiderTab.h"
#include "game/hub/MainMenu.h"
#include "game/menus/TopBar.h"
#include "game/store/DetailComparisonPopup.h"
#include "game/store/LootBoxInfoPopup.h"
#include "game/store/LootBoxPopup.h"
#include "game/store/LootBoxRewardPopup.h"
#include "game/store/ShowStoreOffersPopup.h"
#include "game/store/ShowStorePurchasePopup.h"
#include "game/store/StoreMenu.h"

#include <algorithm>
#include <cstdio>
#include <functional>

using namespace Engine;
using ZarvoNet::Qrux::Wallet;
using ZarvoNet::Qrux::UserData::LootBoxInfo;
using ZarvoNet::Qrux::UserData::Onboarding;

namespace {

struct Shape {
    const char* name;
    glm::ivec2 pixels;
};
constexpr Shape shapes[]{{"wide", {1280, 720}}, {"tablet", {1024, 768}}, {"phone", {1680, 720}}};

// A Friday evening of the first and of the sixth week of the store's cycle.
const DateTime gearWeek = DateTime::FromDate(2026, 5, 8) + TimeSpan::Hours(20);
const DateTime bikeWeek = gearWeek + TimeSpan::Days(35);

std::filesystem::path folder;
std::vector<std::string> words;

Wallet& wallet() {
    return Service<Wallet>();
}

void WaitFor(const Promise<>& promise) {
    while (promise.isPending()) Application::Current().RunFrame();
}

void MakePlayer(std::string_view player) {
    wallet().TakeStartEquipment();
    auto& lessons = UserDataManager::Get<Onboarding>().data;
    lessons.versus = {true, true, true, true, true, true, true, true};
    if (player == "new") return;
    wallet().EarnSoft(123456);
    wallet().EarnHard(12345);
    if (player == "rich") return;
    const auto own = [](const auto& catalogue) {
        for (const auto& thing : catalogue)
            if (!wallet().OwnsItem(thing.id)) wallet().EarnItems(thing.id, 1);
    };
    own(BikePartManager::allParts());
    own(BikePartManager::allPartDecals());
    own(ItemColorManager::allColors());
    own(RiderGearManager::allRiderGearDecals());
    for (const RiderGearSet* set : RiderGearManager::GetAllRiderEquippableSets())
        RiderGearManager::EarnEquippableRiderGearSet(set->id, "tool");
}

// --- The screens

std::string screen;  // the beginning of the pictures' names

bool IsWanted(const std::string& name) {
    return std::ranges::all_of(words, [&](const std::string& word) { return name.find(word) != name.npos; });
}

// Whether a word asks for another player, language or shape.
bool IsLeftOut() {
    const std::vector<std::string> names{"new",     "rich", "all",    "English",
                                         "Swedish", "wide", "tablet", "phone"};
    return std::ranges::any_of(words, [&](const std::string& word) {
        return std::ranges::count(names, word) > 0 && screen.find(word) == screen.npos;
    });
}

// Opens something, when its picture is wanted, and takes it after so many seconds.
void Film(const std::string& name, const std::function<void()>& open, double seconds = 1.5) {
    const std::string file = screen + "-" + name;
    if (!IsWanted(file)) return;
    open();
    Application::Current().RunFor(seconds);
    ReplaceFile(folder / (file + ".png"), Screen::Capture().ToPng());
    std::printf("%s\n", file.c_str());
    std::fflush(stdout);
    Popup<>::DestroyAll();
}

void OpenGarage(int page) {
    if (!dynamic_cast<GarageMenu*>(Menu<>::current())) {
        GarageMenu::Open();
        Application::Current().RunFor(1);
    }
    auto& garage = *static_cast<GarageMenu*>(Menu<>::current());
    garage.pages->Choose(page);
    garage.OnClickChangePage(page);
}

void FilmGarage() {
    const std::vector<std::string> parts{"plastics", "engine",     "ecu",    "handlebar",
                                         "exhaust",  "suspension", "wheels", "tires"};
    for (const int subTab : {0, 1})
        for (int i = 0; i < std::ssize(parts); ++i)
            if (subTab == 0 || i != 2)
                Film("garage-" + std::string(subTab ? "design-" : "parts-") + parts[static_cast<size_t>(i)],
                     [&] {
                         OpenGarage(0);
                         auto& tab = *FindInScenes<InventoryBikeTab>();
                         tab.subTabs->Choose(subTab);
                         tab.OnChangeSubTab(subTab);
                         tab.OnChangeCategory(i);
                     });
    for (int i = 0; i < 7; ++i)
        Film("garage-rider-" + NameOf(static_cast<RiderGearType>(i)), [&] {
            OpenGarage(1);
            auto& tab = *FindInScenes<InventoryRiderTab>();
            tab.categories->Choose(i);
            tab.OnChangeCategory(i);
        });
}

void FilmStore() {
    for (const auto& [name, time] : {std::pair("gear-week", gearWeek), {"bike-week", bikeWeek}}) {
        Utils::TimeUtil::UpdateServerTime(time);
        for (const char* end : {"", "-end"})
            Film(std::string("store-") + name + end, [&] {
                StoreMenu::Open()->Init();
                StoreManager::TakePopupOffers();
                Application::Current().RunFor(0.5);
                auto& scroller = *FindInScenes<StoreMenu>()->scroller;
                if (*end) scroller.SetScrolled(scroller.farthest());
            });
    }
    Film("offers-octane", [] { ShowStoreOffersPopup::Open()->InitGetCurrencyOffer({0, 100000}); });
    Film("offers-brass", [] { ShowStoreOffersPopup::Open()->InitGetCurrencyOffer({1000000, 0}); });
    const auto buy = [](const char* name, const char* reward) {
        Film(std::string("bought-") + name,
             [&] { ShowStorePurchasePopup::Open()->Init("Krokodyn", *CSVRewardManager::GetReward(reward)); });
    };
    buy("one", "part_engine_t2_rare");
    buy("kit", "welcome_kit");
    buy("many", "whole_bike_t2");
    Film("compare", [] { DetailComparisonPopup::Open()->Init("engine_t2_epic"); });
    Film("contents", [] {
        LootBoxInfoPopup::Open()->Init(*CSVRewardManager::GetCsvReward("t2_bikepart_gacha"),
                                       "CSV/Offer_mystery_part");
    });
}

void FilmBags() {
    using namespace LootBoxManager;
    const auto receive = [](const char* key) { ReceiveTemporaryLootBox(*ReceiveNewSpecificLootBox(key)); };
    const auto forget = [] { UserDataManager::Get<LootBoxInfo>().data = {}; };
    Film("bags-new", [&] {
        receive("bag_first");
        LootBoxPopup::Open()->Init();
    });
    Film("bags-two", [&] {
        receive("bag_epic_t2");
        AssignTemporaryLootBox();
        receive("bag_common_t1");
        LootBoxPopup::Open()->Init();
    });
    Film("bags-ready", [&] {
        receive("bag_epic_t2");
        AssignTemporaryLootBox();
        UserDataManager::Get<LootBoxInfo>().data.currentLootBox->endTime = bikeWeek - TimeSpan::Days(50);
        receive("bag_common_t1");
        LootBoxPopup::Open()->Init();
    });
    Film("bag-contents", [&] {
        receive("bag_epic_t2");
        LootBoxInfoPopup::Open()->Init(*UserDataManager::Get<LootBoxInfo>().data.temporaryLootBox, false);
    });
    forget();
    for (const bool isTurned : {false, true})
        Film(isTurned ? "bag-turned" : "bag-open", [&] {
            wallet().EarnHard(1000);
            receive("bag_ultra_t3");
            LootBoxRewardPopup::OpenBox(UserDataManager::Get<LootBoxInfo>().data.temporaryLootBox);
            Application::Current().RunFor(4);
            if (isTurned)
                ForEachInScenes<LootBoxRewardPopupReward>([](auto& card) { card.OnClickOpenCard(); });
        });
    forget();
}

void FilmAll(std::string_view player, const std::string& language, const Shape& shape) {
    screen = std::string(player) + "-" + language + "-" + shape.name;
    if (IsLeftOut()) return;
    Window::hiddenSize = shape.pixels;
    Application application;
    for (const auto& load : {Catalogues::Load, UserDataManager::LoadAll, Wallet::Load})
        WaitFor(load(application.helper()));
    Utils::TimeUtil::UpdateServerTime(bikeWeek);
    Localisation::SetLanguage(language);
    MakePlayer(player);
    TopBar::SetActive(true);
    MainMenu::Open();
    application.RunFor(1);
    Popup<>::DestroyAll();
    Film("menu", [] {});
    FilmGarage();
    FilmStore();
    FilmBags();
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) {
        std::fprintf(stderr, "usage: ./tool shop FOLDER [WORD...]\n");
        return 2;
    }
    Log::SetQuiet(true);
    folder = arguments[1];
    create_directories(folder);
    words = {arguments + 2, arguments + count};
    for (const char* player : {"new", "rich", "all"})
        for (const char* language : {"English", "Swedish"})
            for (const Shape& shape : shapes) FilmAll(player, language, shape);
    return 0;
}
