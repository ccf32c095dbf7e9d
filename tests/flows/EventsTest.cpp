/*
 * Plays through the racing events against a server in the same process, from the list of events to
 * races, boards and prizes. StartServer() comes first, because Start() takes the address and the
 * owner's password from it; OpenCup(), StartRace() and the others then go on from the screen that
 * the step before has left. The server's folder and the account outlast a restart, so a test can
 * move the clock or change the device and still meet the same player. Answers come later than the
 * clicks, which is why RunUntil() stands between the steps.
 */
#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Service.h"
#include "engine/input/Keys.h"
#include "engine/net/WebRequest.h"
#include "engine/ui/Chooser.h"
#include "engine/ui/Text.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/UserNation.h"
#include "game/backend/api/Accounts.h"
#include "game/backend/api/Highscores.h"
#include "game/backend/records/Onboarding.h"
#include "game/backend/records/Profile.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/RaceEvents.h"
#include "game/events/EventEndRaceMenu.h"
#include "game/events/EventLeaderboardMenu.h"
#include "game/events/EventPrizesMenu.h"
#include "game/events/EventTracksMenu.h"
#include "game/events/EventsMenu.h"
#include "game/firststeps/Overlay.h"
#include "game/foundation/TimeUtil.h"
#include "game/hub/MainMenu.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/menus/LoadingScreen.h"
#include "game/menus/Popup.h"
#include "game/menus/boards/BoardRow.h"
#include "game/race/HUD.h"
#include "game/race/HUDGame.h"
#include "game/race/HUDVersus.h"
#include "game/services/GameABTests.h"
#include "game/shell/EntryPoint.h"
#include "game/simulation/HighscoreManager.h"
#include "server/Board.h"
#include "server/Server.h"
#include "server/Storage.h"
#include "tests/TemporaryFolder.h"
#include "tests/flows/CurrentMenu.h"
#include "tests/flows/Hand.h"
#include "tests/flows/RunUntil.h"
#include "tests/server/TestClient.h"

#include <algorithm>

using namespace Engine;
using ZarvoNet::Credential;
using ZarvoNet::GlobalSettings;
using ZarvoNet::Qrux::Wallet;
using ZarvoNet::Qrux::UserData::Profile;
using ZarvoNet::Qrux::UserData::RaceEvents;

namespace {

/// A cup of two tracks has begun, of which the second one is the easiest of all. It ends six days later.
const DateTime theCup = DateTime::FromDate(2026, 7, 10);

/// One player with several devices, and a server whose clock is set by hand.
class EventsFlow : public testing::Test {
protected:
    // The old server goes first, because the new one takes the same folder and port. The first
    // start asks for port 0 and reads the chosen one from behind the last colon of the address, so
    // an application that is still running finds later servers where it found the first.
    void StartServer(const DateTime& now) {
        server.reset();
        server.emplace(
            BackEnd::Server::Options{.dataFolder = folder.path / "server", .port = port, .now = now});
        port = std::stoi(server->url().substr(server->url().rfind(':') + 1));
    }
    /// Opens the list of events on a device.
    void Start(const char* device) {
        // Each device is a folder of its own, so a new name starts without local data but with the
        // same account.
        application.reset();
        application.emplace(Application::Options{.dataFolder = folder.path / device});
        Service<GlobalSettings>().serverUrl = server->url();
        Service<GlobalSettings>().ownerPassword = server->ownerPassword();
        Service<GlobalSettings>().credential = account;
        // Set before the entry point runs, so that neither the terms nor the first steps stand
        // before the main menu.
        application->preferences.SetInt("AgreedToTOS", 1);
        GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::NoOnboarding);
        SceneObject::Create("EntryPoint").Add<EntryPoint>();
        RunUntil(CurrentMenu<MainMenu>, patience);
        if (!account) SignUp();
        for (; Popup<>::current(); application->RunFor(1)) Popup<>::current()->OnClickBack();  // offers
        Hand::Click("Events");
        RunUntil(
            [] { return CurrentMenu<EventsMenu>() && CurrentMenu<EventsMenu>()->eventScreen->isActive(); });
    }
    void SignUp() {
        const auto login = ZarvoNet::API::LoginGuest::SendRequest(application->helper(), {});
        RunUntil([&] { return login.isResolved(); });
        // One assignment fills both the settings of the running application and the account that
        // later devices start with. findOwnRow() knows the player by this name.
        account = Service<GlobalSettings>().credential = {
            .userId = login.value().userId, .username = "Mara", .password = login.value().password};
        auto& profile = UserDataManager::Get<Profile>();
        profile.data.SetNation(ZarvoNet::Qrux::UserNation::GetNation("SE"));
        profile.Save();
    }
    /// The card of the event that began last, or of the one that ended last.
    static EventCard& FindCard(bool isOver) {
        // Of those that fit, the one with the latest start wins. The list must hold at least one,
        // since a reference is returned.
        EventCard* found = nullptr;
        ForEachInScenes<EventCard>([&](EventCard& card) {
            const RaceEvent& event = card.raceEvent();
            const bool fits = event.HasEnded(Utils::TimeUtil::serverTime()) == isOver && event.hasPrizes() &&
                              card.openButton->isInteractable;
            if (fits && (!found || found->raceEvent().startDate < event.startDate)) found = &card;
        });
        return *found;
    }
    /// Clicks on one of several things that have the same name.
    static void Click(Component& component) {
        // Hand looks for names, so this one thing gets a name of its own for the click. It is
        // renamed afterwards, so that the next call finds a single "Wanted" again.
        component.object().name = "Wanted";
        Hand::Click("Wanted");
        component.object().name = "Clicked";
    }

    /// Opens the cup that is under way.
    void OpenCup() {
        Click(FindCard(false));
        RunUntil(areTracksOpen);
    }
    static EventTracksMenu* tracks() { return CurrentMenu<EventTracksMenu>(); }
    static bool areTracksOpen() { return tracks() && tracks()->trackScreen->isActive(); }
    static EventTrackCard& card(size_t track) {
        return *tracks()->cards->children()[track]->Find<EventTrackCard>();
    }
    /// Opens a board of the cup where 200 riders have times, and the player has one of 169.5 seconds.
    void OpenCrowdedBoard(int (*timeOf)(int rider)) {
        StartServer(theCup);
        Start("phone");
        // The storage is written while no server runs on it, and after Start() has made the
        // account whose time is added. The application stays open meanwhile and meets the next
        // server on the same port.
        server.reset();
        BackEnd::Storage(folder.path / "server/server.sqlite").Change([&](BackEnd::Database& database) {
            BackEnd::Board board(database, "event5898|zone1-01");
            for (int i = 0; i < 200; ++i) {
                const std::string rider = "rider" + std::to_string(i);
                database.Run("INSERT INTO users (id, username) VALUES (?, ?)", rider, rider);
                board.SetTime(rider, timeOf(i), {});
            }
            board.SetTime(account->userId, 169.5, {});
        });
        StartServer(theCup);
        OpenCup();
        card(1).OnClickLeaderboard();
        RunUntil(findOwnRow);
    }
    static BoardRow* findOwnRow() {
        BoardRow* own = nullptr;
        // Null while his row is not shown, which makes this a condition for RunUntil() as well.
        ForEachInScenes<BoardRow>([&](BoardRow& row) { own = row.username->text == "Mara" ? &row : own; });
        return own;
    }
    static EventMode* race() { return FindInScenes<EventMode>(); }
    static bool isCovered() { return Service<LoadingScreen>().object().isActive(); }
    void StartRace(size_t track) {
        Click(*card(track).raceButton->raceButton->Find<Button>());
        // Waits for both the race and the end of the loading screen, so that the next keys and
        // clicks meet the race.
        RunUntil([] { return race() && !isCovered(); }, patience);
    }

    // Destroyed from the last to the first: the application goes before the server it talks to,
    // and the folder outlasts both.
    const TemporaryFolder folder;
    int port = 0;  // always the same one, once it has been chosen
    std::optional<BackEnd::Server> server;
    std::optional<Application> application;
    std::optional<Credential> account;
};

}  // namespace

TEST_F(EventsFlow, ABestTimeReachesTheBoardAndItsPrizeIsPaidOnce) {
    StartServer(theCup);
    Start("phone");
    const auto& pastCards = CurrentMenu<EventsMenu>()->pastCards->children();
    EXPECT_TRUE(std::ranges::is_sorted(pastCards, std::greater(), [](const auto& past) {
        return past->template Find<EventCard>()->raceEvent().endDate;
    }));
    OpenCup();
    ASSERT_EQ(tracks()->cards->children().size(), 2u);
    EXPECT_EQ(card(1).raceButton->countLabel->text, "3");
    EXPECT_EQ(card(1).globalPercentLabel->text, "-");

    StartRace(1);
    // At last he rides as he did before, and waits for no new place.
    for (const auto& [rest, isBetter] : {std::pair(1.0, true), {0.2, true}, {0.2, false}}) {
        // Up is held for two seconds, let go for `rest` and held again to the finish. A rest of
        // 0.2 seconds beats one of 1.0, and the same again is no better time.
        Keys::Press(Key::Up);
        application->RunFor(2);
        Keys::Release(Key::Up);
        application->RunFor(rest);
        Keys::Press(Key::Up);
        RunUntil(CurrentMenu<EventEndRaceMenu>, patience);
        Keys::Release(Key::Up);
        const auto* result = CurrentMenu<EventEndRaceMenu>();
        EXPECT_EQ(result->newRankNode->isActive(), isBetter);
        if (!isBetter) break;
        // The place comes from the server, so the time has got there before the next ride begins.
        RunUntil([&] { return result->newGlobalRankLabel->text == "#1 of 1"; });
        Hand::Click("Restart");
    }
    // A time on the other track makes a place among all.
    const auto boards = race()->raceEvent().GetAllTrackBoardIds();
    Replay run = MakeRun(80, race()->raceEvent().tracks[0]);
    run.header.finishTime -= 0.00005f;  // his clock differs by a hair from what the server measures
    ZarvoNet::HighscoreManager::AddHighscore(
        {.highscore = {{run.header.finishTime}, boards[0]},
         .boardSettings = ZarvoNet::HighscoreManager::BoardSettings::AllBoards,
         .overallId = race()->raceEvent().GetOverallBoardId(),
         .overallSumIds = boards},
        &run);
    // Nothing may be left to send, or the overall place that is checked below could still be
    // missing.
    RunUntil([&] { return !ZarvoNet::HighscoreManager::HasUnsyncedScore(boards[0]); });

    // Says no to the popup that comes up on leaving, then waits until the race and the loading
    // screen over the tracks are gone.
    const auto leave = [] {
        RunUntil([] { return Popup<>::current(); });
        Hand::Click("Panel/No");
        RunUntil([] { return !race() && areTracksOpen() && !isCovered(); });
    };
    Hand::Click("End");
    leave();
    // Three rides have taken one session of the three, as a restart takes none.
    EXPECT_EQ(card(1).raceButton->countLabel->text, "2");
    EXPECT_EQ(card(1).globalPercentLabel->text, "#1");

    // Nobody is faster, so he meets himself.
    StartRace(1);
    EXPECT_EQ(HUD::game().versus->opponentName->text, "Your ghost");
    race()->ExitToMenu();
    leave();

    // A friend rides alike, and is level with him.
    using namespace ZarvoNet::API::Qrux;
    const TestClient twin = TestClient(*server).SignIn();
    // The same run is sent under another account. Its time is 80, his was sent as about 79.99995,
    // and both must still be first.
    twin.Upload<SetHighscore>({.boardIds = {boards[0]}, .time = 80},
                              twin.Send<GetHighscoreBlob>({boards[0], account->userId}));
    card(0).OnClickLeaderboard();
    const auto board = CurrentMenu<EventLeaderboardMenu>;
    RunUntil([&] { return board() && board()->scroller->list->rows->CellViewAt(0); });
    EXPECT_EQ(board()->tabs[1]->rank().rank, 1);
    EXPECT_EQ(Hand::Find<Text>("Body/Name").text, "Mara");
    int winners = 0;
    ForEachInScenes<BoardRow>([&](const BoardRow& row) {
        winners += row.medal->texture == Resources::Load<Texture>("Icons/medal-gold");
    });
    EXPECT_EQ(winners, 2);

    // Eight days after the start, when the cup of six days is over, with the same data on the
    // server.
    StartServer(DateTime::FromDate(2026, 7, 18));
    for (const char* device : {"phone", "tablet"}) {
        SCOPED_TRACE(device);
        const bool isFirst = device == std::string_view("phone");
        Start(device);
        EventCard& past = FindCard(true);
        RunUntil([&] { return past.unclaimedPrizesTag->isActiveItself() == isFirst; });
        if (isFirst) {
            application->RunFor(2);
            // Corner 0 gives the left edge and corner 2 the right one: after two seconds the card
            // must lie within the width of the row.
            const auto place = past.object().Find<Rectangle>()->worldCorners();
            const auto row = CurrentMenu<EventsMenu>()->row->object().Find<Rectangle>()->worldCorners();
            EXPECT_GE(place[0].x, row[0].x);
            EXPECT_LE(place[2].x, row[2].x);
        }
        // Also when the second device has not heard of it yet.
        const int64_t id = past.raceEvent().id;
        // Without this note the tablet offers the prize again. The claim goes through there too,
        // but the wallet must not grow, which shows that the prize is paid once for the account
        // and not for each device.
        UserDataManager::Get<RaceEvents>().data.claimedEventPrizes.erase(id);
        EventPrizesMenu::Open()->Init(std::make_shared<RaceEvent>(past.raceEvent()));
        const auto& claim = CurrentMenu<EventPrizesMenu>()->claimPrizesNode;
        RunUntil([&] { return claim->isActive(); });
        const int64_t before = Service<Wallet>().hardAmount();
        Hand::Click("Claim");
        RunUntil([&] { return !claim->isActive(); });
        EXPECT_EQ(Service<Wallet>().hardAmount() > before, isFirst);
        EXPECT_TRUE(UserDataManager::Get<RaceEvents>().data.HasClaimedPrizes(id));
        application->RunFor(15);  // until the server knows all
    }
}

TEST_F(EventsFlow, APlaceComesWhenTheServerIsBack) {
    StartServer(theCup);
    Start("phone");
    OpenCup();
    StartRace(1);
    // The server goes in the middle of the race, so the time cannot be sent and the place stays
    // "-".
    server.reset();
    Keys::Press(Key::Up);
    RunUntil(CurrentMenu<EventEndRaceMenu>, patience);
    Keys::Release(Key::Up);
    // A reference to the label's own text, so the conditions below see each change while the menu
    // stays open.
    const auto& place = CurrentMenu<EventEndRaceMenu>()->newGlobalRankLabel->text;
    RunUntil([&] { return place == "-"; });
    StartServer(theCup);
    RunUntil([&] { return place == "#1 of 1"; });
}

TEST_F(EventsFlow, WhoeverIsFarBehindSeesThoseAroundHim) {
    OpenCrowdedBoard([](int rider) { return 20 + rider; });
    // Times run from 20 to 219 seconds. Those of rider0 to rider149 are below 169.5, which makes
    // 150 faster riders and place 151.
    EXPECT_EQ(findOwnRow()->position->text, "151");
    EXPECT_EQ(CurrentMenu<EventLeaderboardMenu>()->tabs[0]->rank().rank, 151);
    Hand::Click("Top");
    RunUntil([] { return Hand::Find<Text>("Body/Name").text == "rider0"; });
    EXPECT_EQ(findOwnRow(), nullptr);
    Hand::Click("Mine");
    RunUntil(findOwnRow);
    // Nobody's run is there to race against, so no session is used up.
    Hand::Click("Body/Versus");
    RunUntil([] { return dynamic_cast<GenericErrorPopup*>(Popup<>::current()) && !isCovered(); });
    Popup<>::current()->Close();
    application->RunFor(1);
    Menu<>::current()->Close();
    RunUntil(areTracksOpen);
    EXPECT_EQ(card(1).raceButton->countLabel->text, "3");
}

// The first hundred rows hold the leader's time alone.
TEST_F(EventsFlow, WhoeverIsBehindManyWhoAreLevelSeesHisPlace) {
    OpenCrowdedBoard([](int rider) { return rider < 120 ? 20 : rider; });
    // Riders 0 to 119 share 20 seconds and count as one place; riders 120 to 169 have 50 different
    // times below 169.5. So 1 + 50 places come before him, and his is the 52nd.
    EXPECT_EQ(findOwnRow()->position->text, "52");
    EXPECT_EQ(CurrentMenu<EventLeaderboardMenu>()->tabs[0]->rank().rank, 52);
}

TEST_F(EventsFlow, WhoComesBackFromAnEventGoesOnThere) {
    StartServer(theCup);
    Start("phone");
    Service<Chooser>().Begin();
    FindCard(true).OnClickOpen();
    RunUntil(areTracksOpen);
    Menu<>::current()->Close();
    RunUntil([] { return CurrentMenu<EventsMenu>() && CurrentMenu<EventsMenu>()->eventScreen->isActive(); });
    EXPECT_EQ(Service<Chooser>().chosen(), &*FindCard(true).openButton);
}

TEST_F(EventsFlow, ANewPlayerIsLedToTheJamThatIsOn) {
    using Onboarding::Overlay;
    StartServer(theCup);
    Start("phone");
    Menu<>::current()->Close();
    application->RunFor(1);
    // Start() has switched the first steps off to reach the list. They are switched on here,
    // outside it, so that opening the list again begins them.
    GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::Verbose);
    Hand::Click("Events");
    RunUntil([] { return FindService<Overlay>(); });
    Hand::Click(*Service<Overlay>().target());
    RunUntil(areTracksOpen);
    EXPECT_FALSE(FindService<Overlay>());
    const auto& steps = UserDataManager::Get<ZarvoNet::Qrux::UserData::Onboarding>().data.events;
    EXPECT_TRUE(steps.hasEnteredJamEvent);
}

TEST_F(EventsFlow, NewSessionsComeWhileThePlayerWaits) {
    StartServer(theCup);
    Start("phone");
    OpenCup();
    StartServer(theCup + TimeSpan::Days(1));
    // Server and device move on by the same day while the screen stays open.
    application->clock.Advance(TimeSpan::Days(1).totalSeconds());
    RunUntil([] { return card(0).raceButton->countLabel->text == "6"; });
}

TEST_F(EventsFlow, TheEndOfAnEventLeadsToItsResults) {
    // Half a minute is left: enough to get into the race, and over well within the 60 seconds that
    // are waited for the popup.
    StartServer(theCup + TimeSpan::Days(6) + TimeSpan::Hours(6) - TimeSpan::Seconds(30));
    Start("phone");
    OpenCup();
    StartRace(1);
    // He rides for a second and stops, so the event ends before he has a time, and the results
    // show no rank.
    Keys::Press(Key::Up);
    application->RunFor(1);
    Keys::Release(Key::Up);
    RunUntil([] { return Popup<>::current(); }, 60);
    Hand::Click("Ok");
    RunUntil([] { return !race() && CurrentMenu<EventPrizesMenu>() && !isCovered(); });
    EXPECT_FALSE(Popup<>::current());
    EXPECT_TRUE(CurrentMenu<EventPrizesMenu>()->noRankLabel->object().isActive());
    Menu<>::current()->Close();
    RunUntil(areTracksOpen);
}

TEST_F(EventsFlow, WhoDoesNotWantToWaitForASilentServerGoesBack) {
    StartServer(theCup);
    Start("phone");
    OpenCup();
    // Each request gets a promise that nobody settles, neither with an answer nor with an error,
    // as from a server that keeps silent.
    WebRequest::substitute() = [](const WebRequest&) { return Deferred<WebAnswer>().promise(); };
    Click(*card(1).raceButton->raceButton->Find<Button>());
    RunUntil([] { return isCovered() && Service<LoadingScreen>().cancelButton->isActive(); });
    Keys::Press(Key::Escape);
    Keys::Release(Key::Escape);
    RunUntil([] { return tracks() && !isCovered(); });
    EXPECT_FALSE(race());
    EXPECT_FALSE(Popup<>::current());
}
