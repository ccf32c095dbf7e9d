// ./tool career [--pictures FOLDER]: a computer driver plays the career from the first track on, through the
// same menus and races as everybody.

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Scene.h"
#include "engine/draw/Screen.h"
#include "engine/input/Keys.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "game/backend/Wallet.h"
#include "game/menus/LoadingScreen.h"
#include "game/menus/MenuTransition.h"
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

void Play() {
    WaitForMenu<MainMenu>();
    TakePicture("main");
    Hand::Click("Career");
    WaitForMenu<CareerMenu>();
    TakePicture("map");
    Hand::Click("Tracks/Race");
    Race();
    TakePicture("podium");
    Hand::Click("Podium/Continue");
    Application::Current().RunFor(0.2);
    TakePicture("rewards1");
    Application::Current().RunFor(4);
    TakePicture("rewards");
    Hand::Click("Rewards/Continue");
    Application::Current().RunFor(1);
    TakePicture("result");
    Hand::Click("Result/Menu");
    WaitForMenu<CareerMenu>();
    TakePicture("map2");
}

}  // namespace

int main(int argumentCount, char** arguments) {
    if (argumentCount == 3 && std::string_view(arguments[1]) == "--pictures") pictures = arguments[2];
    const auto folder = std::filesystem::temp_directory_path() / "qrux-career";
    remove_all(folder);
    Application application({.dataFolder = folder});
    application.preferences.SetInt("AgreedToTOS", 1);
    SceneObject::Create("EntryPoint").Add<EntryPoint>();
    try {
        Play();
    } catch (const std::exception& error) {
        TakePicture("failed");
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    std::printf("%lld\n", static_cast<long long>(ZarvoNet::Qrux::Wallet::instance().softAmount()));
}
