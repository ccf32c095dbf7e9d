/*
 * Runs the main menu, the hub of the other screens. BeforeEnter prepares what must be there when
 * it appears: the background with the player's equipment, trophies, versus button and career
 * progress. OnEnter then changes the music and refreshes the daily goals, and each frame outside a
 * transition looks for new offers and passes the current equipment to the background. Followed
 * daily goals arrive as news and are led on by Follow.
 */
#include "game/hub/MainMenu.h"

#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/backend/UserDataManager.h"
#include "game/career/CareerMenu.h"
#include "game/economy/CareerManager.h"
#include "game/economy/records/Career.h"
#include "game/economy/records/Equipment.h"
#include "game/events/MainMenuEventsButton.h"
#include "game/foundation/News.h"
#include "game/levels/LevelManager.h"
#include "game/menus/MenuTransition.h"
#include "game/missions/DailyGoalEntry.h"
#include "game/missions/MissionManager.h"
#include "game/services/Analytics.h"
#include "game/services/Audio.h"
#include "game/showroom/MenuBackground.h"
#include "game/store/ShowStoreOffersPopup.h"
#include "game/store/StoreMenu.h"
#include "game/tracks/MyTracksMenu.h"
#include "game/versus/MainMenuTrophies.h"
#include "game/versus/MainMenuVersusButton.h"

using namespace Engine;
using ZarvoNet::Qrux::UserData::Career;
using ZarvoNet::Qrux::UserData::Equipment;

ENGINE_TYPE(MainMenu)

void MainMenu::OnCreate() {
    Menu::OnCreate();
    News<DailyGoalFollowed>().Add(*this, [this](const DailyGoalFollowed& news) { Follow(news.deeplink); });
}

void MainMenu::BeforeEnter() {
    allowChildMenus = true;
    MenuBackground::Load().Show(UserDataManager::Get<Equipment>().data);
    Analytics::UpdateAllUserProperties();
    trophies->Show();
    versusButton->InitState();
    ShowProgress();
}

bool MainMenu::isDoneLoading() const {
    const MenuBackground* stage = MenuBackground::current();
    // Without a background there is nothing to wait for, so the menu counts as loaded.
    return !stage || stage->isDressed;
}

void MainMenu::OnEnter() {
    Service<Audio>().ChangeMusicPlaylist(Audio::PlayLists::MenuMusic, {.fadeTime = 2});
    MissionManager::RefreshDailyGoals();
}

void MainMenu::OnFrame() {
    // Offers and changes of equipment wait until the transition is over.
    if (MenuTransition::isTransitioning()) return;
    ShowStoreOffersPopup::ShowNewOffers();
    MenuBackground::Load().Show(UserDataManager::Get<Equipment>().data);
}

void MainMenu::ShowProgress() {
    const Career& career = UserDataManager::Get<Career>().data;
    const int lastZone = career.lastUnlockedZone();
    const auto meta = LevelManager::GetCachedLevelMeta(
        CareerManager::GetCachedTrackId(lastZone, career.GetZoneProgress(lastZone).nextTrack()));
    // The next track's name is known only if its meta is cached; otherwise the name of the zone
    // stands in.
    trackLabel->text = meta ? meta->name : Localisation::Text("Zone_" + std::to_string(lastZone));

    constexpr int challengesInZone = 39;
    int completed = 0;
    for (int zone = 1; zone <= CareerManager::currentMaxZoneNumber; ++zone)
        for (int track = 1; track <= CareerManager::numTracksPerZone; ++track)
            completed += MissionManager::CountCompletedChallenges(zone, track);
    // The total rests on a fixed 39 for each zone, so 2 zones make 78, while the completed ones
    // are counted track by track.
    const int all = CareerManager::currentMaxZoneNumber * challengesInZone;
    challengesCompletedLabel->text = std::to_string(completed) + "/" + std::to_string(all);
}

// --- Ways to other screens

void MainMenu::Follow(std::string_view deeplink) {
    if (deeplink == "events") return MainMenuEventsButton::OpenEvents(true);
    // Any link other than "events" and "versus" leads to the career. For "versus" the menus on top
    // are closed one by one until this one is current, so it must lie beneath them.
    if (deeplink != "versus") return OnClickCareer();
    while (current() != this) current()->Close();
    versusButton->SuggestPlaying();
}

void MainMenu::OnClickCareer() {
    CareerMenu::Open();
}

void MainMenu::OnClickTracks() {
    MyTracksMenu::Open();
}

void MainMenu::OnClickStore() {
    StoreMenu::Visit();
}
