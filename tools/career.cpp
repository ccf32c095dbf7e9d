// ./tool career RACES [FOLDER]: a computer driver plays the career from the first track on, through the same
// menus and races as everybody, and tells how it went. He buys zones, but no parts for his bike. The folder
// gets pictures of the screens.

#include "game/backend/records/Career.h"

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Scene.h"
#include "engine/data/Localisation.h"
#include "engine/draw/Screen.h"
#include "engine/input/Keys.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/Wallet.h"
#include "game/economy/CareerManager.h"
#include "game/menus/LoadingScreen.h"
#include "game/menus/MenuTransition.h"
#include "game/menus/Popup.h"
#include "game/menus/career/CareerMenu.h"
#include "game/menus/career/EndRaceMenu.h"
#include "game/menus/hub/MainMenu.h"
#include "game/race/FuzzyAI.h"
#include "game/race/career/CareerMode.h"
#include "game/shell/EntryPoint.h"
#include "tests/flows/Hand.h"

#include <cstdio>
#include <functional>

using namespace Engine;

namespace {

std::filesystem::path pictures;

void RunUntil(const std::string& what, const std::function<bool()>& condition, double longest = 20) {
    Application& application = Application::Current();
    const double end = application.clock.unscaledTime + longest;
    while (!condition()) {
        if (application.clock.unscaledTime > end) throw std::runtime_error("Waited in vain for " + what);
        application.RunFrame();
    }
}

void TakePicture(const std::string& name) {
    if (pictures.empty()) return;
    const std::string png = Screen::Capture().ToPng();
    ReplaceFile(pictures / (name + ".png"), png);
}

template <class T>
T& WaitForMenu() {
    RunUntil("a menu", [] {
        if (auto* popup = Popup<>::current()) popup->OnClickBack();  // posters and offers
        return dynamic_cast<T*>(Menu<>::current()) && !MenuTransition::isTransitioning() &&
               !LoadingScreen::instance().object().isActive() && !EventSystem::Current().isOff();
    });
    return dynamic_cast<T&>(*Menu<>::current());
}

/// Presses the keys that a computer driver would.
class Rider {
public:
    explicit Rider(Player& player) : driver(SceneObject::Create("Rider", &player.object()).Add<FuzzyAI>()) {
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

void Race() {
    const Ref<CareerMode> mode = [] {
        CareerMode* found = nullptr;
        RunUntil("a race", [&] {
            found = FindInScenes<CareerMode>();
            return found && found->gameCore.isLoaded && !LoadingScreen::instance().object().isActive();
        });
        return found;
    }();
    TakePicture("gate");
    {
        Rider rider(*mode->currentPlayer());
        RunUntil(
            "the finish",
            [&] {
                rider.Act();
                return mode->currentPlayer()->hasCrossedFinishLine;
            },
            300);
    }
    WaitForMenu<EndRaceMenu>();
}

// From the map to the map.
void PlayNextTrack() {
    Hand::Click("Tracks/Race");
    Race();
    const auto* mode = FindInScenes<CareerMode>();
    const std::string track = mode->levelMeta->id;
    const int place = mode->localPlayerPosition();
    TakePicture(track + "-podium");
    Hand::Click("Podium/Continue");
    Application::Current().RunFor(4);
    TakePicture(track + "-rewards");
    const auto& menu = dynamic_cast<EndRaceMenu&>(*Menu<>::current());
    if (menu.rewardPage->object().isActive()) Hand::Click("Rewards/Continue");
    Application::Current().RunFor(1);
    TakePicture(track + "-result");
    Hand::Click("Result/Menu");
    WaitForMenu<CareerMenu>();
    std::printf("%s  place %d  %lld brass\n", track.c_str(), place,
                static_cast<long long>(ZarvoNet::Qrux::Wallet::instance().softAmount()));
    std::fflush(stdout);
}

// Enough races are won when the map offers none.
void BuyNextZone() {
    using ZarvoNet::Qrux::UserData::Career;
    const int next = UserDataManager::Get<Career>().data.lastUnlockedZone() + 1;
    if (next > CareerManager::currentMaxZoneNumber) throw std::runtime_error("The career is complete");
    if (!CareerMenu::HasEnoughToUnlockZone(next))
        throw std::runtime_error("The player cannot open zone " + std::to_string(next) + " yet");
    Hand::ClickText(Localisation::Text("Zone_" + std::to_string(next)));
    Application::Current().RunFor(1);
    Hand::Click("BuyZone/Panel/Buy");
    Application::Current().RunFor(2);
}

void Play(int races) {
    WaitForMenu<MainMenu>();
    Hand::Click("Career");
    WaitForMenu<CareerMenu>();
    for (int i = 0; i < races; ++i) {
        if (!dynamic_cast<CareerMenu&>(*Menu<>::current()).raceButton->isActive()) BuyNextZone();
        PlayNextTrack();
    }
    TakePicture("map");
}

}  // namespace

int main(int argumentCount, char** arguments) {
    const int races = argumentCount > 1 ? std::atoi(arguments[1]) : 0;
    if (races < 1) {
        std::fputs("usage: ./tool career RACES [FOLDER FOR PICTURES]\n", stderr);
        return 2;
    }
    if (argumentCount > 2) pictures = arguments[2];
    const auto folder = std::filesystem::temp_directory_path() / "qrux-career";
    remove_all(folder);
    Application application({.dataFolder = folder});
    application.preferences.SetInt("AgreedToTOS", 1);
    SceneObject::Create("EntryPoint").Add<EntryPoint>();
    try {
        Play(races);
    } catch (const std::exception& error) {
        TakePicture("failed");
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
