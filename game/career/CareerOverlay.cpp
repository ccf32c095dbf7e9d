#include "game/career/CareerOverlay.h"

#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Template.h"
#include "engine/data/Type.h"
#include "engine/input/Devices.h"
#include "engine/ui/Rectangle.h"
#include "game/account/LoginPopup.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Onboarding.h"
#include "game/backend/records/Stats.h"
#include "game/career/CareerMode.h"
#include "game/career/HUDTrackChallengeToast.h"
#include "game/missions/MissionManager.h"
#include "game/race/ButtonNames.h"
#include "game/race/HUD.h"
#include "game/race/HUDGame.h"
#include "game/services/Analytics.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(CareerOverlay)

CareerOverlay& CareerOverlay::Add(CareerMode& mode) {
    auto& overlay = *Resources::Load<Template>("HUD/CareerOverlay")
                         ->Instantiate(&*HUD::game().extras)
                         .Find<CareerOverlay>();
    overlay.race = mode;
    return overlay;
}

void CareerOverlay::ShowGate() {
    challenges->SetActive(true);
    // The camera stays where it has drawn back to. So from the second start on the racers and their names are
    // farther left, and what the track asks for stands to the right of them, also on wide screens.
    challenges->Find<Rectangle>()->SetPosition(hasRaced ? Vector2(560, 108) : Vector2(0));
    loginButton->SetActive(!Service<ZarvoNet::GlobalSettings>().isLoggedIn());
    HUDTrackChallengeToast::ShowTrack(*challenges, *race, false);
    flipHint->SetActive(asksForFirstFlip());
}

bool CareerOverlay::asksForFirstFlip() {
    return UserDataManager::Get<ZarvoNet::Qrux::UserData::Stats>().data.backflips == 0 &&
           std::ranges::any_of(MissionManager::currentTrack().challenges, [](const auto& challenge) {
               return challenge->icon() == TrackChallenge::Icon::Backflip &&
                      !MissionManager::IsCompleted(*challenge);
           });
}

void CareerOverlay::StartRace() {
    hasRaced = true;
    loginButton->SetActive(false);
    flipHint->SetActive(false);
    challenges->ForEach<HUDTrackChallengeToast>([](HUDTrackChallengeToast& card) { card.StartRace(); });
}

// Arrows ride here, so they lead to no button.
void CareerOverlay::OnFrame() {
    const bool hasThumbs = Devices::inUse() == Device::TouchScreen;
    loginKey->SetActive(!hasThumbs);
    loginKeyText->text = ButtonNames::Of(loginShortcut->bindings());
    if (const char* term = hasThumbs ? "HUD/FlipHintTouch" : "HUD/FlipHint"; flipHintText->term != term)
        flipHintText->SetTerm(term);
    if (race && race->gameCore.hasRaceStarted)
        challenges->ForEach<HUDTrackChallengeToast>(
            [place = race->localPlayerPosition()](auto& card) { card.SetCurrentPlayerPosition(place); });
}

// The race stands still meanwhile. With an account that he had before, the player may be anywhere in the
// career, so he goes on in its menus.
void CareerOverlay::OnClickLogin() {
    if (!race || race->isExiting) return;
    race->gameCore.isPaused = true;
    LoginPopup& login = *LoginPopup::Open();
    login.onLoggedIn = [this, &login](bool isNewAccount) {
        Analytics::Login("login_from_race", true, login.analyticsLoginMethod);
        loginButton->SetActive(false);
        const auto& steps = UserDataManager::Get<ZarvoNet::Qrux::UserData::Onboarding>().data.career;
        if (isNewAccount || steps.IsBeginning(race->currentPlayingZoneNumber, race->zoneTrackNumber)) return;
        race->isExiting = true;
        LoginPopup::ReloadMainMenu();
    };
    login.onClose = [mode = race] {
        if (mode && !mode->isExiting) mode->gameCore.isPaused = false;
    };
}
