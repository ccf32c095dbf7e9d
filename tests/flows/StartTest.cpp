/*
 * Starts the whole game from its entry point and follows a player to the main menu, into a race
 * and back, also with a server that gives no answer, with one that logs the stages, and with a
 * table missing. Each test builds its own Application on a temporary folder, then sets
 * preferences, onboarding version and network as it needs them, and adds the EntryPoint last, so
 * that loading finds all of that in place. From there on the tests press objects by path and run
 * frames until the wanted menu or popup is there.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Scene.h"
#include "engine/data/Service.h"
#include "engine/input/Keys.h"
#include "engine/net/WebRequest.h"
#include "engine/ui/Control.h"
#include "game/backend/GlobalSettings.h"
#include "game/career/CareerMenu.h"
#include "game/hub/MainMenu.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/race/GameMode.h"
#include "game/race/HUD.h"
#include "game/race/HUDGame.h"
#include "game/race/RaceButtonHandler.h"
#include "game/services/GameABTests.h"
#include "game/shell/EntryPoint.h"
#include "game/shell/TermsOfServiceMenu.h"
#include "server/Server.h"
#include "tests/TemporaryFolder.h"
#include "tests/flows/CurrentMenu.h"
#include "tests/flows/Hand.h"
#include "tests/flows/RunUntil.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// The game begins without a server.
class StartFlow : public testing::Test {
protected:
    static bool isAtHome() { return CurrentMenu<MainMenu>(); }

    // Belongs to the fixture, so it outlives the Application, which is a local of each test and
    // may still write while it closes.
    TemporaryFolder folder;
};

}  // namespace

TEST_F(StartFlow, LeadsANewPlayerFromTheTermsToARaceAndBack) {
    Application application({.dataFolder = folder.path});
    GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::NoOnboarding);
    SceneObject::Create("EntryPoint").Add<EntryPoint>();
    RunUntil([] { return Menu<>::current() != nullptr; });
    EXPECT_FALSE(Hand::Find<Button>("Continue").canUse());
    Hand::Click("TermsOfServiceMenu/Accept");
    Hand::Click("Continue");
    RunUntil(isAtHome);
    EXPECT_TRUE(TermsOfServiceMenu::agreedToTos());

    Hand::Click("Career");
    RunUntil(CurrentMenu<CareerMenu>);
    Hand::Click("Tracks/Race");
    // Looked up anew at each call, because the mode comes and goes with its scene. It gives null
    // before and after a race, so callers test it before they touch gameCore.
    const auto race = [] { return FindInScenes<GameMode>(); };
    RunUntil([&] { return race() && race()->gameCore.isLoaded; });
    const auto click = [&](const char* path) {
        Hand::Click(path);
        application.RunFor(0.5);
    };
    // No frame is run here between press and release, so the game has to notice a key that is
    // already up again.
    const auto pause = [&] {
        Keys::Press(Key::Escape);
        Keys::Release(Key::Escape);
        application.RunFor(0.5);
    };
    pause();
    click("PausePopup/Panels/Panel/Options");
    click("Panel/AutoThrottle");
    click("OptionsPopup/Panel/Close");
    // The pause popup is still open here. The button has to stay hidden until Resume, though a
    // throttle option was changed meanwhile.
    EXPECT_FALSE(HUD::game().raceButtonHandler->goButton->object().isActiveItself());
    click("Panel/Resume");
    EXPECT_TRUE(HUD::game().raceButtonHandler->goButton->object().isActiveItself());
    pause();
    Hand::ClickText("MAP");
    // Both are asked, since the menu alone would not show that the race has been unloaded.
    RunUntil([&] { return !race() && CurrentMenu<CareerMenu>(); });
    pause();  // the same key leads back
    RunUntil(isAtHome);
    // A pause that was left by way of the map must not leave the clock slowed or stopped.
    EXPECT_EQ(application.clock.timeScale, 1);
    Hand::Click("Versus");
    application.RunFor(0.5);
    EXPECT_TRUE(Popup<>::isShowingPopup());
}

// It accepts everything and says nothing.
TEST_F(StartFlow, ASilentServerHoldsNobodyUp) {
    Application application({.dataFolder = folder.path});
    // The Deferred is a temporary that nobody here keeps or resolves, so each request gets a
    // promise without an answer.
    WebRequest::substitute() = [](const WebRequest&) { return Deferred<WebAnswer>().promise(); };
    application.preferences.SetInt("AgreedToTOS", 1);
    GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::NoOnboarding);
    // Saved before the entry point exists, so that this start is one with an account on disk, not
    // that of a new player.
    ZarvoNet::Credential{.userId = "me", .username = "me", .password = "secret", .isNewAccount = true}.Save();
    application.RunFor(0.1);
    SceneObject::Create("EntryPoint").Add<EntryPoint>();
    RunUntil(isAtHome, 6);
}

TEST_F(StartFlow, ReportsItsStagesFromTheTermsOn) {
    // Declared before the application and so destroyed after it. The two share the temporary
    // folder but have separate subfolders.
    const BackEnd::Server server({.dataFolder = folder.path / "server"});
    Application application({.dataFolder = folder.path / "player"});
    Service<ZarvoNet::GlobalSettings>().serverUrl = server.url();
    GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::NoOnboarding);
    SceneObject::Create("EntryPoint").Add<EntryPoint>();
    RunUntil([] { return Menu<>::current() != nullptr; });
    // Time enough for an event to be sent, had one been recorded too early.
    application.RunFor(10);
    const auto log = folder.path / "server/events.jsonl";
    EXPECT_FALSE(exists(log)) << "nobody has accepted the terms yet";
    Hand::Click("TermsOfServiceMenu/Accept");
    Hand::Click("Continue");
    RunUntil(isAtHome);
    application.RunFor(10);

    const std::string events = ReadFile(log);
    size_t last = 0;
    for (const char* stage : {"agreed_to_terms_of_service", "load_nations_success", "no_credentials_file",
                              "loaded_cvs_files", "loaded_user_data", "loaded_wallet", "took_start_equipment",
                              "refresh_daily_goals", "open_main_menu", "main_menu_opened"}) {
        // The first mention counts. A missing stage gives npos, which is greater than any place
        // and passes the second check, so the first one has to catch it; the stages after it then
        // fail as well, because last stays at npos.
        const size_t place = events.find(stage);
        EXPECT_NE(place, std::string::npos) << stage;
        EXPECT_GT(place, last) << stage;
        last = place;
    }
}

TEST_F(StartFlow, NamesWhatIsMissingAndTriesAgain) {
    // The game's content, but for one table.
    const std::filesystem::path assets = Application::Options().assetsFolder, own = folder.path / "assets";
    // The folder "data" has to be a real one, filled link by link. Were it one link to the
    // original, the table could not be left out, and the link made later would land among the real
    // assets.
    create_directories(own / "data");
    for (const auto& entry : std::filesystem::directory_iterator(assets))
        if (entry.path().filename() != "data") create_symlink(entry.path(), own / entry.path().filename());
    for (const auto& entry : std::filesystem::directory_iterator(assets / "data"))
        if (entry.path().filename() != "Nations.csv")
            create_symlink(entry.path(), own / "data" / entry.path().filename());

    Application application({.dataFolder = folder.path / "player", .assetsFolder = own});
    application.preferences.SetInt("AgreedToTOS", 1);
    GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::NoOnboarding);
    SceneObject::Create("EntryPoint").Add<EntryPoint>();
    // A dynamic_cast of null gives null, so this also holds while there is no popup.
    const auto hasFailed = [] { return dynamic_cast<GenericErrorPopup*>(Popup<>::current()); };
    // In the first round Ok is pressed with the table still missing, so the error has to be there
    // again. In the second the table is linked before Ok, and that try leads to the main menu.
    for (int i = 0; i < 2; ++i) {
        RunUntil([&] { return hasFailed() != nullptr; });
        EXPECT_NE(hasFailed()->details->text.find("Nations.csv"), std::string::npos)
            << hasFailed()->details->text;
        if (i == 1) create_symlink(assets / "data/Nations.csv", own / "data/Nations.csv");
        Hand::Click("Panel/Ok");
    }
    RunUntil(isAtHome);
}
