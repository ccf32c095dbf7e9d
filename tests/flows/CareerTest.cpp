/*
 * Plays the career as a player would, with keys and clicks, and checks what he earns, what is
 * recorded and which menu follows. The fixture starts the game in a folder of its own, and most
 * tests go from the map through the gate into a race and on to its end menu. A test that needs a
 * server starts one and enters its address before the game begins. Waiting is done by running
 * frames, so nothing moves between two steps unless a helper runs them.
 */
#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Json.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/input/Keys.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Accounts.h"
#include "game/backend/records/Stats.h"
#include "game/career/CareerMenu.h"
#include "game/career/CareerOverlay.h"
#include "game/career/EndRaceMenu.h"
#include "game/career/TrackChallengeInfoPopup.h"
#include "game/developer/CannonMode.h"
#include "game/economy/CareerManager.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/Career.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/hub/MainMenu.h"
#include "game/levels/Level.h"
#include "game/levels/LevelManager.h"
#include "game/levels/LevelMeta.h"
#include "game/menus/Popup.h"
#include "game/missions/Missions.h"
#include "game/play/PlayMode.h"
#include "game/race/HUD.h"
#include "game/race/HUDGame.h"
#include "game/race/Player.h"
#include "game/services/GameABTests.h"
#include "game/shell/EntryPoint.h"
#include "game/simulation/Bike.h"
#include "game/simulation/HighscoreManager.h"
#include "game/simulation/PlayerPhysics.h"
#include "server/Server.h"
#include "tests/TemporaryFolder.h"
#include "tests/flows/CurrentMenu.h"
#include "tests/flows/Hand.h"
#include "tests/flows/RunUntil.h"
#include "tests/server/TestClient.h"

#include <algorithm>
#include <optional>

#include <gtest/gtest.h>

using namespace Engine;
using ZarvoNet::GlobalSettings;
using ZarvoNet::Qrux::Wallet;
using ZarvoNet::Qrux::UserData::Career;
using ZarvoNet::Qrux::UserData::Missions;
using ZarvoNet::Qrux::UserData::PlayerProgression;
using ZarvoNet::Qrux::UserData::Stats;

namespace {

// Null while no race is there, and a different object after each new one, so tests ask again
// instead of keeping it.
PlayMode* Race() {
    return FindInScenes<PlayMode>();
}

// Members are destroyed in reverse order: first the application, then the server if a test has
// started one, and last the folder in which both keep their data.
struct CareerFlow : testing::Test {
    const TemporaryFolder folder;
    std::optional<BackEnd::Server> server;
    Application application{{.dataFolder = folder.path / "player"}};

    void OpenMap() {
        application.preferences.SetInt("AgreedToTOS", 1);
        GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::NoOnboarding);
        SceneObject::Create("EntryPoint").Add<EntryPoint>();
        RunUntil(CurrentMenu<MainMenu>, patience);
        // Offers come up over the main menu within this second and have to be closed before the
        // button beneath can be clicked.
        application.RunFor(1);
        while (Popup<>::current()) ClickInTurn({"Close"});  // an offer
        Hand::Click("MainMenu/Career");
        RunUntil(CurrentMenu<CareerMenu>, patience);
    }
    // Loaded does not mean started: the riders still stand at the gate, and the caller decides
    // when the throttle is pressed.
    void WaitForGate() {
        RunUntil([] { return Race() && Race()->gameCore.isLoaded; }, patience);
    }
    void OpenFirstRace() {
        OpenMap();
        Hand::Click("Tracks/Race");
        WaitForGate();
    }
    /// Holding the throttle wins the first tracks. On the very first one the last hill leaves time for a
    /// backflip.
    void Ride(bool flips = false) {
        constexpr float takeOff = 180, landing = 210;  // metres
        Keys::Press(Key::Up);
        // Bounds the ride, so that a rider who gets stuck fails the check below instead of running
        // on for ever.
        const double end = application.clock.time + patience;
        while (!CurrentMenu<EndRaceMenu>() && application.clock.time < end) {
            const float x = Race()->currentPlayer()->distanceTraveled();
            const bool leansBack = flips && x > takeOff && x < landing;
            // The key is let go in every frame outside the stretch from 180 to 210 metres, so the
            // bike lands without leaning back.
            leansBack ? Keys::Press(Key::Left) : Keys::Release(Key::Left);
            application.RunFrame();
        }
        ASSERT_TRUE(CurrentMenu<EndRaceMenu>());
        Keys::Release(Key::Up);
        application.RunFor(2);
    }
    // The pause after each click lets the next page come, for its button can only be clicked once
    // it is there.
    void ClickInTurn(std::initializer_list<const char*> buttons) {
        for (const char* button : buttons) {
            Hand::Click(button);
            application.RunFor(2);
        }
    }
};

const std::vector<std::string>& CompletedChallenges() {
    return UserDataManager::Get<Missions>().data.completedTrackChallenges;
}

}  // namespace

TEST_F(CareerFlow, APlayerWithoutAServerWinsOnceForEachTrackAndRidesWithWhatHeWon) {
    OpenFirstRace();
    const Wallet& wallet = Service<Wallet>();
    const int64_t before = wallet.softAmount();

    // Too late: a lost race neither pays nor records anything.
    Keys::Press(Key::Up);
    // Half a second of throttle starts the race, and the eight seconds without it lose it.
    application.RunFor(0.5);
    Keys::Release(Key::Up);
    application.RunFor(8);
    Ride(true);
    EXPECT_EQ(wallet.softAmount(), before);
    EXPECT_TRUE(CompletedChallenges().empty());
    // Tracks count from 0 here, so this is the second one, which opens only when the first is won.
    EXPECT_FALSE(UserDataManager::Get<Career>().data.GetTrackProgress(1, 1)->isUnlocked);

    // R starts the race again without a way through the menus.
    Keys::Press(Key::R);
    application.RunFor(0.1);
    Keys::Release(Key::R);
    application.RunFor(1);
    Ride(true);
    const int64_t after = wallet.softAmount();
    EXPECT_GT(after, before);
    EXPECT_EQ(std::ranges::count(CompletedChallenges(), "1_1_2"), 1);
    EXPECT_NEAR(UserDataManager::Get<Stats>().data.averageFps, 60, 1);
    EXPECT_TRUE(UserDataManager::Get<Career>().data.GetTrackProgress(1, 1)->isUnlocked);

    // It has paid neither a part nor a level, so there is nothing to show between podium and result. The same
    // once more pays nothing.
    ClickInTurn({"Podium/Continue", "Result/Restart"});
    Ride(true);
    EXPECT_EQ(wallet.softAmount(), after);
    EXPECT_EQ(std::ranges::count(CompletedChallenges(), "1_1_2"), 1);

    ClickInTurn({"Podium/Continue", "Result/Next"});
    WaitForGate();
    EXPECT_EQ(Race()->gameCore.level->levelData().meta->id, "zone1-02");
    // Restarts and the step to the next track must not pile up stashed menus: one is left after
    // all of them.
    int stashes = 0;
    ForEachInScenes<Menu<>>([&](const Menu<>& menu) { stashes += menu.isMenuStash(); }, true);
    EXPECT_EQ(stashes, 1);
    const auto& bike = Race()->currentPlayer()->equipment().bike;
    // A copy of the name, to be compared once the part won on this track has been put on.
    const std::string engine = bike.GetPart(BikePartType::Engine)->id;
    Ride();
    ClickInTurn(
        {"Podium/Continue", "Rewards/Cards/Parts/Bought/Equip", "Rewards/Continue", "Result/Restart"});
    EXPECT_NE(bike.GetPart(BikePartType::Engine)->id, engine);
}

TEST_F(CareerFlow, ATrackThatIsNotKnownHidesItsButtonAlone) {
    OpenMap();
    auto& levels = Service<LevelManager>();
    // The track may be in either collection, so it is taken out of both; otherwise the map would
    // still find it.
    for (LevelManager::Metas* metas : {&levels.bundledLevels, &levels.cachedLevels})
        if (const auto found = metas->find("zone1-05"); found != metas->end()) metas->erase(found);
    auto& map = static_cast<CareerMenu&>(*Menu<>::current());
    map.UpdateAllButtonStates();
    EXPECT_TRUE(map.tracksScreen->isActive());
    const auto& buttons = map.trackButtonRoot->children();
    ASSERT_EQ(buttons.size(), 12u);
    // Index 4 is the fifth track, "zone1-05"; the other eleven buttons have to stay.
    for (size_t i = 0; i < buttons.size(); ++i) EXPECT_EQ(buttons[i]->isActiveItself(), i != 4) << i;
}

// Nothing halts the race behind the finish, and whoever leaves there, by whatever way, has won all the same.
TEST_F(CareerFlow, AWinCountsFromTheFinishOn) {
    OpenFirstRace();
    const Wallet& wallet = Service<Wallet>();
    const int64_t before = wallet.softAmount();
    // The throttle stays pressed behind the line too, so the rider goes on while the checks below
    // are made.
    Keys::Press(Key::Up);
    while (!Race()->currentPlayer()->hasCrossedFinishLine) application.RunFrame();
    // Paid and recorded as won at the line itself, before the end menu has come.
    EXPECT_GT(wallet.softAmount(), before);
    EXPECT_TRUE(UserDataManager::Get<Career>().data.GetTrackProgress(1, 0)->won);

    Keys::Press(Key::Escape);
    application.RunFor(0.2);
    Keys::Release(Key::Escape);
    EXPECT_FALSE(Popup<>::current());
    EXPECT_FALSE(CurrentMenu<EndRaceMenu>());
    // Unlike the win, the best time is not yet stored at the line; pausing the application is what
    // stores it here.
    EXPECT_FALSE(ZarvoNet::HighscoreManager::HasLocalHighscore("zone1-01"));
    application.SetPaused(true);  // as when the window closes
    EXPECT_TRUE(ZarvoNet::HighscoreManager::HasLocalHighscore("zone1-01"));
}

// On his own device nobody has to prove how he has ridden.
TEST_F(CareerFlow, ABestTimeStaysHoweverFastItWas) {
    using namespace ZarvoNet::HighscoreManager;
    // A run of 8 seconds, put in before the game starts, is the record that the ride below must
    // not replace.
    const Replay best = MakeRun(8);
    AddHighscore({.highscore = {{8}, "zone1-01"}}, &best);
    OpenFirstRace();
    Keys::Press(Key::Up);
    while (!Race()->currentPlayer()->hasCrossedFinishLine) application.RunFrame();
    // Pausing stores the time of this ride, as in the test above, so the older and better one is
    // challenged only now.
    application.SetPaused(true);
    EXPECT_EQ(LoadLocalHighscore("zone1-01").value().highscore.time, 8);
}

// Whether he rides through the finish or falls on its line.
TEST_F(CareerFlow, OneSeesHowARideEnds) {
    constexpr float finish = 60;  // metres
    constexpr double shortest = 1.4, longest = 1.6;
    // Set before the race is loaded, so both rides end after 60 metres.
    GameMode::debug().earlyFinishLinePosition = finish;
    OpenMap();
    Hand::Click("Tracks/Race");
    WaitForGate();
    for (const bool falls : {false, true}) {
        Keys::Press(Key::Up);
        const Player& player = *Race()->currentPlayer();
        while (!player.hasCrossedFinishLine) {
            application.RunFrame();
            // At 59.7 metres he is so close that he falls across the line; the loop ends only when
            // he has crossed it.
            if (falls && player.distanceTraveled() > finish - 0.3f) player.physics->bike->Crash();
        }
        Keys::Release(Key::Up);
        // Taken in the frame of the crossing. If that is second 10 and RunUntil returns at 12.5,
        // the end of the ride was seen for 1.5 seconds.
        const double time = application.clock.time;
        RunUntil(CurrentMenu<EndRaceMenu>, patience);
        EXPECT_EQ(player.isRagdolling, falls);
        const double seen = application.clock.time - time - 1;  // the menu has been there for a second
        EXPECT_GT(seen, shortest) << falls;
        EXPECT_LT(seen, longest) << falls;
        application.RunFor(1);
        ClickInTurn({"Podium/Continue", "Result/Restart"});
    }
}

// He leaves his run half-way, and then he looks at it up to its end. Neither counts for anything.
TEST_F(CareerFlow, APlayerWatchesHisRunAndComesBack) {
    OpenFirstRace();
    Ride();
    // Statistics and purse as one text, so that a change in any written field shows when it is
    // compared.
    const auto records = [] {
        return Json::Write(UserDataManager::Get<Stats>().data, Json::Dialect::File) +
               Json::Write(Service<Wallet>(), Json::Dialect::File);
    };
    const std::string before = records();
    // Kept to tell that this very menu comes back after watching, and not a new one of the same
    // kind.
    const Ref menu(*CurrentMenu<EndRaceMenu>());
    ClickInTurn({"Podium/Continue"});
    for (const bool isLeft : {true, false}) {
        Hand::Click("Result/Watch");
        application.RunFor(5);
        EXPECT_TRUE(HUD::isShowingSpectator());
        EXPECT_GT(Race()->currentPlayer()->distanceTraveled(), 10);
        // The first time he leaves with Escape; the second time no key is pressed and the run has
        // to end by itself.
        if (isLeft) Keys::Press(Key::Escape);
        RunUntil([&] { return Menu<>::current() == menu; }, patience);
        Keys::Release(Key::Escape);
        // A minute in which nothing left over from the watched run may take the menu away again.
        application.RunFor(60);
        EXPECT_EQ(Menu<>::current(), menu);
    }
    EXPECT_EQ(records(), before);

    ClickInTurn({"Result/Restart"});
    EXPECT_TRUE(HUD::isShowingGame());
    // Less than 0 is still before the start: the restart has put him back at the gate as a racer
    // and not as a spectator.
    EXPECT_LT(Race()->currentPlayer()->distanceTraveled(), 0);
    Ride();
    EXPECT_EQ(CurrentMenu<EndRaceMenu>()->podiumPage->nameLabels[0]->text, "You");
}

TEST_F(CareerFlow, APlayerSignsInAtTheGateAndRaces) {
    server.emplace(BackEnd::Server::Options{.dataFolder = folder.path / "server"});
    // Entered before the game starts, so that it meets this server from its first request on.
    Service<GlobalSettings>().serverUrl = server->url();
    Service<GlobalSettings>().ownerPassword = server->ownerPassword();
    OpenFirstRace();
    Hand::Click("Buttons/Login");
    Keys::Press(Key::Up);  // what he types meanwhile does not start the race
    application.RunFor(2);
    EXPECT_FALSE(Race()->gameCore.hasRaceStarted);
    Hand::Click("Guest");
    RunUntil([] { return !Popup<>::current(); }, patience);
    EXPECT_TRUE(Service<GlobalSettings>().isLoggedIn());
    // The throttle has been held all along, so the race begins as soon as the popup no longer
    // keeps it back.
    EXPECT_TRUE(Race()->gameCore.hasRaceStarted);
    EXPECT_FALSE(FindInScenes<CareerOverlay>()->loginButton->isActive());
    EXPECT_FALSE(Service<GlobalSettings>().isSyncingAllowed());  // nothing disturbs a race
}

TEST_F(CareerFlow, AZoneIsPaidOnceHoweverOftenTheButtonIsPressed) {
    OpenMap();
    Career& career = UserDataManager::Get<Career>().data;
    // The second zone asks for all three: each track of the first zone won, the level and the
    // price.
    for (int track = 0; track < CareerManager::numTracksPerZone; ++track)
        career.SetBestTrackPlacement(1, track, 0, true);
    UserDataManager::Get<PlayerProgression>().data.level = CareerManager::GetRequiredLevel(2);
    Wallet& wallet = Service<Wallet>();
    const int price = CareerManager::GetRequiredSoftCurrency(2);
    // Enough for two purchases. With only one price at hand a second payment would fail for lack
    // of money, and the test would prove nothing.
    wallet.EarnSoft(2 * price);
    const int64_t before = wallet.softAmount();

    Hand::ClickText(Localisation::Text("Zone_2"));
    application.RunFor(1);
    auto& shop = *CurrentMenu<CareerMenu>()->buyZonePopup;
    Hand::Click("BuyZone/Panel/Buy");
    // Calls the handler a second time, past whatever the button itself does against a second
    // click; the purse must still have lost one price and not two.
    shop.OnClickBuyZone();
    application.RunFor(1);
    EXPECT_EQ(wallet.softAmount(), before - price);
    EXPECT_TRUE(wallet.OwnsZone(2));
    Hand::Click("Tracks/Race");
    WaitForGate();
    EXPECT_EQ(Race()->gameCore.level->levelData().meta->id, "zone2-01");
}

TEST_F(CareerFlow, AWonRaceReachesTheBoardAndTheMapTellsSo) {
    server.emplace(BackEnd::Server::Options{.dataFolder = folder.path / "server"});
    Service<GlobalSettings>().serverUrl = server->url();
    Service<GlobalSettings>().ownerPassword = server->ownerPassword();
    // Signs in by a direct request before the game starts, so that the whole career is ridden
    // under this account.
    const auto login = ZarvoNet::API::LoginGuest::SendRequest(application.helper(), {});
    RunUntil([&] { return login.isResolved(); }, patience);
    Service<GlobalSettings>().credential = {.userId = login.value().userId,
                                            .password = login.value().password};
    OpenFirstRace();
    Ride();
    CurrentMenu<EndRaceMenu>()->OnClickMenuButton();
    RunUntil([] { return !Race() && CurrentMenu<CareerMenu>(); }, patience);
    // Time for the result to reach the server and for the map to hear of it.
    application.RunFor(15);

    // He looks at the leader's run, which is his own, and then he races against it.
    for (const char* choice : {"WATCH", "RACE"}) {
        const bool isWatching = choice == std::string("WATCH");
        ClickInTurn({"Road/Track", "Content/Leader"});
        Hand::ClickText(choice);
        WaitForGate();
        EXPECT_EQ(Race()->isWatchingReplay(), isWatching);
        EXPECT_EQ(Race()->gameCore.players().size(), isWatching ? 1u : 2u);
        // Watching leads back to the map by itself when the run is over, but a race has to be
        // left.
        if (!isWatching) Race()->ExitToMenu();
        RunUntil([] { return !Race() && CurrentMenu<CareerMenu>(); }, patience);
    }

    ClickInTurn({"Road/Track"});
    const auto& track = dynamic_cast<TrackChallengeInfoPopup&>(*Popup<>::current());
    ASSERT_TRUE(track.worldLeader->object().isActive());
    EXPECT_EQ(track.worldLeader->look, Slab::Look::Go);  // it is himself
    for (const auto& tick : track.paid) EXPECT_TRUE(tick->isActive());
    // The first track has none before it. The second, to which the next click leads, is open but
    // not won: it shows no leader and no paid ticks, and there is no way on from it.
    EXPECT_FALSE(track.previousButton->isInteractable);
    ClickInTurn({"Panel/Next"});
    EXPECT_FALSE(track.worldLeader->object().isActive());
    for (const auto& tick : track.paid) EXPECT_FALSE(tick->isActive());
    EXPECT_FALSE(track.nextButton->isInteractable);
    Hand::Click("Panel/Race");
    WaitForGate();
    EXPECT_EQ(Race()->gameCore.level->levelData().meta->id, "zone1-02");
}

TEST_F(CareerFlow, ACannonStandsOnATrackOfTheCareerToo) {
    OpenMap();
    // Loads the mode directly and not through a button of the map; leaving it must lead back to
    // the career menu all the same.
    const auto loaded = CannonMode::LoadGame("zone1-02");
    RunUntil([&] { return loaded.isResolved(); }, patience);
    EXPECT_EQ(FindInScenes<CannonMode>()->gameCore.level->levelData().meta->id, "zone1-02");
    FindInScenes<CannonMode>()->ExitToMenu();
    RunUntil([] { return !FindInScenes<CannonMode>() && CurrentMenu<CareerMenu>(); }, patience);
}
