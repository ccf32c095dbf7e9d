#include "game/hub/MainMenu.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "engine/core/Scene.h"
#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/data/Type.h"
#include "game/account/LoginPopup.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Accounts.h"
#include "game/backend/api/Versus.h"
#include "game/career/CareerMenu.h"
#include "game/economy/CareerManager.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/VersusRanking.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/Career.h"
#include "game/economy/records/Equipment.h"
#include "game/economy/records/LootBoxInfo.h"
#include "game/economy/records/Versus.h"
#include "game/events/MainMenuEventsButton.h"
#include "game/foundation/TimeUtil.h"
#include "game/levels/LevelManager.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/DownloadAssets.h"
#include "game/menus/GenericActivitySpinnerPopup.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/menus/MenuTransition.h"
#include "game/menus/ScreenFiles.h"
#include "game/missions/MissionManager.h"
#include "game/services/Analytics.h"
#include "game/services/Audio.h"
#include "game/showroom/MenuBackground.h"
#include "game/store/LootBoxInfoPopup.h"
#include "game/store/LootBoxPopup.h"
#include "game/store/LootBoxRewardPopup.h"
#include "game/store/ShowStoreOffersPopup.h"
#include "game/store/StoreMenu.h"
#include "game/tracks/MyTracksMenu.h"
#include "game/versus/MainMenuVersusButton.h"
#include "game/versus/VersusLeaderboardMenu.h"
#include "game/versus/VersusMatchmaker.h"

#include <algorithm>
#include <utility>

using namespace Engine;
using Utils::TimeUtil::hasServerTime;
using ZarvoNet::GlobalSettings;
using ZarvoNet::Qrux::Wallet;
using ZarvoNet::Qrux::UserData::Career;
using ZarvoNet::Qrux::UserData::Equipment;
using ZarvoNet::Qrux::UserData::LootBoxInfo;
using ZarvoNet::Qrux::UserData::Versus;

ENGINE_TYPE(MainMenu)

namespace {

constexpr int challengesInZone = 39;
constexpr double bagInterval = 1;         // seconds
constexpr double timeZoneInterval = 600;  // likewise

PerRun<bool> hasReadMenus;
PerRun<std::optional<double>> lastTimeZoneRefresh;  // on Clock::unscaledTime

Promise<> VisitStore(Component& listener) {
    co_await DownloadAssets::EnsureDownloadCompleted(listener, AssetBundleGroup::main);
    if (!hasServerTime()) {
        const auto answer = ZarvoNet::API::GetServerTime::SendRequest(listener);
        GenericActivitySpinnerPopup::Open()->Init(Localisation::Text("Menus/Main/StoreOpens"), answer);
        const std::vector both{answer.Then([] {})};
        co_await AllSettled(both);
        if (answer.isRejected()) {
            GenericErrorPopup::Open()->Init(Localisation::Text("Menus/Main/NoStoreTitle"),
                                            Localisation::Text("Menus/Main/NoStore"));
            co_return;
        }
    }
    StoreMenu::Open()->Init();
}

}  // namespace

void MainMenu::BeforeEnter() {
    allowChildMenus = true;
    MenuBackground::Load().Show(UserDataManager::Get<Equipment>().data);
    Analytics::UpdateAllUserProperties();
    UpdateMissionsCompleted();
    ShowTrophies();
    versusButton->InitState();

    const Career& career = UserDataManager::Get<Career>().data;
    const int zone = career.lastUnlockedZone();
    const auto meta = LevelManager::GetCachedLevelMeta(
        CareerManager::GetCachedTrackId(zone, career.GetZoneProgress(zone).nextTrack()));
    trackLabel->text = meta ? meta->name : Localisation::Text("Zone_" + std::to_string(zone));
}

bool MainMenu::isDoneLoading() const {
    const MenuBackground* stage = MenuBackground::current();
    return !stage || stage->isDressed;
}

void MainMenu::OnEnter() {
    Audio::instance().ChangeMusicPlaylist(Audio::PlayLists::MenuMusic, 1, 2, true);
    MissionManager::RefreshDailyGoals();
    const GlobalSettings& settings = GlobalSettings::Current();
    if (UserDataManager::didLoadAll() && settings.isLoggedIn() && settings.isSyncingAllowed())
        UserDataManager::UploadUserData();
    Component& helper = Application::Current().helper();
    AddressableAssetManager::DownloadDependencies(helper, AssetBundleGroup::main).Done([&helper] {
        AddressableAssetManager::DownloadDependencies(helper, AssetBundleGroup::optional);
    });
    if (!std::exchange(*hasReadMenus, true))
        ReadScreensAhead(helper, Resources::List(Template::assetFiles, "Menu/Menus"));
    const int zone = UserDataManager::Get<Career>().data.lastUnlockedZone();
    Resources::LoadSoon<Texture>("Maps/zone" + std::to_string(zone));  // CareerMenu shows it at once
}

void MainMenu::OnFrame() {
    const double now = Application::Current().clock.unscaledTime;
    if (now >= nextBagUpdate) {
        nextBagUpdate = now + bagInterval;
        UpdateLootbox();
    }
    if (!*lastTimeZoneRefresh || now > **lastTimeZoneRefresh + timeZoneInterval) {
        *lastTimeZoneRefresh = now;
        Utils::TimeUtil::UpdateTimeZoneInfo();
    }
    if (Wallet::instance().isTimeToSynchronize()) Wallet::instance().Synchronize();
    if (GlobalSettings::Current().isLoggedIn() != trophyNode->isActiveItself()) ShowTrophies();
    if (MenuTransition::isTransitioning()) return;
    ShowStoreOffersPopup::ShowNewOffers();
    MenuBackground::Load().Show(UserDataManager::Get<Equipment>().data);
}

// --- What the player has reached

void MainMenu::UpdateMissionsCompleted() {
    int completed = 0;
    for (int zone = 1; zone <= CareerManager::currentMaxZoneNumber; ++zone)
        for (int track = 1; track <= CareerManager::numTracksPerZone; ++track)
            completed += MissionManager::CountCompletedChallenges(zone, track);
    const int all = CareerManager::currentMaxZoneNumber * challengesInZone;
    challengesCompletedLabel->text = std::to_string(completed) + "/" + std::to_string(all);
}

void MainMenu::ShowTrophies() {
    const bool isLoggedIn = GlobalSettings::Current().isLoggedIn();
    trophyNode->SetActive(isLoggedIn);
    trophyLabel->object().SetActive(false);
    if (isLoggedIn) DownloadTrophyCount();
}

void MainMenu::DownloadTrophyCount() {
    ZarvoNet::API::Qrux::Versus::GetTrophies::SendRequest(*this).Done(*this, [this](const auto& answer) {
        SetTrophyCount(answer.trophyCount);
        trophyLabel->object().SetActive(true);
        UserDataManager::Get<Versus>().Save();
    });
}

void MainMenu::SetTrophyCount(const TrophyCount& count) {
    Versus& versus = UserDataManager::Get<Versus>().data;
    versus.trophies = count.trophies;
    versus.tier = count.tier;
    trophyLabel->text = "<color=#F8D154>" + std::to_string(count.trophies) + "</color>\n" +
                        Localisation::Text(VersusRanking::GetRanking(count.tier).localizationKey);
}

void MainMenu::WonOrLostTrophies(int change) {
    const Versus& versus = UserDataManager::Get<Versus>().data;
    SetTrophyCount({.trophies = std::max(versus.trophies + change, 0), .tier = std::max(versus.tier, 1)});
    DownloadTrophyCount();
}

// --- The gear bag

void MainMenu::UpdateLootbox() {
    LootBoxManager::UpdateBoxes();
    const LootBoxInfo& bags = UserDataManager::Get<LootBoxInfo>().data;
    const auto& bag = bags.currentLootBox;
    lootboxNode->SetActive(bag && hasServerTime());
    if (lootboxNode->isActiveItself()) {
        const bool isReady = LootBoxManager::isCurrentBoxReadyToOpen();
        lootboxGearBag->texture = Resources::Load<Texture>(ThingPicture::PictureOf(bag->rarityEnum));
        lootboxNameLabel->text = Localisation::Text(bag->nameLocalizeKey);
        lootboxUnlockNode->SetActive(!isReady);
        lootboxOpenNode->SetActive(isReady);
        lootboxTimeLabel->text =
            isReady ? "" : Utils::TimeUtil::ToUIString(LootBoxManager::GetCurrentBoxTimeLeft(), -10, true);
        lootboxCostLabel->text = std::to_string(LootBoxManager::GetInstantOpenLootBoxCost(*bag));
    }
    if (bags.temporaryLootBox && hasServerTime() && !Popup<>::isShowingPopup() &&
        !MenuTransition::isTransitioning())
        LootBoxPopup::Open()->Init(LootBoxManager::LootBox(*bags.temporaryLootBox));  // it has its time again
}

void MainMenu::OnClickOpenLootbox() {
    DownloadAssets::EnsureDownloadCompleted(*this, AssetBundleGroup::main).Done(*this, [] {
        LootBoxRewardPopup::OpenBox(UserDataManager::Get<LootBoxInfo>().data.currentLootBox);
    });
}

void MainMenu::OnClickGearBoxInfo() {
    DownloadAssets::EnsureDownloadCompleted(*this, AssetBundleGroup::main).Done(*this, [] {
        const auto& bag = UserDataManager::Get<LootBoxInfo>().data.currentLootBox;
        if (bag) LootBoxInfoPopup::Open()->Init(*bag, false);
    });
}

// --- Ways to other screens

void MainMenu::OpenStore() {
    if (dynamic_cast<StoreMenu*>(Menu<>::current())) return;
    VisitStore(Application::Current().helper());
}

void MainMenu::Follow(std::string_view deeplink) {
    if (deeplink == "events") return MainMenuEventsButton::OpenEvents(true);
    MainMenu* hub = nullptr;
    ForEachInScenes<MainMenu>([&](MainMenu& menu) { hub = &menu; }, true);
    if (!hub) return;
    if (deeplink != "versus") return hub->OnClickCareer();
    if (Menu<>::current() != hub) Menu<>::current()->Close();
    hub->versusButton->SuggestPlaying();
}

void MainMenu::OnClickTracks() {
    MyTracksMenu::Open();
}

void MainMenu::OnClickCareer() {
    CareerMenu::Open();
}

void MainMenu::OnClickVersus() {
    if (!versusButton->isUnlocked())
        return void(
            AlertPopup::Show(AlertPopup::Type::Ok, "Menus/Main/Versus", "Menus/Versus/LockedMessage"));
    const auto play = [] {
        Component& helper = Application::Current().helper();
        DownloadAssets::EnsureDownloadCompleted(helper, AssetBundleGroup::main).Done([] {
            VersusMatchmaker::Matchmake();
        });
    };
    if (GlobalSettings::Current().isLoggedIn()) return play();
    LoginPopup::Open()->Init(true).onLoggedIn = [play](bool isNewAccount) {
        isNewAccount ? play() : LoginPopup::ReloadMainMenu();
    };
}

void MainMenu::OnClickLeaderboardButton() {
    VersusLeaderboardMenu::Open()->Init();
}
