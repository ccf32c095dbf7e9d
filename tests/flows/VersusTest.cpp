/*
 * Plays versus matches from end to end: a whole game and its server run in one process on a clock
 * that the tests move. Game boots both, brings the player to the main menu and offers the first
 * search, with which each test begins. From there a test clicks or holds a key, lets time pass
 * until a condition holds, and checks the menus, the saved records or what the server tells a
 * second client. Menus, services and records are reached through global lookups, so one Game has
 * to be gone before the next is made.
 */
#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Service.h"
#include "engine/input/Controllers.h"
#include "engine/input/Keys.h"
#include "engine/ui/Chooser.h"
#include "engine/ui/Control.h"
#include "engine/ui/Rectangle.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Accounts.h"
#include "game/backend/api/PlayerData.h"
#include "game/backend/records/Onboarding.h"
#include "game/backend/records/Stats.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/Career.h"
#include "game/economy/records/LootBoxInfo.h"
#include "game/economy/records/Versus.h"
#include "game/foundation/News.h"
#include "game/foundation/TimeUtil.h"
#include "game/hub/MainMenu.h"
#include "game/menus/Popup.h"
#include "game/missions/DailyGoalsMenu.h"
#include "game/services/GameABTests.h"
#include "game/shell/EntryPoint.h"
#include "game/store/LootBoxRewardPopup.h"
#include "game/versus/MainMenuVersusButton.h"
#include "game/versus/VersusEndRaceMenu.h"
#include "game/versus/VersusMatchmaker.h"
#include "server/Leagues.h"
#include "server/Riders.h"
#include "tests/flows/CurrentMenu.h"
#include "tests/flows/Hand.h"
#include "tests/flows/RunUntil.h"
#include "tests/server/ServerInside.h"
#include "tests/server/TestClient.h"

#include <gtest/gtest.h>

using namespace Engine;
using namespace ZarvoNet::Qrux::UserData;

namespace {

// The game with a player who has raced in versus before, and the server that it brings along.
class Game {
public:
    // The clock has to be driven by hand before the server is built, hence the comma operator in
    // the server's initialiser: DriveByHand runs first, and the 3 is what gets passed on. The
    // start is a fixed date, so secondsLater counts from that date and not from the end of an
    // earlier Game.
    explicit Game(const TemporaryFolder& folder, double secondsLater = 0)
        : application({.dataFolder = folder.path / "player"}),
          server((application.clock.DriveByHand(DateTime::FromDate(2026, 5, 6) +
                                                TimeSpan::Seconds(secondsLater)),
                  3),
                 folder.path) {
        BackEnd::Riders::Invite(server.storage);
        application.preferences.SetInt("AgreedToTOS", 1);
        // He has learned to ride, but nothing about versus.
        GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::NoOnboarding);
        SceneObject::Create("EntryPoint").Add<EntryPoint>();
        RunUntil(CurrentMenu<MainMenu>, 30);
        // A second passes before each look, so an offer that opens only after the previous one was
        // dismissed is caught as well. The loop ends after the first second that leaves no popup.
        for (application.RunFor(1); Popup<>::current(); application.RunFor(1))
            Popup<>::current()->OnClickBack();  // offers, which he does not see as long as he learns
        // Marks the ten career steps as done before the default onboarding is switched on again.
        // The versus steps are left alone here, because the test of the lesson needs them open.
        auto& onboarding = UserDataManager::Get<Onboarding>();
        onboarding.data.career = {true, true, true, true, true, true, true, true, true, true};
        onboarding.Save();
        GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::Default);
    }

    /// Opens versus for a player who has raced in it so often.
    static void Unlock(int matches) {
        UserDataManager::Get<Career>().data.UpdateProgress(2, 1, 0, true);
        UserDataManager::Get<Career>().Save();
        // With 0 the coming match is the lesson; the tests of ordinary matches pass 1 by way of
        // SearchForTheFirstTime.
        UserDataManager::Get<Stats>().data.versusMatchesPlayed = matches;
        UserDataManager::Get<Stats>().Save();
        // Comes last, when both records already hold the new values.
        Hand::Find<MainMenuVersusButton>("Versus").InitState();
    }
    /// The player signs in as a guest on his way to the first search.
    static void Search() {
        Hand::Click("Versus");
        // The popup with the guest button comes only before the first search. Once he is signed
        // in, a click on Versus searches directly, which is why the later searches in these tests
        // do not go through here.
        RunUntil([] { return Popup<>::current(); });
        Hand::Click("Guest");
        RunUntil([] { return FindInScenes<VersusMatchmaker>(); });
    }
    // Marks all eight versus steps as done, so that no lesson gets in the way, and then searches.
    // It returns as soon as the matchmaker exists, so no opponent has to be found yet.
    void SearchForTheFirstTime() {
        UserDataManager::Get<Onboarding>().data.versus = {true, true, true, true, true, true, true, true};
        Unlock(1);
        Search();
    }

    /// Another one searches, too, until he has found the player. Gives the player's id.
    std::string FindPlayer(const TestClient& other) const {
        using ZarvoNet::API::Qrux::Versus::MatchmakeChallenge;
        const MatchmakeChallenge::Request search{
            .initialRequestTime = Utils::TimeUtil::ToServerMillis(application.clock.utcNow())};
        std::string player;
        // The condition itself asks the server, each time it is tested, and keeps the answer in
        // player; an empty id means that nobody has been found yet. The game runs on between the
        // questions, so the player's own search continues meanwhile.
        RunUntil([&] { return !(player = other.Ask<MatchmakeChallenge>(search).opponentUserId).empty(); }, 4);
        return player;
    }

    // A popup over the main menu does not count as home, so waiting for this also proves that
    // nothing is left to dismiss.
    static bool isAtHome() { return CurrentMenu<MainMenu>() && !Popup<>::current(); }
    // Null until the mode has its match and the track is loaded, so whoever gets a pointer may use
    // match at once. The tests ask anew after time has passed instead of keeping the pointer,
    // since the mode goes away with its scene.
    static VersusMode* race() {
        auto* mode = FindInScenes<VersusMode>();
        return mode && mode->match && mode->gameCore.isLoaded ? mode : nullptr;
    }
    static VersusEndRaceMenu* result() { return CurrentMenu<VersusEndRaceMenu>(); }

    // Must stay above server: members are built in the order of their declaration, and the
    // server's initialiser already uses the application's clock. On the way out the server goes
    // first.
    Application application;
    ServerInside server;
};

// Gives the live record, not a copy, so its contents change while the game runs. Whoever wants to
// keep a state has to copy it, as AMatchBeginsAndEndsOnAllDevices does.
Versus& record() {
    return UserDataManager::Get<Versus>().data;
}

}  // namespace

TEST(VersusFlow, AMatchFromTheMenuOverTheResultToTheNextOne) {
    const TemporaryFolder folder;
    Game game(folder);
    game.SearchForTheFirstTime();
    const double began = game.application.clock.unscaledTime;
    RunUntil([] { return Service<VersusLoadingScreen>().opponentAvatar->isActive(); }, 8);
    RunUntil([] { return Game::race(); }, 8);
    // Tighter than the two waits above, which would together let 16 seconds pass.
    EXPECT_LT(game.application.clock.unscaledTime - began, 12);

    // Held down through the first run, the replay and the restart until the match is over. That is
    // why the restarted race below gets going without another key press.
    Keys::Press(Key::Up);
    RunUntil([] { return Game::result(); }, 115);
    EXPECT_TRUE(Game::race()->match->challenge.finishTime);
    Hand::Click("Watch");
    RunUntil([] { return Game::race()->isWatchingReplay(); });
    RunUntil([] { return Game::result(); }, 100);
    // Whether there is another run depends on the time that is left, so this part is conditional.
    if (Game::race()->canRestart()) {
        Hand::Click("VersusEndRaceMenu/Restart");
        game.application.RunFor(3);
        EXPECT_TRUE(Game::race()->gameCore.hasRaceStarted);
    }
    // During a run there is no result menu, so result() is tested for null first. The button for a
    // new race shows up only when the match is settled, which can be long after the first result.
    RunUntil([] { return Game::result() && Game::result()->newRaceButton->object().isActive(); }, 300);
    Keys::Release(Key::Up);
    EXPECT_TRUE(record().currentChallengeId.empty());
    // It is 1 and not 2, although Unlock(1) had already put a 1 there before this match. The count
    // has to agree with the server's, which knows of one match, as
    // EveryMatchEndsWhateverThePlayerDoes checks at its end.
    EXPECT_EQ(UserDataManager::Get<Stats>().data.versusMatchesPlayed, 1);

    // The replay can still be watched after the match is over, and this time a button on the
    // controller breaks it off. The button is let go only when the result is back.
    Hand::Click("VersusEndRaceMenu/Watch");
    RunUntil([] { return Game::race()->isWatchingReplay(); });
    Controllers::Move(ControllerPart::EastButton, 1);
    RunUntil([] { return Game::result(); });
    Controllers::Move(ControllerPart::EastButton, 0);
    // Compares opposite corners, so Watch has to lie wholly to the right of Menu, without overlap.
    EXPECT_GT(Hand::Find<Rectangle>("VersusEndRaceMenu/Watch").worldCorners()[0].x,
              Hand::Find<Rectangle>("VersusEndRaceMenu/Menu").worldCorners()[2].x);

    // Not each match brings a bag. If there is one, it blocks the next race until the player has
    // decided about it; here he discards it and confirms that in a second popup.
    if (Game::result()->bagPanel->isActive()) {
        EXPECT_TRUE(UserDataManager::Get<LootBoxInfo>().data.temporaryLootBox);
        EXPECT_FALSE(Game::result()->newRaceButton->isInteractable);
        Hand::Click("Claim");
        game.application.RunFor(1);
        Hand::Click("New/Contents/Discard");
        game.application.RunFor(1);
        Hand::Click("AlertPopup/Panel/Yes");
        RunUntil([] { return !Popup<>::current(); });
    }
    Hand::Click("NewRace");
    // The small used time tells the new match from the old one, whose race may still be there just
    // after the click.
    RunUntil([] { return Game::race() && Game::race()->match->clock.used() < 3; }, 20);
    Game::race()->ExitToMenu();
    RunUntil(Game::isAtHome);
    EXPECT_FALSE(FindInScenes<GameMode>());
}

TEST(VersusFlow, AMatchBeginsWhenTheOtherPlayerIsReadyToo) {
    using namespace ZarvoNet::API::Qrux::Versus;
    const TemporaryFolder folder;
    Game game(folder);
    const TestClient other = TestClient(game.server.operations).SignIn();
    game.SearchForTheFirstTime();
    const std::string player = game.FindPlayer(other);
    game.application.RunFor(8);
    // Eight seconds are as much as the wait for the race gets below. The opponent has been found
    // by now, but has not started, so there must be no race yet.
    EXPECT_FALSE(Game::race());
    // Seen from the other player, the opponent's challenge is the one of the player in the game.
    // Its id therefore has to turn up as the race's own challenge.
    const std::string match = other.Ask<StartChallenge>({player}).opponentChallenge->id;
    RunUntil([] { return Game::race(); }, 8);
    EXPECT_EQ(Game::race()->match->challenge.id, match);
}

TEST(VersusFlow, TheOtherPlayerWaitsForTheLastRunHoweverLongTheLoadingTook) {
    using namespace ZarvoNet::API::Qrux::Versus;
    const TemporaryFolder folder;
    Game game(folder);
    const TestClient other = TestClient(game.server.operations).SignIn();
    game.SearchForTheFirstTime();
    const std::string player = game.FindPlayer(other);
    RunUntil([&] { return other.Ask<StartChallenge>({player}).isReady(); }, 4);
    // The premise of the test: the match is already on record, but its race is not loaded. Only
    // then does the jump of the clock fall into the loading.
    ASSERT_FALSE(Game::race() || record().currentChallengeId.empty());
    game.application.clock.Advance(60);  // an old disk
    RunUntil([] { return Game::race() && Game::race()->match->clock.left() < 3; }, 130);
    // The ids are in the order of the other player: his own challenge is the opponent's in the
    // player's record, so it comes first.
    const auto waiting =
        other.Ask<FinishChallenge>({record().currentOpponentChallengeId, record().currentChallengeId});
    // Asked with less than 3 seconds left, the server must still grant more than the longest last
    // run, or a run begun at the last moment would come too late.
    EXPECT_GT(waiting.secondsToFinishLastRace, VersusMatch::longestLastRun);
}

TEST(VersusFlow, AKilledGameGoesOnWithTheTimeThatIsLeft) {
    const TemporaryFolder folder;
    std::string match;
    {
        // The block destroys the game in the middle of the race, without a way out through the
        // menu. The next Game gets the same folder and so finds what this one has saved.
        Game game(folder);
        game.SearchForTheFirstTime();
        RunUntil([] { return Game::race() && Game::race()->match->clock.used() > 1; }, 20);
        game.application.RunFor(10);
        match = record().currentChallengeId;
    }
    // The 60 seconds count from the start of the first game, so the time that one spent on
    // booting, searching and racing is part of them.
    Game game(folder, 60);
    EXPECT_EQ(record().currentChallengeId, match);
    Hand::Click("Versus");
    RunUntil([] { return Game::race(); }, 20);
    // Allows 60 to 90 seconds, since it varies how long the first game took to reach its race.
    EXPECT_NEAR(Game::race()->timeLeft(), 75, 15);
    game.application.RunFor(4);
    EXPECT_TRUE(Game::race()->match->opponentChallenge.finishTime);
    Game::race()->ExitToMenu();
    RunUntil(Game::isAtHome);
    // Longer than the 90 seconds that may be left at most, so the match runs out while the player
    // is in the menu. It has to be closed there, too.
    game.application.RunFor(120);
    EXPECT_TRUE(record().currentChallengeId.empty());
}

TEST(VersusFlow, ASearchThatEndsWithoutARaceLeadsBack) {
    const TemporaryFolder folder;
    Game game(folder);
    game.SearchForTheFirstTime();
    game.application.RunFor(2);
    Hand::Click("VersusLoadingScreen/Cancel");
    RunUntil([] { return Game::isAtHome() && !FindInScenes<VersusMatchmaker>(); });
    Service<Chooser>().Begin();
    DailyGoalsMenu::Open();
    game.application.RunFor(1);
    // Following the daily goal has to close the goals menu, highlight the button on the main menu
    // and move the choice of the controller or keyboard to it.
    News<DailyGoalFollowed>()({"versus"});
    RunUntil(Game::isAtHome);
    EXPECT_TRUE(Hand::Find<MainMenuVersusButton>("Versus").highlight->isActive());
    game.application.RunFor(1);
    EXPECT_EQ(Service<Chooser>().chosen(), &Hand::Find<Button>("MainMenu/Versus"));
    // The faults are shares of the requests, so 1 refuses each of them. The search then ends in a
    // popup and must leave neither the loading screen nor a match that blocks the next search.
    game.server.faults.refused = 1;
    Hand::Click("Versus");
    RunUntil([] { return Popup<>::current(); });
    EXPECT_FALSE(Service<VersusLoadingScreen>().object().isActive());
    Popup<>::current()->Close();
    RunUntil(Game::isAtHome);
    EXPECT_TRUE(Hand::Find<MainMenuVersusButton>("Versus").canPlayNewRace());

    // A bag that comes meanwhile waits until he is back.
    game.server.faults = {};
    Hand::Click("Versus");
    game.application.RunFor(0.5);
    LootBoxManager::ReceiveTemporaryLootBox(LootBoxManager::allLootBoxes().begin()->second);
    game.application.RunFor(2);
    EXPECT_FALSE(Popup<>::current());
    Hand::Click("VersusLoadingScreen/Cancel");
    RunUntil([] { return Popup<>::current(); });
}

TEST(VersusFlow, WhoeverStandsAtTheGateUntilTheEndCanLeaveTheNextSearch) {
    const TemporaryFolder folder;
    Game game(folder);
    game.SearchForTheFirstTime();
    // No key is pressed from here on, so the race is never started and the match ends by its time
    // alone.
    RunUntil([] { return Game::race(); }, 20);
    RunUntil([] { return Game::result() && Game::result()->newRaceButton->object().isActive(); }, 300);
    Hand::Click("NewRace");
    game.application.RunFor(0.5);
    Hand::Click("VersusLoadingScreen/Cancel");
    RunUntil(Game::isAtHome);
    // Long enough for a search that went on in secret to open its race after all.
    game.application.RunFor(15);
    EXPECT_FALSE(FindInScenes<GameMode>());
}

TEST(VersusFlow, WhoeverStandsOnTheTrackWhenTheTimeIsOverComesToTheResult) {
    const TemporaryFolder folder;
    Game game(folder);
    game.SearchForTheFirstTime();
    RunUntil([] { return Game::race(); }, 20);
    Keys::Press(Key::Up);
    // The run has to be under way before he brakes; otherwise this would be the test above once
    // more.
    RunUntil([] { return Game::race()->gameCore.hasRaceStarted; });
    Keys::Release(Key::Up);
    Keys::Press(Key::Down);
    RunUntil([] { return Game::result(); }, 130);
    Keys::Release(Key::Down);
    // The result comes at the moment when the time is over, while the button for a new race may
    // follow later, once the match is settled.
    EXPECT_EQ(Game::race()->match->clock.left(), 0);
    RunUntil([] { return Game::result()->newRaceButton->object().isActive(); }, 100);
}

// Whatever the server answers, and whether it does: there is a race, or the player is back and knows why.
// QRUX_MATCHES sets how many searches there are.
TEST(VersusFlow, EverySearchEndsHoweverBadTheConnectionIs) {
    const TemporaryFolder folder;
    Game game(folder);
    game.SearchForTheFirstTime();
    // Set only after the first search has begun, so that the sign-in still has a good connection.
    game.server.faults = {
        .unreachable = 0.1, .lost = 0.05, .twice = 0.1, .refused = 0.15, .broken = 0.1, .longestDelay = 1};
    // Looks the button up at each call, as the main menu may have been loaded anew since the last
    // one.
    const auto button = [] { return &Hand::Find<MainMenuVersusButton>("Versus"); };
    const char* wanted = std::getenv("QRUX_MATCHES");
    int races = 0;
    // Each round judges the search that was begun before it, the first one by
    // SearchForTheFirstTime. The search begun at the end of the last round is not waited for.
    for (int i = wanted ? std::atoi(wanted) : 4; i > 0; --i) {
        RunUntil([] { return !FindInScenes<VersusMatchmaker>(); }, 120);
        if (Game::race()) {
            ++races;
            Game::race()->ExitToMenu();
        }
        RunUntil([] { return CurrentMenu<MainMenu>() && !FindInScenes<GameMode>(); });
        while (Popup<>::current()) {
            Popup<>::current()->Close();
            game.application.RunFor(0.5);
        }
        // A race that he has left still counts as his match and blocks a new one. Giving up needs
        // the server as well, so he tries again until an attempt gets through, 60 times at most.
        for (int waits = 0; !button()->canPlayNewRace() && waits < 60; ++waits) {
            game.server.Pass(10, 0.25);
            button()->OnClickForfeit();
            game.application.RunFor(0.5);
            if (Popup<>::current()) Hand::Click("Panel/Yes");
        }
        ASSERT_TRUE(button()->canPlayNewRace());
        Hand::Click("Versus");
    }
    // Without this the test would also pass if all searches failed.
    EXPECT_GT(races, 0);
}

// He rides, watches, leaves, resumes and gives up as he likes, with a bad connection: each match is booked
// once. QRUX_MATCHES sets how many there are.
TEST(VersusFlow, EveryMatchEndsWhateverThePlayerDoes) {
    const TemporaryFolder folder;
    Game game(folder);
    game.SearchForTheFirstTime();
    game.server.faults = {
        .unreachable = 0.05, .lost = 0.03, .twice = 0.1, .refused = 0.03, .broken = 0.03, .longestDelay = 1};
    // The fixed seed gives the same sequence of choices in each run.
    Random random(7);
    const char* wanted = std::getenv("QRUX_MATCHES");
    const int matches = wanted ? std::atoi(wanted) : 1;
    const Application& application = game.application;
    // The upper bound of Int is exclusive, so the index stays within the list. A control that is
    // named twice is chosen twice as often, such as Versus on the main menu, with two chances in
    // three.
    const auto clickSomething = [&](std::initializer_list<std::string_view> controls) {
        const std::string_view control = controls.begin()[random.Int(0, static_cast<int>(controls.size()))];
        try {
            Hand::Click(control);
        } catch (const std::runtime_error&) {
            // It is not there now, or something lies over it.
        }
    };
    double began = application.clock.unscaledTime;
    int booked = 0;
    std::string last;
    while (booked < matches) {
        // The hour is meant for a single match, because began is set again whenever one is booked.
        ASSERT_LT(application.clock.unscaledTime - began, 3600) << booked << " matches have ended";
        // A match has ended when there was an id at the last look and there is none now. With last
        // \"a\" and an empty id it is counted once; the next look finds last empty and does not
        // count it again.
        if (record().currentChallengeId.empty() && !last.empty()) {
            ++booked;
            began = application.clock.unscaledTime;
        }
        last = record().currentChallengeId;
        // Rolls 0 to 5, so he accelerates in five of six rounds and lets go in the sixth.
        random.Int(0, 6) ? Keys::Press(Key::Up) : Keys::Release(Key::Up);
        if (Popup<>::current())
            clickSomething(
                {"New/Contents/Discard", "Panel/Yes", "Panel/No", "Panel/Ok", "Panel/Resume", "Close"});
        else if (Game::result())
            clickSomething(
                {"VersusEndRaceMenu/Restart", "Watch", "Claim", "NewRace", "VersusEndRaceMenu/Menu"});
        else if (Game::isAtHome())
            clickSomething({"MainMenu/Versus", "MainMenu/Versus", "Versus/Forfeit"});
        else if (random.Int(0, 8) == 0)
            clickSomething({"HUDGame/Restart", "HUDGame/Pause", "Menu"});
        game.application.RunFor(random.Int(1, 12));
    }
    Keys::Release(Key::Up);
    const std::string userId = Service<ZarvoNet::GlobalSettings>().credential->userId;
    // Reads the server's own storage, past the bad connection, so the comparison rests on what was
    // really booked there.
    const auto standing = game.server.storage.Read(
        [&](BackEnd::Database& database) { return BackEnd::Leagues::Find(database, userId); });
    EXPECT_EQ(UserDataManager::Get<Stats>().data.versusMatchesPlayed, standing.matches);
}

TEST(VersusFlow, AMatchBeginsAndEndsOnAllDevices) {
    const TemporaryFolder folder;
    Game game(folder);
    game.SearchForTheFirstTime();
    RunUntil([] { return Game::race(); }, 20);
    Game::race()->ExitToMenu();
    RunUntil(Game::isAtHome);
    // Writes all fields of the versus record to the server as another device would, past the
    // game's own record. The wait is one second longer than the sync interval, so that a sync
    // falls into it.
    const auto saveElsewhere = [&](const Versus& versus) {
        const int64_t now = Utils::TimeUtil::ToServerMillis(game.application.clock.utcNow());
        ZarvoNet::API::Qrux::SetUserData::Request request;
        for (const ZarvoNet::UserDataField& field :
             ZarvoNet::UserDataField::Of(UserDataManager::Get<Versus>().type))
            request.fields.push_back({.id = field.id(), .value = field.ToJson(&versus), .timestamp = now});
        ZarvoNet::API::Qrux::SetUserData::SendRequest(game.application.helper(), request);
        game.application.RunFor(ZarvoNet::UserRecord::syncIntervalSeconds + 1);
    };
    // A copy, because the record itself is about to be emptied.
    const Versus underWay = record();
    saveElsewhere({});
    UserDataManager::LoadAll(game.application.helper());
    RunUntil([] { return Hand::Find<MainMenuVersusButton>("Versus").canPlayNewRace(); });
    EXPECT_FALSE(record().currentChallenge);

    // The match is under way again according to the server, which is away just when he clicks. The
    // game has to hold out and then resume this match instead of looking for a new one.
    saveElsewhere(underWay);
    game.server.isDown = true;
    Hand::Click("Versus");
    game.application.RunFor(5);
    game.server.isDown = false;
    RunUntil([] { return Game::race(); }, 20);
    EXPECT_EQ(Game::race()->match->challenge.id, underWay.currentChallengeId);
}

TEST(VersusFlow, ALessonOnAnotherDeviceIsNotRepeated) {
    const TemporaryFolder folder;
    Game game(folder);
    Game::Unlock(0);
    Game::Search();
    game.application.RunFor(1);
    Hand::Click("VersusLoadingScreen/Cancel");
    RunUntil(Game::isAtHome);
    game.application.RunFor(25);
    const int64_t now = Utils::TimeUtil::ToServerMillis(game.application.clock.utcNow());
    ZarvoNet::API::Qrux::SetUserData::SendRequest(
        game.application.helper(), {{{.id = "Stats+versusMatchesPlayed", .value = "1", .timestamp = now}}});
    game.application.RunFor(1);
    // Makes sure that the game still holds the old count. The search itself has to find out that
    // the lesson was done elsewhere.
    ASSERT_FALSE(UserDataManager::Get<Stats>().data.isVersusTutorialCompleted());
    Hand::Click("Versus");
    RunUntil([] { return Game::race(); }, 30);
    EXPECT_FALSE(Game::race()->isOnboardingRace);
}

TEST(VersusFlow, TheFirstMatchIsALessonAndItsBagOpensAtOnce) {
    const TemporaryFolder folder;
    Game game(folder);
    Game::Unlock(0);
    // A reference into the live record, so the checks further down see each step as soon as it is
    // marked.
    const auto& steps = UserDataManager::Get<Onboarding>().data.versus;
    const double began = game.application.clock.unscaledTime;
    Game::Search();
    RunUntil([] { return Game::race(); });
    // The lesson takes its time before the race, unlike an ordinary match, which has to be there
    // within 12 seconds.
    EXPECT_GT(game.application.clock.unscaledTime - began, 10);
    EXPECT_LE(Game::race()->timeLeft(), 60);
    EXPECT_EQ(Game::race()->pauseExitAction(), GameMode::PauseExitAction::None);

    Keys::Press(Key::Up);
    RunUntil([] { return Game::result(); }, 60);
    EXPECT_TRUE(steps.hasFinishedFirstRun);
    game.application.RunFor(1);
    // Going back must do nothing in the lesson, just as the pause offers no exit: the player stays
    // until the match is settled.
    Game::result()->OnBack();
    EXPECT_FALSE(Game::result()->closeButton->isActive());
    RunUntil([] { return Game::result()->newRaceButton->object().isActive(); }, 90);
    Keys::Release(Key::Up);
    EXPECT_TRUE(steps.hasFinishedFirstRace);
    EXPECT_TRUE(UserDataManager::Get<Stats>().data.isVersusTutorialCompleted());
    ASSERT_TRUE(Game::result()->bagPanel->isActive());

    Hand::Click("Claim");
    game.application.RunFor(1);
    // Read before the click on the message, which has to bring exactly 100.
    const int64_t before = Service<ZarvoNet::Qrux::Wallet>().hardAmount();
    Hand::Click("Next/Button");
    game.application.RunFor(1);
    EXPECT_EQ(Service<ZarvoNet::Qrux::Wallet>().hardAmount(), before + 100);
    Hand::Click("New/Contents/Open");
    game.application.RunFor(1);
    EXPECT_FALSE(UserDataManager::Get<LootBoxInfo>().data.temporaryLootBox);

    game.application.RunFor(2);
    // Turns over all cards, since the claim button is clicked only after that.
    ForEachInScenes<LootBoxRewardPopupReward>(
        [](const LootBoxRewardPopupReward& card) { Hand::Click(*card.back); });
    EXPECT_TRUE(steps.hasShownLootBoxRewardPopupMessage);
    game.application.RunFor(1);
    Hand::Click("LootBoxRewardPopup/Claim");
    game.application.RunFor(1);
    EXPECT_TRUE(steps.hasShownClaimRewardMessage);
}
