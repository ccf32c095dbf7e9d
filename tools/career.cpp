// ./tool career [RACES [FOLDER]]: a computer driver plays the career up to its last boss, or so many races,
// through the same menus and races as everybody. After ten races he claims his goals, opens gear bags, goes
// to the store and puts the best parts on his bike; after thirty he sleeps. Each race is printed, and what he
// has earned by then. The folder gets pictures of the screens.

#include "game/economy/records/Career.h"

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/data/Json.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/draw/Screen.h"
#include "engine/input/Keys.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "game/backend/UserDataManager.h"
#include "game/career/CareerMenu.h"
#include "game/career/CareerMode.h"
#include "game/career/EndRaceMenu.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/CSVRewardManager.h"
#include "game/economy/CareerManager.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/Equipment.h"
#include "game/economy/records/LootBoxInfo.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/foundation/TimeUtil.h"
#include "game/garage/GarageMenu.h"
#include "game/hub/MainMenu.h"
#include "game/menus/LoadingScreen.h"
#include "game/menus/MenuTransition.h"
#include "game/missions/DailyGoalsMenu.h"
#include "game/missions/Missions.h"
#include "game/race/FuzzyAI.h"
#include "game/services/GameABTests.h"
#include "game/shell/EntryPoint.h"
#include "game/store/LootBoxPopup.h"
#include "game/store/StoreMenu.h"
#include "game/store/StoreOfferWidget.h"
#include "tests/flows/Hand.h"
#include "tools/Tool.h"
#include "tools/Wait.h"

#include <cstdio>

using namespace Engine;
using ZarvoNet::Qrux::Wallet;
using ZarvoNet::Qrux::UserData::Career;
using ZarvoNet::Qrux::UserData::Equipment;
using ZarvoNet::Qrux::UserData::LootBoxInfo;
using ZarvoNet::Qrux::UserData::Missions;
using ZarvoNet::Qrux::UserData::PlayerProgression;

namespace {

constexpr int racesInSession = 10, racesInDay = 30;
constexpr double longestWait = 20;  // seconds, for a screen

std::filesystem::path pictures;

void TakePicture(const std::string& name) {
    if (pictures.empty()) return;
    const std::string png = Screen::Capture().ToPng();
    ReplaceFile(pictures / (name + ".png"), png);
}

const Career& career() {
    return UserDataManager::Get<Career>().data;
}

// --- Menus

// A new gear bag is opened in the time that it takes, or speeds up the one that is being opened. Everything
// else that comes by itself is closed.
void Answer(Popup<>& popup) {
    auto* bags = dynamic_cast<LootBoxPopup*>(&popup);
    if (!bags)
        popup.OnClickBack();
    else if (bags->assignNewBoxButton->isInteractable)
        bags->OnClickAssignNewBox();
    else if (bags->dismantleNewBoxButton->isInteractable)
        bags->OnClickDismantleNewBox();
    else
        LootBoxManager::DiscardTemporaryLootBox();
}

// For some frames, in which popups can come by themselves.
template <class T>
T& WaitForMenu() {
    WaitFor(
        ShortTypeName<T>(),
        [frames = 0]() mutable {
            if (auto* popup = Popup<>::current()) Answer(*popup);
            const bool isOpen = dynamic_cast<T*>(Menu<>::current()) && !Popup<>::isShowingPopup() &&
                                !MenuTransition::isTransitioning() &&
                                !Service<LoadingScreen>().object().isActive() &&
                                !Service<EventSystem>().isOff();
            frames = isOpen ? frames + 1 : 0;
            return frames > 3;
        },
        longestWait);
    return dynamic_cast<T&>(*Menu<>::current());
}

void ClickBack() {
    Hand::Click("Sub/Title/Back");
}

// --- The bike

int StrengthOf(const Equipment& equipment) {
    const auto stats = equipment.bike.stats();
    return stats.speed + stats.acceleration + stats.traction + stats.handling + stats.weight;
}

/// How much better the bike would be with a part.
int Betterment(const BikePart& part) {
    Equipment equipment = UserDataManager::Get<Equipment>().data;
    const int before = StrengthOf(equipment);
    equipment.EquipBikePart(part);
    return StrengthOf(equipment) - before;
}

// He looks at each part that he owns, and takes those with the highest numbers.
void VisitGarage() {
    Hand::Click("Main/Garage");
    InventoryBikeTab& tab = *WaitForMenu<GarageMenu>().bikeTab;
    const auto strength = [&] {
        int sum = 0;
        for (const Text* label : tab.statLabels) sum += std::atoi(label->text.c_str());
        return sum;
    };
    for (int category = 0; category < 8; ++category) {
        tab.OnChangeCategory(category);
        Application::Current().RunFrame();
        const int chosen = tab.parts->selectedItemIndex();
        int best = chosen, most = strength();
        for (int part = 0; part < tab.parts->numberOfCells(); ++part) {
            tab.OnClickBikePart(part);
            if (strength() > most) {
                best = part;
                most = strength();
            }
        }
        tab.OnClickBikePart(best);
    }
    if (tab.equipButton->isActive()) Hand::Click("Equip");
    ClickBack();
    WaitForMenu<MainMenu>();
}

// --- Between races

void ClaimGoals() {
    Hand::Click("Main/Goals");
    auto& goals = WaitForMenu<DailyGoalsMenu>();
    std::vector<Ref<DailyGoalEntry>> entries;
    goals.goalListRoot->ForEach<DailyGoalEntry>([&](DailyGoalEntry& entry) { entries.emplace_back(entry); });
    for (DailyGoalEntry* entry : entries)
        if (entry && entry->claimRoot->isActive()) entry->OnClickClaim();
    ClickBack();
    WaitForMenu<MainMenu>();
}

void OpenBag() {
    if (!UserDataManager::Get<LootBoxInfo>().data.currentLootBox ||
        !LootBoxManager::isCurrentBoxReadyToOpen())
        return;
    Application::Current().RunFor(2);  // the hub looks at the bag's time once a second
    Hand::Click("Bag/Open");
    WaitForMenu<MainMenu>();
}

/// How much better an offer makes the bike for its price; 0 when that is left to chance.
double WorthOf(const StoreManager::StoreOffer& offer) {
    if (offer.isFree()) return 0;
    const auto all = CSVRewardManager::GetAllRewards(offer.rewardKey);
    if (!all || all->itemRewards.size() != 1) return 0;
    const BikePart* part = BikePartManager::GetBikePart(all->itemRewards.begin()->first);
    return part ? Betterment(*part) / (offer.price.soft + 20.0 * offer.price.hard + 1) : 0;
}

/// Presses the best offer that he can pay for. The next zone's price stays in his purse.
bool BuyBestOffer(const StoreMenu& store) {
    const int zone = career().lastUnlockedZone();
    const bool saves =
        zone < CareerManager::currentMaxZoneNumber && career().GetZoneProgress(zone).completedTracks() >= 8;
    const int64_t saved = saves ? CareerManager::GetRequiredSoftCurrency(zone + 1) : 0;
    StoreOfferWidget* best = nullptr;
    store.storeOfferRoot->object().ForEach<StoreOfferWidget>([&](StoreOfferWidget& widget) {
        const StoreManager::StoreOffer& offer = widget.offer();
        const bool canPay =
            offer.price.soft + (offer.price.soft ? saved : 0) <= Service<Wallet>().softAmount() &&
            offer.price.hard <= Service<Wallet>().hardAmount();
        const bool isWanted = offer.price.isZero() || WorthOf(offer) > 0;
        if (!canPay || !isWanted || !widget.offerButton->object().isActive()) return;
        if (!best || offer.price.isZero() || WorthOf(offer) > WorthOf(best->offer())) best = &widget;
    });
    if (best) best->OnClickBuy();
    return best;
}

void VisitStore() {
    Hand::Click("MainMenu/Store");
    WaitForMenu<StoreMenu>();
    while (BuyBestOffer(WaitForMenu<StoreMenu>())) Application::Current().RunFor(1);
    ClickBack();
    WaitForMenu<MainMenu>();
}

void VisitHub() {
    ClickBack();
    WaitForMenu<MainMenu>();
    TakePicture("hub");
    ClaimGoals();
    OpenBag();
    VisitStore();
    VisitGarage();
}

void OpenMap() {
    Hand::Click("MainMenu/Career");
    WaitForMenu<CareerMenu>();
}

// --- Races

/// Presses the keys that a computer driver would. At full throttle he falls on some tracks, always at the
/// same place, so he holds back a little more with each try.
class Rider {
public:
    Rider(Player& player, int tries) : driver(SceneObject::Create("Rider", &player.object()).Add<FuzzyAI>()) {
        driver.courage = 1 - 0.05 * (tries % 8);
        driver.Init(player);
    }
    void Act() {
        const PhysicsInput input = driver.HandleInput();
        const bool hasStarted = driver.player->gameCore->hasRaceStarted;  // the first throttle drops the gate
        Hold(Key::Up, input.throttle || !hasStarted);
        Hold(Key::Down, input.brake);
        Hold(Key::Left, input.leanLeft);
        Hold(Key::Right, input.leanRight);
    }
    ~Rider() {
        for (const Key key : {Key::Up, Key::Down, Key::Left, Key::Right}) Keys::Release(key);
    }

private:
    static void Hold(Key key, bool isHeld) { isHeld ? Keys::Press(key) : Keys::Release(key); }

    FuzzyAI& driver;
};

void Ride(int tries) {
    CareerMode* mode = nullptr;
    WaitFor(
        "a race",
        [&] {
            mode = FindInScenes<CareerMode>();
            return mode && mode->gameCore.isLoaded && !Service<LoadingScreen>().object().isActive();
        },
        longestWait);
    TakePicture("gate");
    {
        Rider rider(*mode->currentPlayer(), tries);
        WaitFor(
            "the finish",
            [&] {
                rider.Act();
                return mode->currentPlayer()->hasCrossedFinishLine;
            },
            300);
    }
    WaitForMenu<EndRaceMenu>();
}

/// What stands in the player's purse.
struct Earnings {
    Wallet::Currency soft, hard;

    ENGINE_DESCRIBE(Earnings, (), soft, hard)
};

// From the end of a race to the map. Tells whether he has won.
bool ShowResult() {
    const auto* mode = FindInScenes<CareerMode>();
    const std::string track = mode->levelMeta->id;
    const int place = mode->localPlayerPosition();
    const bool isWon = Career::DidWinByPlacement(place - 1, mode->isBoss);
    TakePicture(track + "-podium");
    Hand::Click("Podium/Continue");
    Application::Current().RunFor(3);
    TakePicture(track + "-rewards");
    auto& menu = dynamic_cast<EndRaceMenu&>(*Menu<>::current());
    if (menu.rewardPage->object().isActive()) Hand::Click("Rewards/Continue");
    Application::Current().RunFor(1);
    TakePicture(track + "-result");
    menu.OnClickMenuButton();
    WaitForMenu<CareerMenu>();

    const auto earned = Json::Read<Earnings>(Json::Write(Service<Wallet>(), Json::Dialect::File));
    std::printf("%-9s place %d  level %d  bike %4d  challenges %zu  %lld brass, %lld octane earned\n",
                track.c_str(), place, UserDataManager::Get<PlayerProgression>().data.level,
                StrengthOf(UserDataManager::Get<Equipment>().data),
                UserDataManager::Get<Missions>().data.completedTrackChallenges.size(),
                static_cast<long long>(earned.soft.earned), static_cast<long long>(earned.hard.earned));
    std::fflush(stdout);
    return isWon;
}

// When all tracks are won he opens the next zone, or rides again where there is something left to win.
void ChooseRace(int race) {
    const auto& map = dynamic_cast<CareerMenu&>(*Menu<>::current());
    const int zone = career().lastUnlockedZone();
    if (career().GetZoneProgress(zone).tracksLeftToComplete() > 0) return Hand::Click("Tracks/Race");
    if (CareerMenu::HasEnoughToUnlockZone(zone + 1)) {
        Hand::ClickText(Localisation::Text("Zone_" + std::to_string(zone + 1)));
        Application::Current().RunFor(1);
        Hand::Click("BuyZone/Panel/Buy");
        Application::Current().RunFor(2);
        std::printf("Zone %d is open after %d races.\n", zone + 1, race);
        return Hand::Click("Tracks/Race");
    }
    const auto& tracks = map.trackButtonRoot->children();
    tracks[static_cast<size_t>(race) % tracks.size()]->Find<CareerTrackButton>()->OnClick();
    Application::Current().RunFor(1);
    Hand::Click("Panel/Race");
}

void Play(int races) {
    WaitForMenu<MainMenu>();
    OpenMap();
    const auto& lastZone = career().GetZoneProgress(CareerManager::currentMaxZoneNumber);
    int tries = 0;  // since he last won
    for (int race = 1; race <= races && lastZone.tracksLeftToComplete() > 0; ++race) {
        ChooseRace(race - 1);
        Ride(tries);
        tries = ShowResult() ? 0 : tries + 1;
        if (race % racesInSession != 0) continue;
        VisitHub();
        if (race % racesInDay == 0) Application::Current().clock.Advance(12 * 3600);
        OpenMap();
    }
    TakePicture("map");
}

}  // namespace

int Run(int argumentCount, char** arguments) {
    constexpr int enough = 1000;
    RequireArguments(argumentCount, 0, 2);
    const int races = argumentCount > 1 ? NumberOf<int>(arguments[1]) : enough;
    if (races < 1) throw Misuse();
    if (argumentCount > 2) pictures = arguments[2];
    const auto folder = std::filesystem::temp_directory_path() / "qrux-career";
    remove_all(folder);
    Application application({.dataFolder = folder});
    application.preferences.SetInt("AgreedToTOS", 1);
    Utils::TimeUtil::UpdateServerTime(application.clock.utcNow());  // goals and store need it, but no server
    GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::NoOnboarding);
    SceneObject::Create("EntryPoint").Add<EntryPoint>();
    try {
        Play(races);
    } catch (const std::exception& error) {
        TakePicture("failed");
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
