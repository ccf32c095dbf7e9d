// ./tool screens FOLDER [WORD...]: takes pictures of all screens around races, events, goals, tracks, options
// and profile, of the track editor, the lessons and the maps of the career, in both languages, with a server
// and without one, and says what is wrong on each. With words only those whose names have all of them, such
// as "Swedish online podium". With --clicks in place of the folder it presses everything twice, with a finger
// and with a controller, and says what comes of it that one press does not do; with --arrows it says to what
// they do not lead.

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/data/Service.h"
#include "engine/draw/Window.h"
#include "engine/input/Keys.h"
#include "game/account/ChangeAvatarPopup.h"
#include "game/account/LoginPopup.h"
#include "game/account/SelectNationPopup.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Accounts.h"
#include "game/backend/api/Events.h"
#include "game/backend/records/Onboarding.h"
#include "game/backend/records/Profile.h"
#include "game/backend/records/Stats.h"
#include "game/career/CareerMenu.h"
#include "game/career/CareerMode.h"
#include "game/career/CareerRaces.h"
#include "game/career/EndRaceMenu.h"
#include "game/career/TrackChallengeInfoPopup.h"
#include "game/economy/CareerManager.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/VersusBotNames.h"
#include "game/economy/records/Career.h"
#include "game/economy/records/LootBoxInfo.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/editor/DuplicateTrackPopup.h"
#include "game/editor/Editor.h"
#include "game/editor/HUDEditor.h"
#include "game/events/EventEndRaceMenu.h"
#include "game/events/EventLeaderboardMenu.h"
#include "game/events/EventPrizesMenu.h"
#include "game/events/EventTracksMenu.h"
#include "game/events/EventsMenu.h"
#include "game/firststeps/Overlay.h"
#include "game/garage/GarageMenu.h"
#include "game/hub/HUDProfile.h"
#include "game/hub/MainMenu.h"
#include "game/levels/DraftManager.h"
#include "game/levels/Level.h"
#include "game/levels/LevelMeta.h"
#include "game/menus/LoadingScreen.h"
#include "game/menus/MenuTransition.h"
#include "game/menus/Popup.h"
#include "game/missions/DailyGoalToast.h"
#include "game/missions/DailyGoalsMenu.h"
#include "game/missions/MissionManager.h"
#include "game/missions/Missions.h"
#include "game/options/Bugreporter.h"
#include "game/options/NeedHelpPopup.h"
#include "game/options/OptionsConfigureButtonsPopup.h"
#include "game/options/OptionsPopup.h"
#include "game/options/SoundOptionsPopup.h"
#include "game/services/GameABTests.h"
#include "game/shell/EntryPoint.h"
#include "game/store/LootBoxPopup.h"
#include "game/tracks/MyTracksMenu.h"
#include "game/tracks/TrackInfoPopup.h"
#include "game/versus/VersusEndRaceMenu.h"
#include "game/versus/VersusLeaderboardMenu.h"
#include "game/versus/VersusMatchmaker.h"
#include "game/versus/VersusMode.h"
#include "server/Board.h"
#include "server/Builders.h"
#include "server/Riders.h"
#include "server/WebFiles.h"
#include "tests/flows/CurrentMenu.h"
#include "tests/server/ServerInside.h"
#include "tools/Album.h"
#include "tools/Tool.h"
#include "tools/Wait.h"

#include <algorithm>
#include <cstdio>
#include <functional>
#include <optional>

using namespace Engine;
using namespace ZarvoNet::Qrux::UserData;
using LevelEditor::Editor;
using ::Onboarding::Overlay;
using ZarvoNet::GlobalSettings;
using ZarvoNet::API::Qrux::Events::GetRaceEvents;

namespace {

using Steps = ZarvoNet::Qrux::UserData::Onboarding;

// A cup is under way, and so is a jam.
const DateTime today = DateTime::FromDate(2026, 7, 10);

// Waits until a menu of this type is the current one, no transition runs and the loading screen is
// gone, so that a click or a picture meets a finished menu. The cast relies on WaitFor coming back
// only when the condition holds.
template <class T>
T& WaitForMenu(double longest = 30) {
    WaitFor(
        ShortTypeName<T>(),
        [] {
            return CurrentMenu<T>() && !MenuTransition::isTransitioning() &&
                   !Service<LoadingScreen>().object().isActive();
        },
        longest);
    return static_cast<T&>(*Menu<>::current());
}

// Goes by size(), not by the width on the screen, and takes the first of equally long names. The
// list must not be empty, since the result of max_element is read without a check.
std::string LongestName(const auto& names) {
    return std::string(*std::ranges::max_element(names, {}, [](const auto& name) { return name.size(); }));
}

// Run puts language and connection before the name, so "podium-1" is asked for as
// "English-online-podium-1".
struct View {
    std::string name;
    std::function<void()> open;  // raises a std::runtime_error when the screen does not come
};

/// A player and all that he can see. He and all others have the longest names that there are. Without a
/// server he is not signed in.
class Screens {
public:
    /// Each can be opened after any other, when no popup is left.
    std::vector<View> views;

    Screens(const std::string& language, bool hasServer) {
        // Comes before anything that asks for the time: the events count as running or over by
        // this day, and FindEvent compares them with the same one.
        application.clock.DriveByHand(today);
        Window::hiddenSize = shapes.front().pixels;
        application.preferences.SetInt("AgreedToTOS", 1);
        application.preferences.SetText("LocalizationLanguage", language);
        // GoHome sets this again before most views, because the lessons switch it to Verbose.
        GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::NoOnboarding);
        // The server is made even for the offline run, where it only counts as down. Its storage
        // is filled here and changed directly by GiveTime and MakeTracks, without a request.
        server.emplace(1, folder.path);
        server->isDown = !hasServer;
        ServeFiles();
        BackEnd::Riders::Invite(server->storage);
        BackEnd::Builders::Publish(server->storage);
        // Starts the game itself, so the preferences, the server and its players have to be in
        // place by now. SignIn waits for the main menu.
        SceneObject::Create("EntryPoint").Add<EntryPoint>();
        WaitForMenu<MainMenu>();
        if (hasServer) SignIn();
        LearnEverything();
        // Gives popups that greet the player a second to appear, so that they are removed here and
        // do not lie over the first picture.
        application.RunFor(1);
        Popup<>::DestroyAll();
        // The order of these calls is the order in which the views are opened. Some views go on
        // with what the one before has left, so groups and their entries cannot be shuffled
        // freely. AddMaps stands last because its views change the size of the window and do not
        // set it back.
        AddCareer();
        AddEvents();
        AddVersus();
        AddGoals();
        AddTracks();
        AddEditor();
        AddProfile();
        AddTrackPopups();
        AddLessons();
        if (hasServer) AddMaps();  // they are the same without
    }

private:
    /// Flags and pictures of players, which a test has no use for.
    void ServeFiles() {
        files.emplace(server->storage, folder.path);
        // The capture copies the substitute that is in place before it is replaced, so the new
        // function can hand requests on to it and not to itself. Forms, and everything while the
        // server is down, go that way; other requests are answered from the files at once.
        WebRequest::substitute() = [this, ask = WebRequest::substitute()](const WebRequest& request) {
            if (request.form || server->isDown) return ask(request);
            constexpr std::string_view address = "http://server/";
            // The address has 14 characters and the path is cut from index 13, so the slash stays:
            // "flags/a.png" behind the address is asked for as "/flags/a.png". The url is expected
            // to begin with that address.
            const auto file = files->Give({.path = request.url.substr(address.size() - 1)});
            return Promise<WebAnswer>::Resolved({file.status, file.body});
        };
    }

    void SignIn() const {
        const auto login = ZarvoNet::API::LoginGuest::SendRequest(Application::Current().helper(), {});
        // Waits for success and not merely for an end, because the next lines read value(). The
        // name is then set by hand to a wide one, while id and password stay those that the server
        // gave.
        WaitFor("account", [&] { return login.isResolved(); });
        Service<GlobalSettings>().credential = {.userId = login.value().userId,
                                                .username = "WWWWheelieDadMX",
                                                .password = login.value().password};
        auto& profile = UserDataManager::Get<Profile>();
        profile.data.SetNation(ZarvoNet::Qrux::UserNation::GetNation("SE"));
        profile.Save();
    }

    static void LearnEverything() {
        auto& lessons = UserDataManager::Get<Steps>().data;
        lessons.career = {true, true, true, true, true, true, true, true, true, true};
        lessons.versus = {true, true, true, true, true, true, true, true};
        UserDataManager::Get<Stats>().data.versusMatchesPlayed = 12;
        // The tracks with index 0 to 4 of zone 1 get 0, 1, 2, 0, 1 as third argument, so that they
        // do not all look alike. Indexes start at 0 here, whereas StartRace and the popups count
        // tracks from 1.
        for (int track = 0; track < 5; ++track)
            UserDataManager::Get<Career>().data.UpdateProgress(track, 1, track % 3, true);
    }

    void Add(const std::string& name, std::function<void()> open) {
        views.push_back({name, std::move(open)});
    }

    // Declared before application, server and files, which all work in this folder, and therefore
    // destroyed after them.
    const TemporaryFolder folder;
    Application application{{.dataFolder = folder.path / "player"}};
    // Optional, because it can be made only in the body of the constructor, after the clock and
    // the preferences are set. files uses its storage and is declared after it, so it goes first.
    std::optional<ServerInside> server;
    std::optional<BackEnd::WebFiles> files;
    const std::string rival = LongestName(VersusBotNames::names());

    // Empty as long as nobody has signed in, which is the case in the whole run without a server.
    static std::string userId() {
        const auto& credential = Service<GlobalSettings>().credential;
        return credential ? credential->userId : "";
    }

    // --- Ways in and out

    static void GoHome() {
        // Brings the game back to a quiet main menu from whatever the last view has left: popup,
        // lesson, editor, race or a stack of menus. A view that failed halfway is cleared up here
        // too, so each step has to work when there is nothing to leave.
        Popup<>::DestroyAll();
        GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::NoOnboarding);
        Overlay::Hide();
        if (FindInScenes<Editor>()) Editor::Exit();
        WaitFor("way out of the editor", [] { return !FindInScenes<Editor>(); });
        Application::Current().clock.timeScale = 1;
        // Drops the winRaceTime that FinishCareer has set, which would otherwise decide the next
        // race as well.
        GameMode::debug() = {};
        // Views such as career-race leave Up pressed for the picture, and a wait that raises skips
        // the release after it.
        for (const Key key : {Key::Up, Key::Down, Key::Left, Key::Right}) Keys::Release(key);
        // The qualified name calls the version of PlayMode itself, even when the mode that is
        // running overrides ExitToMenu.
        if (auto* race = FindInScenes<PlayMode>()) race->PlayMode::ExitToMenu();
        WaitFor("way out of the race", [] { return !FindInScenes<GameMode>(); });
        WaitFor("menu", [] {
            return Menu<>::current() && !MenuTransition::isTransitioning() &&
                   !Service<LoadingScreen>().object().isActive();
        });
        // Closes one menu at a time. Each transition has to end before the next menu is asked
        // whether it is the main one.
        while (!Menu<>::current()->isMainMenu()) {
            Menu<>::current()->Close();
            WaitFor("way back", [] { return !MenuTransition::isTransitioning(); });
            Application::Current().RunFrame();
        }
        // Half a second in the main menu lets popups appear that open on arrival; then they are
        // removed.
        Application::Current().RunFor(0.5);
        Popup<>::DestroyAll();
    }

    // Returns when a race of this mode has loaded and the loading screen is gone. A race of
    // another mode does not count, so a wrong type waits until the time is up.
    template <class T>
    static T& WaitForRace() {
        WaitFor("race", [] {
            const auto* race = FindInScenes<T>();
            return race && race->gameCore.isLoaded && !Service<LoadingScreen>().object().isActive();
        });
        return *FindInScenes<T>();
    }

    // --- Races of the career

    void NameRacers(const GameMode& race) const {
        // Works only on a race that has loaded, when its players are there. The player's own name
        // is left alone, since SignIn has set it.
        for (Player* player : race.gameCore.players())
            if (!player->isPlayersOwn()) player->username = rival;
    }
    // GoHome also turns the lessons off, so views that want one call RaceCareer directly.
    CareerMode& StartCareer(int zone, int track) const {
        GoHome();
        return RaceCareer(zone, track);
    }
    // Starts from wherever the game is and keeps what Teach has set. Drivers get the long name
    // only when the race has no boss; a boss keeps his own.
    CareerMode& RaceCareer(int zone, int track) const {
        CareerManager::StartRace(zone, track);
        auto& race = WaitForRace<CareerMode>();
        if (!race.isBoss) NameRacers(race);
        return race;
    }
    /// The finish stands right behind the gate, and the player's time is as wanted. He reaches a level.
    EndRaceMenu& FinishCareer(int zone, int track, int place) const {
        GameMode::debug().earlyFinishLinePosition = 8;
        CareerMode& race = StartCareer(zone, track);
        std::vector<float> times;
        for (const auto& run : race.gameCore.level->levelData().replays)
            times.push_back(run->header.finishTime);
        // With rivals at 30, 31 and 33 seconds, place 2 gives 31 - 0.01 = 30.99, behind one and
        // ahead of the other two. Place 4 is more than the three times and gives 33 + 3 = 36.
        // Places start at 1, and there must be at least one rival.
        std::ranges::sort(times);
        const bool isLast = place > std::ssize(times);
        GameMode::debug().winRaceTime =
            isLast ? times.back() + 3 : times[static_cast<size_t>(place - 1)] - 0.01f;
        auto& progress = UserDataManager::Get<PlayerProgression>().data;
        // Leaves one point to the next level, so that the smallest reward of this race is enough
        // to reach it.
        progress.AddXp(progress.xpLeftForNextLevel() - 1);
        Keys::Press(Key::Up);
        auto& menu = WaitForMenu<EndRaceMenu>(60);
        Keys::Release(Key::Up);
        return menu;
    }
    // Takes an open EndRaceMenu as it is, whatever race it belongs to; zone, track and place count
    // only when none is open. So the pages after a podium need no new race, and can still be asked
    // for alone.
    EndRaceMenu& FindResult(int zone, int track, int place) const {
        auto* menu = CurrentMenu<EndRaceMenu>();
        return menu ? *menu : FinishCareer(zone, track, place);
    }
    /// Each page leads to the next one.
    void AddResult(const std::string& name, int zone, int track, int place) {
        Add("podium-" + name, [=, this] { FinishCareer(zone, track, place); });
        // One click turns one page, so both entries do the same and differ only in when they are
        // opened. They have to stand right behind their podium.
        for (const char* page : {"rewards-", "result-"})
            Add(page + name, [=, this] {
                FindResult(zone, track, place).OnClickContinue();
                Application::Current().RunFor(1.5);
            });
    }

    void AddCareer() {
        Add("career-gate", [this] { StartCareer(1, 2); });
        Add("career-race", [this] {
            StartCareer(1, 2);
            Keys::Press(Key::Up);
            Application::Current().RunFor(3);
        });
        Add("career-goal", [this] {
            StartCareer(1, 2);
            Keys::Press(Key::Up);
            Application::Current().RunFor(3);
            TellGoal();
        });
        Add("career-restart", [this] {
            CareerMode& race = StartCareer(1, 2);
            Keys::Press(Key::Up);
            Application::Current().RunFor(4);
            // Released before the restart, so that the bike stands at the gate again and does not
            // ride off.
            Keys::Release(Key::Up);
            race.Restart();
        });
        Add("career-pause", [this] {
            StartCareer(1, 1);
            Keys::Press(Key::Up);
            Application::Current().RunFor(3);
            Keys::Release(Key::Up);
            FindInScenes<CareerMode>()->gameInput.SetPause(true);
        });
        // The place serves as the track number too: "podium-2" is zone 3, track 2, place 2.
        for (int place = 1; place <= 4; ++place) AddResult(std::to_string(place), 3, place, place);
        AddResult("boss-1", 2, CareerManager::bossTrackNumber, 1);
        AddResult("boss-2", 4, CareerManager::bossTrackNumber, 2);
        // Needs no race of its own: Run removes only popups between views, so the last result page
        // is still there.
        Add("result-goal", [] { TellGoal(); });
        Add("result-watch", [this] {
            FindResult(1, 1, 1).OnClickWatchButton();
            Application::Current().RunFor(2);
            TellGoal();
        });
    }
    /// Over whatever is there.
    static void TellGoal() {
        auto& goals = UserDataManager::Get<Missions>().data.dailyGoals;
        if (goals.empty()) throw std::runtime_error("There is no goal");
        DailyGoal& goal = goals.front();
        // Both shown values go back to 0 and the stored one to the full amount, so the toast has
        // the whole way to show. This also lets the same goal be used again by each view that
        // calls TellGoal.
        goal.shownStored = goal.shownCurrent = 0;
        goal.SetStored(static_cast<float>(goal.amount));
        Service<DailyGoalToast>().ShowProgress(goal);
    }

    void AddTrackPopups() {
        for (int zone = 1; zone <= CareerManager::currentMaxZoneNumber; ++zone)
            for (int track = 1; track <= CareerManager::numTracksPerZone; ++track)
                Add("track-" + std::to_string(zone) + "-" + std::to_string(track), [=] {
                    // Stays on after the popup, since GoHome resets the settings of GameMode but
                    // not those of CareerManager. AddMaps replaces them.
                    CareerManager::debug().unlockAllTracks = true;
                    TrackChallengeInfoPopup::Open()->Init(zone, track);
                });
    }

    /// Of each zone, before its boss is open, then, and when nothing is left to do there.
    void AddMaps() {
        constexpr int bossTrack = CareerManager::bossTrackNumber;
        // Tracks are won from index 0 on, so bossTrack - 1 wins are all those before the boss, and
        // bossTrack wins include him.
        for (int zone = 1; zone <= CareerManager::currentMaxZoneNumber; ++zone)
            for (const auto& [state, won] :
                 {std::pair("closed", 6), {"open", bossTrack - 1}, {"beaten", bossTrack}})
                for (const Shape& shape : shapes)
                    Add("map-" + std::to_string(zone) + "-" + state + "-" + shape.name, [=] {
                        GoHome();
                        // Set after GoHome, so that the way home still runs in the former size and
                        // the map is laid out in the new one.
                        Window::hiddenSize = shape.pixels;
                        // Replaces all the settings and so takes back unlockAllTracks, which the
                        // track popups have set; what is open in a zone then follows from its
                        // progress.
                        CareerManager::debug() = {.unlockAllZones = true};
                        auto& career = UserDataManager::Get<Career>().data;
                        // Clears the zone first. Otherwise the wins of an earlier state would
                        // remain, and "closed" in the second shape would show the boss of "beaten"
                        // in the first.
                        career.GetZoneProgress(zone).trackProgressByIndex.assign(Career::tracksPerZone, {});
                        for (int track = 0; track < won; ++track)
                            career.UpdateProgress(track, zone, won == bossTrack ? 0 : track % 3, true);
                        auto& challenges = UserDataManager::Get<Missions>().data.completedTrackChallenges;
                        // Forgets challenges of other zones too. Only "beaten" fills the list
                        // again, with those of the boss track, so that nothing is left to do
                        // there.
                        challenges.clear();
                        if (won == bossTrack)
                            for (const auto& each :
                                 MissionManager::careerChallenges().GetTrack(zone, bossTrack)->challenges)
                                challenges.push_back(each->id);
                        CareerMenu::Open()->Init(zone);
                    });
    }

    // --- Events

    static std::vector<RaceEvent> Events() {
        const auto answer = GetRaceEvents::SendRequest(Application::Current().helper());
        // Waits for any end, good or bad. A failed request gives an empty list, which FindEvent
        // turns into an error that Run prints for the view.
        WaitFor("list of events", [&] { return !answer.isPending(); });
        return answer.isResolved() ? answer.value().raceEvents : std::vector<RaceEvent>();
    }
    // Takes the first event of the kind that is under way today, or the first that has ended. The
    // result is a copy, since the list is gone when this returns.
    static std::shared_ptr<RaceEvent> FindEvent(bool isJam, bool isOver) {
        const auto events = Events();
        const auto found = std::ranges::find_if(events, [&](const RaceEvent& event) {
            return event.isJamEvent() == isJam && (isOver ? event.HasEnded(today) : event.IsActive(today));
        });
        if (found == events.end()) throw std::runtime_error("There is no such event");
        return std::make_shared<RaceEvent>(*found);
    }
    EventTracksMenu& OpenEvent(bool isJam, bool isOver = false) const {
        GoHome();
        const auto event = FindEvent(isJam, isOver);
        auto& menu = *EventTracksMenu::Open();
        menu.Init(event);
        // The menu is there before its tracks are, and callers reach into the cards at once.
        WaitFor("tracks", [&] { return menu.trackScreen->isActive(); });
        return menu;
    }
    // Writes straight into the storage, so it has to come before the menu asks for the boards. The
    // overall time is not summed up from the tracks but set to twice the value: 48.5 on each board
    // gives 97 overall.
    void GiveTime(const RaceEvent& event, double seconds) {
        server->storage.Change([&](BackEnd::Database& database) {
            const std::string rider = userId();
            for (const std::string& id : event.GetAllTrackBoardIds())
                BackEnd::Board(database, id).SetTime(rider, seconds, {});
            BackEnd::Board(database, event.GetOverallBoardId()).SetTime(rider, 2 * seconds, {});
        });
    }
    void OpenEventRace(bool isJam) const {
        // Rides the last track of the event, while board-track looks at the first one.
        auto& card = *OpenEvent(isJam).cards->children().back()->Find<EventTrackCard>();
        card.OnClickRace();
        NameRacers(WaitForRace<EventMode>());
    }

    // Goes on with a race of the same kind when there is one and starts it otherwise, so each view
    // also works alone. The pause view leaves the race standing, hence the clock and isPaused are
    // set back here.
    EventMode& RideEvent(bool isJam) const {
        auto* race = FindInScenes<EventMode>();
        if (!race || race->raceEvent().isJamEvent() != isJam) OpenEventRace(isJam);
        Application::Current().clock.timeScale = 1;
        // Looked up again, because OpenEventRace may have replaced the race that was found above.
        auto& mode = *FindInScenes<EventMode>();
        mode.gameCore.isPaused = false;
        return mode;
    }

    void AddEvents() {
        Add("events", [] {
            GoHome();
            EventsMenu::Open();
        });
        Add("events-past", [] {
            GoHome();
            auto& menu = *EventsMenu::Open();
            // The row needs its events before farthest() can tell how far it scrolls.
            Application::Current().RunFor(1);
            menu.row->SetScrolled(menu.row->farthest());
        });
        Add("event-cup", [this] { OpenEvent(false); });
        Add("event-cup-placed", [this] {
            // FindEvent comes first, so without a server it raises an error before any time is
            // written.
            GiveTime(*FindEvent(false, false), 48.5);
            OpenEvent(false);
        });
        Add("event-jam", [this] { OpenEvent(true); });
        Add("event-over", [this] { OpenEvent(false, true); });
        Add("board-track", [this] {
            OpenEvent(false).cards->children().front()->Find<EventTrackCard>()->OnClickLeaderboard();
        });
        Add("board-overall", [this] { OpenEvent(false).OnClickOverallLeaderboard(); });
        Add("prizes", [] {
            GoHome();
            const auto event = FindEvent(false, false);
            EventPrizesMenu::Open()->Init(event);
        });
        Add("prizes-over", [this] {
            GoHome();
            const auto event = FindEvent(false, true);
            GiveTime(*event, 20);
            EventPrizesMenu::Open()->Init(event);
        });
        // The order matters: pause and leave need a race that still runs, end rides it to the
        // finish, and the goal is shown over the menu that this opens.
        for (const bool isJam : {false, true}) {
            const std::string name = isJam ? "jam" : "cup";
            Add(name + "-gate", [this, isJam] { OpenEventRace(isJam); });
            // A session is dear, so these go on with it.
            Add(name + "-pause", [this, isJam] { RideEvent(isJam).gameInput.SetPause(true); });
            if (!isJam) Add(name + "-leave", [this] { RideEvent(false).ExitToMenu(); });
            Add(name + "-end", [this, isJam] {
                RideEvent(isJam);
                Keys::Press(Key::Up);
                WaitForMenu<EventEndRaceMenu>(120);
                Keys::Release(Key::Up);
            });
            Add(name + "-end-goal", [] { TellGoal(); });
        }
    }

    // --- Versus

    static void StartMatch() {
        GoHome();
        VersusMatchmaker::Matchmake();
        // Waits for the opponent as well as for the level, since a VersusMode can be there before
        // its match is.
        WaitFor("match", [] {
            const auto* race = FindInScenes<VersusMode>();
            return race && race->match && race->gameCore.isLoaded;
        });
    }
    // Returns as soon as the end menu is there, when the result may still be open; FinishMatch
    // waits on until newRaceButton shows. Both begin with a new match, so versus-end does not
    // build on versus-running.
    static VersusEndRaceMenu& RideMatch() {
        StartMatch();
        Keys::Press(Key::Up);
        auto& menu = WaitForMenu<VersusEndRaceMenu>(150);
        Keys::Release(Key::Up);
        return menu;
    }
    static VersusEndRaceMenu& FinishMatch() {
        auto& menu = RideMatch();
        WaitFor(
            "result", [&] { return menu.newRaceButton->object().isActive(); }, 300);
        return menu;
    }
    void AddVersus() {
        Add("versus-search", [] {
            GoHome();
            VersusMatchmaker::Matchmake();
            // Short, so that the picture shows the search and not yet the race.
            Application::Current().RunFor(0.5);
        });
        Add("versus-race", [] {
            StartMatch();
            Application::Current().RunFor(4);
            Keys::Press(Key::Up);
            Application::Current().RunFor(3);
        });
        Add("versus-running", RideMatch);
        Add("versus-end", FinishMatch);
        Add("versus-end-watch", [] {
            // Uses the menu that versus-end has left and rides a whole match only when this view
            // is asked for alone.
            auto* menu = CurrentMenu<VersusEndRaceMenu>();
            (menu ? *menu : FinishMatch()).OnClickWatchButton();
            Application::Current().RunFor(2);
        });
        Add("leagues", [] {
            GoHome();
            VersusLeaderboardMenu::Open()->Init();
        });
    }

    // --- Goals

    void AddGoals() {
        Add("goals", [] {
            GoHome();
            DailyGoalsMenu::Open()->Init();
        });
        Add("goals-level", [] {
            GoHome();
            // Each goal is complete but unclaimed and the level is one point away, so a single
            // claim leads to the next level. This is done before Init, so the menu is built from
            // these values.
            for (auto& goal : UserDataManager::Get<Missions>().data.dailyGoals) {
                goal.hasClaimedReward = false;
                goal.SetStored(static_cast<float>(goal.amount));
            }
            auto& progress = UserDataManager::Get<PlayerProgression>().data;
            progress.AddXp(progress.xpLeftForNextLevel() - 1);
            auto& menu = *DailyGoalsMenu::Open();
            menu.Init();
            Application::Current().RunFor(1);
            // The condition holds for each entry, so this finds the first. An empty menu gives
            // null, and nothing is pressed.
            if (auto* entry = menu.Find([](const auto&) { return true; })) entry->OnClickClaim();
        });
    }

    // --- Players' tracks

    static void OpenTracks(int tab) {
        GoHome();
        auto& menu = *MyTracksMenu::Open();
        Application::Current().RunFor(0.5);
        menu.tabs->Choose(tab);
        menu.OnTabChanged(tab);
    }
    void MakeTracks() {
        // Does its work once: as soon as there are drafts it returns, and later views can call it
        // without making more. The change on the server below is covered by the same check.
        if (!Service<DraftManager>().manifest().empty()) return;
        for (const char* name : {"Canyon Loop", "The Whoops That Ate My Grandmother", "Track 3"}) {
            auto draft = std::make_shared<DraftMeta>();
            draft->name = name;
            draft->created = draft->modified = today;
            const auto saved = Service<DraftManager>().Save(draft, LevelData(std::make_shared<LevelMeta>()));
            WaitFor("draft", [&] { return !saved.isPending(); });
        }
        server->storage.Change([&](BackEnd::Database& database) {
            // Hands the sixth track that has a creator to the player, as OFFSET 5 skips five. With
            // fewer tracks the inner query finds nothing and no row changes.
            database.Run(
                "UPDATE levels SET creatorId = ?, name = 'The Whoops That Ate My Grandmother' WHERE id = "
                "(SELECT id FROM levels WHERE creatorId <> '' LIMIT 1 OFFSET 5)",
                userId());
        });
    }
    LevelManager::Meta FindTrack(bool isOwn) {
        const auto id = server->storage.Read([&](BackEnd::Database& database) {
            // The inner comparison gives 1 or 0 and is compared with isOwn, so one query serves
            // both cases. For an own track MakeTracks has to run first; when no row is found,
            // value() raises an error.
            return database.Find<std::string>(
                "SELECT id FROM levels WHERE creatorId <> '' AND (creatorId = ?) = ?", userId(), isOwn);
        });
        // The id comes straight from the storage, but the rest is loaded as the game does it, so
        // this fails while the server is down.
        const auto meta = LevelManager::LoadLevelMeta(Application::Current().helper(), id.value());
        WaitFor("track", [&] { return !meta.isPending(); });
        if (!meta.isResolved()) throw std::runtime_error("There is no track");
        return meta.value();
    }
    void AddTracks() {
        for (const auto& [name, tab] : {std::pair("drafts", 0), {"published", 1}, {"all-tracks", 2}})
            Add(name, [this, tab = tab] {
                MakeTracks();
                OpenTracks(tab);
            });
        for (const bool isOwn : {false, true})
            Add(isOwn ? "track-info-own" : "track-info", [this, isOwn] {
                MakeTracks();
                TrackInfoPopup::Open()->Init(FindTrack(isOwn), {});
            });
        Add("track-delete", [this] {
            MakeTracks();
            auto& popup = *TrackInfoPopup::Open();
            popup.Init(FindTrack(true), {});
            Application::Current().RunFor(0.5);
            popup.OnClickDelete();
        });
        Add("track-copy", [] { DuplicateTrackPopup::GetTrackName("The Whoops That Ate My Grandmother"); });
    }

    // --- The track editor

    void AddEditor() {
        // Opens the editor only once; the four views share it and change view mode and size. Both
        // are set each time, so nothing of them carries over, but the position of the camera does.
        const auto open = [](HUDEditor::EditorViewMode view, float size) {
            if (!FindInScenes<Editor>()) {
                GoHome();
                MyTracksMenu::Open();
                Application::Current().RunFor(0.5);
                Editor::OpenNew();
                WaitFor("editor", [] { return FindInScenes<Editor>(); });
                Application::Current().RunFor(2);
            }
            Editor& editor = Service<Editor>();
            editor.overlay->SetViewMode(view);
            editor.camera.orthographicSize = size;
        };
        Add("editor", [=] { open(HUDEditor::EditorViewMode::Tools, 10); });
        Add("editor-help", [=] { open(HUDEditor::EditorViewMode::ToolsAndTooltips, 10); });
        Add("editor-finish", [=] {
            open(HUDEditor::EditorViewMode::ToolsAndTooltips, 10);
            // Moves the camera to the end of the track, where it stays for editor-far.
            Service<Editor>().camera.position.x = Service<Editor>().trackData().totalTrackLength();
        });
        Add("editor-far", [=] { open(HUDEditor::EditorViewMode::ToolsAndTooltips, 60); });
    }

    // --- Profile and options

    void AddProfile() {
        const auto open = [](const std::string& userId, int tab) {
            GoHome();
            auto& menu = *HUDProfile::Open();
            menu.Setup(userId);
            menu.tabs->Choose(tab);
            menu.OnChangeTab(tab);
        };
        Add("profile", [=] {
            // Numbers of up to eight digits, set before the menu reads them. They stay in the
            // player's record for later views.
            auto& stats = UserDataManager::Get<Stats>().data;
            stats.backflips = 1312;
            stats.totalAttempts = 123456;
            stats.timePlayed = 987654;
            stats.distanceTraveled = 12345678;
            open("", 0);
        });
        Add("profile-tracks", [=, this] {
            MakeTracks();
            open("", 5);
        });
        Add("profile-other", [=] { open("rider5", 0); });
        // FindTrack is evaluated first, so no menu is opened when there is no such track. It needs
        // no MakeTracks, as tracks of other players are there from the start.
        Add("profile-other-tracks", [=, this] { open(FindTrack(false)->creatorId, 5); });
        // The popups from here on do not go home first: they open over whatever menu is there, and
        // Run removes them after each view.
        Add("avatar", [] { ChangeAvatarPopup::Open()->Init({}); });
        Add("login", [] { LoginPopup::Open()->Init(false); });
        Add("nation", [] { SelectNationPopup::Open(); });
        Add("nations", [] {
            SelectNationPopup& popup = *SelectNationPopup::Open();
            Application::Current().RunFor(1);
            popup.nationDropdown->OnClick(PointerEvent());
        });
        Add("options", [] { OptionsPopup::Open()->Init(); });
        Add("sound", [] { SoundOptionsPopup::Open()->Init(); });
        Add("buttons", [] { OptionsConfigureButtonsPopup::Open()->Init(); });
        Add("help", [] { NeedHelpPopup::Open(); });
        Add("report", [] { Service<Bugreporter>().Open(); });
    }

    // --- Lessons

    /// One in the main menu, where the crew chief speaks to a player who knows some steps and not others.
    static void Teach(const std::function<void(Steps&)>& forget) {
        // Has to come first, because GoHome turns the lessons off. The flags are changed last, and
        // what one lesson changes stays for the next, so each has to set all that it depends on.
        GoHome();
        GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::Verbose);
        forget(UserDataManager::Get<Steps>().data);
    }
    static void OpenBags(std::initializer_list<const char*> bags) {
        // Only the first four steps are known; those after them, which LearnEverything had set,
        // are open again.
        Teach([](auto& steps) { steps.versus = {true, true, true, true}; });
        UserDataManager::Get<LootBoxInfo>().data = {};
        for (const char* bag : bags) {
            // There is room for one temporary bag, so it is moved on before the next one comes.
            // With two bags the first is assigned and the second is still temporary when the popup
            // opens; with one, nothing is moved.
            if (UserDataManager::Get<LootBoxInfo>().data.temporaryLootBox)
                LootBoxManager::AssignTemporaryLootBox();
            LootBoxManager::ReceiveTemporaryLootBox(*LootBoxManager::ReceiveNewSpecificLootBox(bag));
        }
        LootBoxPopup::Open()->Init();
        Application::Current().RunFor(1);
    }

    void AddLessons() {
        Add("lesson-race", [this] {
            Teach([](auto& steps) { steps.career.hasWonFirstRace = steps.career.hasWonSecondRace = false; });
            // Not StartCareer, whose GoHome would turn the lesson off again.
            RaceCareer(1, 1);
        });
        Add("lesson-challenges", [this] {
            Teach([](auto& steps) {
                steps.career.hasWonFirstRace = steps.career.hasWonSecondRace = true;
                steps.career.hasExplainedTrackChallenges = false;
            });
            RaceCareer(1, 3);
        });
        Add("lesson-menu", [] {
            Teach([](auto& steps) { steps.career.hasExplainedMainMenu = false; });
            // Leaves the main menu and comes back, so that it is entered with the lesson still to
            // be told.
            GarageMenu::Open();
            Application::Current().RunFor(1);
            Menu<>::current()->Close();
        });
        Add("lesson-goals", [] {
            Teach([](auto& steps) { steps.career.hasExplainedDailyGoalsMainMenuRace = false; });
            DailyGoalsMenu::Open()->Init();
        });
        Add("lesson-jam", [] {
            Teach([](auto& steps) {
                // Marked as known again, since lesson-goals has just made the player forget it.
                steps.career.hasExplainedDailyGoalsMainMenuRace = true;
                steps.events = {};
            });
            EventsMenu::Open();
        });
        Add("lesson-bag", [] { OpenBags({"bag_first"}); });
        Add("lesson-bag-gift", [] {
            OpenBags({"bag_first"});
            // Begins where lesson-bag ends and answers the overlay once to reach the step after
            // it.
            Service<Overlay>().OnButtonClicked();
        });
        Add("lesson-bags", [] { OpenBags({"bag_common_t1", "bag_epic_t2"}); });
        Add("lesson-bags-dismantle", [] {
            OpenBags({"bag_common_t1", "bag_epic_t2"});
            Service<Overlay>().OnButtonClicked();
        });
        Add("lesson-track", [] {
            Teach([](auto& steps) { steps.career.hasShownTrack3 = false; });
            CareerMenu::Open();
        });
        // The case with the boss comes first because wins are not taken back: after lesson-zone he
        // would already be beaten.
        for (const bool isBossNext : {true, false})
            Add(isBossNext ? "lesson-boss" : "lesson-zone", [isBossNext] {
                Teach([&](auto& steps) { steps.career.hasShownTrack3 = true; });
                auto& career = UserDataManager::Get<Career>().data;
                // isBossNext counts as 1 and leaves out the last track, the one of the boss: of 8
                // tracks, 7 would be won for lesson-boss and 8 for lesson-zone.
                for (int track = 0; track < Career::tracksPerZone - isBossNext; ++track)
                    career.UpdateProgress(track, 1, 0, true);
                UserDataManager::Get<PlayerProgression>().data.level = 30;
                CareerMenu::Open();
            });
    }
};

}  // namespace

int Run(int count, char** arguments) {
    if (count < 2) throw Misuse();
    Log::SetQuiet(true);
    Album album(count, arguments);
    for (const std::string connection : {"online", "offline"})
        for (const std::string language : {"English", "Swedish"}) {
            const std::string start = language + "-" + connection + "-";
            // Tells whether a word names the other language or connection, in which case no view
            // here can match. With "Swedish online" three of the four combinations are skipped
            // before a game is started for them.
            const auto isOther = [&](const std::string& word) {
                const std::vector<std::string> all{"online", "offline", "English", "Swedish"};
                return std::ranges::count(all, word) > 0 && word != connection && word != language;
            };
            if (std::ranges::any_of(album.words, isOther)) continue;
            // A new game, server and folder for each combination, destroyed before the next one
            // begins, so no progress is carried over from one to another.
            const Screens screens(language, connection == "online");
            for (const View& view : screens.views) {
                // Views can be left out at will, which is why those that build on the one before
                // have a way to begin on their own or use what is there.
                if (!album.IsWanted(start + view.name)) continue;
                // A view that does not open is reported by name and the others still follow. It
                // does not change the exit code.
                try {
                    album.Take(start + view.name, view.open);
                } catch (const std::exception& error) {
                    std::printf("%s: %s\n", (start + view.name).c_str(), error.what());
                }
                Popup<>::DestroyAll();
            }
        }
    // Words that fit no name would otherwise end without a picture and without a message.
    if (!album.hasTaken) throw Misuse("No picture has all of these words in its name");
    return 0;
}
