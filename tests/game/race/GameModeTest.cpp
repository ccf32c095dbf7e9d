/*
 * Plays whole game modes from loading to the result and checks what the player sees and what is
 * stored. The fixture creates a mode, loads a level and runs frames until loading is over; a test
 * then presses keys, lets time pass and inspects the scenes, the HUD, the clock and the saved user
 * data. Small modes derived from PlayMode settle who takes part. Several tests remove the mode
 * themselves, because much of what they check is whether popups, a halted clock or blocked syncing
 * outlive it.
 */
#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Window.h"
#include "engine/input/Keys.h"
#include "engine/ui/Text.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Stats.h"
#include "game/career/CareerRaces.h"
#include "game/developer/CannonMode.h"
#include "game/developer/GameModes.h"
#include "game/developer/HUDTopBar.h"
#include "game/developer/RiderCustomizeMenu.h"
#include "game/developer/TestTrackMode.h"
#include "game/economy/CareerManager.h"
#include "game/graphics/NickCanvas.h"
#include "game/graphics/PlayerGraphics.h"
#include "game/levels/LevelFinder.h"
#include "game/levels/LevelManager.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/menus/LoadingScreen.h"
#include "game/play/PausePopup.h"
#include "game/play/PlayMode.h"
#include "game/play/RaceResult.h"
#include "game/play/TrackRace.h"
#include "game/race/DriverRace.h"
#include "game/race/HUD.h"
#include "game/race/HUDSpectator.h"
#include "game/race/RaceCamera.h"
#include "game/simulation/Bike.h"
#include "game/simulation/PlayerPhysics.h"
#include "game/simulation/ReplayFinish.h"
#include "tests/flows/Hand.h"
#include "tests/flows/RunUntil.h"
#include "tests/game/race/RaceTest.h"

#include <set>

using namespace Engine;

namespace {

struct ShortRace : PlayMode {
    void AddRacers() override { AddLocalPlayer(true); }
};

// Shows the names and keeps a reference to the second racer, whose name has to fade. The base adds
// the local player first.
struct NamedRace : ShortRace {
    Ref<Player> other;

    void AddRacers() override {
        ShortRace::AddRacers();
        other = AddDummyPlayer(false);
    }
    bool showPlayerNames() const override { return true; }
};

// Builds on the two racers of its base and adds three more, so five names compete for room.
struct CrowdedRace : NamedRace {
    void AddRacers() override {
        NamedRace::AddRacers();
        for (int i = 0; i < 3; ++i) AddDummyPlayer(false);
    }
};

// The part of the screen that a racer's name covers, in pixels.
Rect PlaceOf(const NickCanvas& name, const Camera& camera) {
    // Takes the text as centred on its transform: the corners lie half its size to either side.
    // Both are carried to the world and then to the screen, so scale and camera distance are
    // included.
    const Vector3 half(name.playerNameText->preferredSize() / 2.0f, 0);
    const Vector3 from = camera.WorldToScreen(name.object().transform.ToWorld(-half));
    const Vector3 to = camera.WorldToScreen(name.object().transform.ToWorld(half));
    return Rect::FromEdges(from.x, from.y, to.x, to.y);
}

// The level gets metadata of its own, in which a test can later read the progress that was
// reached.
LevelData ShortLevel() {
    LevelData level(std::make_shared<LevelMeta>());
    level.trackData = TrackGenerator::Build({{.length = 30}}, 1);
    return level;
}

struct GameModeTest : testing::Test {
    Application application;

    template <class T>
    T& Start(LevelData level = ShortLevel()) {
        T& mode = GameMode::Create<T>();
        // Loading goes on while frames run, so the loop drives it until the result is settled. The
        // level is taken by value, and a caller who needs its metadata afterwards passes a copy.
        const auto loaded = mode.LoadLevel(std::move(level));
        while (loaded.isPending()) application.RunFrame();
        return mode;
    }
    // Press and release happen before a frame runs, so this is the shortest possible tap. The time
    // afterwards lets the game respond.
    void Press(Key key) {
        Keys::Press(key);
        Keys::Release(key);
        application.RunFor(0.1);
    }
};

}  // namespace

TEST_F(GameModeTest, NamesCanBeReadHoweverSoonTheRaceBegins) {
    LevelData level(std::make_shared<LevelMeta>());
    level.trackData = TrackGenerator::Build({{.length = 200}}, 1);
    auto& mode = Start<NamedRace>(level);
    const auto opacityOf = [](const Player& player) { return player.graphics->nickCanvas->group->alpha; };
    Keys::Press(Key::Up);
    application.RunFor(1);
    // The key for the throttle stays down over the restart, so nothing holds the new race back.
    // The name has to be fully visible 0.4 and 1.6 seconds after it, and gone after 2.4.
    mode.Restart();
    for (const double time : {0.4, 1.2}) {
        application.RunFor(time);
        EXPECT_EQ(opacityOf(*mode.other), 1);
    }
    application.RunFor(0.8);
    EXPECT_EQ(opacityOf(*mode.other), 0);
    application.RunFor(2);
    EXPECT_EQ(opacityOf(*mode.currentPlayer()), 1) << "both ride at the same place";
}

TEST_F(GameModeTest, NamesNeverLieOverEachOther) {
    const auto& mode = Start<CrowdedRace>();
    const Camera& camera = *mode.gameCore.raceCamera->object().Find<Camera>();
    application.RunFor(0.5);
    Keys::Press(Key::Up);
    for (int moment = 0; moment < 20; ++moment) {
        application.RunFor(0.1);
        std::vector<Rect> places;
        for (const Player* player : mode.gameCore.players()) {
            const Rect place = PlaceOf(*player->graphics->nickCanvas, camera);
            EXPECT_GT(place.height, 10);
            // Comparing with the places found so far covers each pair once, ten pairs for five
            // racers. Two names may share a column if they overlap by less than half a pixel in
            // height: above a top edge at 100, a bottom edge at 99.6 still passes. The check on
            // the height before it keeps names from passing by being tiny.
            for (const Rect& other : places)
                EXPECT_TRUE(place.left() >= other.right() || place.right() <= other.left() ||
                            place.bottom() > other.top() - 0.5f || place.top() < other.bottom() + 0.5f)
                    << "at moment " << moment;
            places.push_back(place);
        }
    }
}

TEST_F(GameModeTest, ARaceHaltsInTheStepInWhichThePlayerWantsIt) {
    GameMode& mode = Start<ShortRace>();
    // No frame runs between the wish and the check, so the clock has to be halted by the call
    // itself.
    mode.OnPauseWanted();
    EXPECT_EQ(application.clock.timeScale, 0) << "a slow frame has more steps, which could finish the race";
}

TEST_F(GameModeTest, ARaceHaltsWhileThePlayerLooksAtAnotherWindow) {
    auto& mode = Start<ShortRace>();
    Keys::Press(Key::Up);
    application.RunFor(0.5);
    Service<Window>().hasFocus = false;
    application.RunFor(0.5);
    EXPECT_TRUE(FindInScenes<PausePopup>());
    // Compared exactly and with the throttle still held: a halted race may not gain even one step.
    const float time = mode.gameCore.raceClock.pausableTime;
    application.RunFor(1);
    EXPECT_EQ(mode.gameCore.raceClock.pausableTime, time);
}

TEST_F(GameModeTest, TheResultFollowsSoonAfterTheFinish) {
    LevelData level = ShortLevel();
    // The times to beat. A ride on this short track takes more than 2 seconds and far less than
    // 500, so it ends behind the first and ahead of the other two, which gives silver.
    for (const float time : {2.0f, 500.0f, 600.0f})
        level.replays.emplace_back(std::make_shared<Replay>(0.0f))->header.finishTime = time;
    ShortRace& mode = Start<ShortRace>(level);
    Player& player = *mode.currentPlayer();
    Keys::Press(Key::Up);
    for (int i = 0; i < 1800 && !player.hasCrossedFinishLine; ++i) application.RunFrame();
    // The result is due between 0.2 and 1.7 seconds after the finish, so both ends of that span
    // are checked.
    application.RunFor(0.2);
    EXPECT_FALSE(FindInScenes<RaceResult>()) << "he still rolls";
    application.RunFor(1.5);
    ASSERT_TRUE(FindInScenes<RaceResult>());
    EXPECT_FALSE(HUD::isShowingGame());
    EXPECT_EQ(level.meta->progress, ZarvoNet::API::Qrux::LevelProgress::Silver);
    EXPECT_TRUE(player.recording->isFinalized);
    EXPECT_EQ(player.recording->header.finishTime, player.raceTime);
    EXPECT_EQ(mode.results().players.front().time, player.raceTime);
    Press(Key::Escape);
    EXPECT_FALSE(FindInScenes<PausePopup>());

    // A reference to the stored data, so the check after the restart sees the new value without
    // asking again. An attempt is counted by the restart, not by the finish.
    const auto& stats = UserDataManager::Get<ZarvoNet::Qrux::UserData::Stats>().data;
    EXPECT_GT(stats.distanceTraveled, 20);
    EXPECT_EQ(stats.totalAttempts, 0);
    mode.Restart();
    EXPECT_EQ(stats.totalAttempts, 1);
    // The restart counts at once, but the result has left the scenes only after a frame.
    application.RunFrame();
    EXPECT_FALSE(FindInScenes<RaceResult>());
    EXPECT_TRUE(HUD::isShowingGame());
    EXPECT_FALSE(player.recording->isFinalized);
}

TEST_F(GameModeTest, ATapForTheThrottlePressesNothingOfTheResult) {
    Start<ShortRace>();
    Keys::Press(Key::Up);
    // The throttle is still held when the result opens, as by a thumb that has not left the screen
    // yet.
    RunUntil([] { return FindInScenes<RaceResult>(); }, patience, 0);
    application.RunFrame();
    // A click right after the opening has no effect. The same click 0.6 seconds later restarts the
    // race.
    Hand::Click("Restart", 1);
    EXPECT_TRUE(FindInScenes<RaceResult>());
    application.RunFor(0.6);
    Hand::Click("Restart", 1);
    EXPECT_FALSE(FindInScenes<RaceResult>());
}

TEST_F(GameModeTest, WhoFallsOntoTheFinishLineHasFinished) {
    // Different lengths bring the rider to the line at different speeds and at different points
    // within a step.
    for (const float length : {30.0f, 47.0f, 66.0f}) {
        LevelData level(std::make_shared<LevelMeta>());
        level.trackData = TrackGenerator::Build({{.length = length}}, 1);
        ShortRace& mode = Start<ShortRace>(level);
        Player& player = *mode.currentPlayer();
        // Looks one fixed step ahead: the way is speed times the length of a step. True means that
        // the next step would carry the rider over the line.
        const auto isOneStepAway = [&] {
            const float way = player.snapshot.bike.frame.velocity.x * Clock::fixedStepFloat;
            return player.distanceTraveled() + way > mode.gameCore.level->levelData().finishLinePosition();
        };
        Keys::Press(Key::Up);
        for (int i = 0; i < 1800 && !isOneStepAway(); ++i) application.RunFrame();
        // The fall has to come before the line. If the rider had already crossed it, the test
        // would prove nothing.
        ASSERT_FALSE(player.hasCrossedFinishLine);
        player.physics->bike->Crash();
        application.RunFor(2);
        Keys::Release(Key::Up);
        EXPECT_TRUE(player.isRagdolling);
        EXPECT_TRUE(player.recording->isFinalized);
        EXPECT_TRUE(IsFinishTrue(*player.recording)) << length;
        // Leaves no race behind for the next length. The references to the mode and its player are
        // dead from here on.
        mode.object().RemoveNow();
    }
}

TEST_F(GameModeTest, WaitsWhileThePlayerChangesHisClothes) {
    ShortRace& mode = Start<ShortRace>();
    Player& player = *mode.currentPlayer();
    Keys::Press(Key::Up);
    application.RunFor(1.5);
    RiderCustomizeMenu::OpenOver(mode);
    application.RunFor(0.1);
    // Measured after the menu has opened, since the rider may still move until then.
    const float way = player.distanceTraveled();
    EXPECT_GT(way, 1);
    application.RunFor(1);
    EXPECT_EQ(player.distanceTraveled(), way);

    auto& worn = UserDataManager::Get<ZarvoNet::Qrux::UserData::Equipment>().data.rider;
    // Changes the saved clothes while the menu is open. The player has to wear them once it is
    // closed, and the held throttle carries him on.
    worn.isMale = !worn.isMale;
    Press(Key::Escape);
    EXPECT_FALSE(FindInScenes<PausePopup>());
    FindInScenes<RiderCustomizeMenu>()->OnClickClose();
    application.RunFor(1);
    EXPECT_GT(player.distanceTraveled(), way);
    EXPECT_EQ(player.equipment().rider.isMale, worn.isMale);
}

TEST_F(GameModeTest, APausedRaceLeavesNothingBehind) {
    ShortRace& mode = Start<ShortRace>();
    EXPECT_FALSE(Service<ZarvoNet::GlobalSettings>().isSyncingAllowed());
    Press(Key::Escape);
    EXPECT_TRUE(FindInScenes<PausePopup>());
    EXPECT_EQ(application.clock.timeScale, 0);
    // The race is removed while the popup is open. The popup has to go with it, time has to run
    // again and syncing has to be allowed.
    mode.object().RemoveNow();
    EXPECT_FALSE(FindInScenes<PausePopup>());
    EXPECT_EQ(application.clock.timeScale, 1);
    EXPECT_TRUE(Service<ZarvoNet::GlobalSettings>().isSyncingAllowed());
}

TEST_F(GameModeTest, ARideThatIsLeftEarlyCounts) {
    ShortRace& mode = Start<ShortRace>();
    Keys::Press(Key::Up);
    application.RunFor(1.5);
    // Read before the removal, because the player is gone afterwards. It is widened to double for
    // the exact comparison with the statistics.
    const auto way = static_cast<double>(mode.currentPlayer()->distanceTraveled());
    mode.object().RemoveNow();
    const auto& stats = UserDataManager::Get<ZarvoNet::Qrux::UserData::Stats>().data;
    EXPECT_GT(way, 1);
    EXPECT_EQ(stats.distanceTraveled, way);
    EXPECT_GT(stats.timePlayed, 1);
}

TEST_F(GameModeTest, TellsWhyARaceCannotBegin) {
    const auto level = std::make_shared<LevelMeta>();
    // An id without a track behind it, so that loading fails. What counts is that an error is
    // shown and that neither the loading screen nor a mode stays.
    level->id = "nowhere";
    TestTrackMode::StartGame(level, {});
    for (int i = 0; i < 600 && !FindInScenes<GenericErrorPopup>(); ++i) application.RunFrame();
    EXPECT_TRUE(FindInScenes<GenericErrorPopup>());
    application.RunFor(2);
    EXPECT_FALSE(FindInScenes<LoadingScreen>());
    EXPECT_FALSE(FindInScenes<GameMode>());
}

TEST_F(GameModeTest, DevelopersRideTheTracksOfTheCareerWithoutItsRules) {
    // The levels and the career are loaded one after the other, each finished before the next
    // begins.
    for (const auto& load : {LevelManager::LoadBundledLevels, CareerManager::Load}) {
        const auto loaded = load(application.helper());
        while (loaded.isPending()) application.RunFrame();
    }
    // Replaces what StartRace does with a race, so the career's track is opened in the test mode.
    CareerManager::debugStartRace() = TestTrackMode::StartCareerTrack;
    CareerManager::StartRace(1, 2);
    for (int i = 0; i < 1200 && !FindInScenes<TestTrackMode>(); ++i) application.RunFrame();
    ASSERT_TRUE(FindInScenes<TestTrackMode>());
    application.RunFor(2);
    EXPECT_EQ(FindInScenes<TestTrackMode>()->gameCore.level->levelData().meta->id,
              CareerManager::GetCachedTrackId(1, 2));
}

TEST_F(GameModeTest, WhoLooksOnSeesTheClockAndBeginsAnew) {
    GameMode::debug().watchRace = true;
    LevelData level = ShortLevel();
    // A driver rides the level beforehand to give the spectator something to watch. The replay is
    // copied out of the run, which ends with this statement.
    level.replays = {std::make_shared<Replay>(DriverRace::Ride(level, {{}})[0].replay)};
    TestTrackMode& mode = Start<TestTrackMode>(level);
    application.RunFor(3);
    EXPECT_TRUE(HUD::isShowingSpectator());
    EXPECT_EQ(HUD::spectator().lapLabel->object().Find<Text>()->text.substr(0, 5), "LAP 1");
    EXPECT_FALSE(HUD::spectator().timeLabel->text.empty());
    const float time = mode.gameCore.raceClock.pausableTime;
    HUD::spectator().OnClickRestart();
    application.RunFor(0.5);
    // Half a second after the restart the clock has to show less than it did after three seconds
    // of watching.
    EXPECT_LT(mode.gameCore.raceClock.pausableTime, time);
}

TEST_F(GameModeTest, TheNextTrackFollowsInTheCatalogue) {
    // Loads a track by its id, goes on from its result and returns the id of the track that
    // follows. The race is looked up anew at the end, because the button has replaced it.
    const auto finish = [&](const char* id) {
        const auto level = LevelFinder::Find(application.helper(), id);
        while (level.isPending()) application.RunFrame();
        const auto loaded = TrackRace::LoadGame(level.value(), 0);
        while (loaded.isPending()) application.RunFrame();
        RaceResult::Open(*FindInScenes<TrackRace>()).OnClickNext();
        application.RunFor(1);
        const auto& meta = FindInScenes<TrackRace>()->gameCore.level->levelData().meta;
        // A track may come without metadata. An empty id then stands for a track that is not in
        // the catalogue.
        return meta ? meta->id : "";
    };
    EXPECT_EQ(finish("zone1-13"), "zone2-01");
    EXPECT_EQ(finish("zone6-13"), "") << "another one is made";
}

TEST_F(GameModeTest, EightWithNamesOfTheirOwnRaceInTheBackground) {
    const auto started = GameModes::Start("BackgroundMode", ShortLevel());
    while (started.isPending()) application.RunFrame();
    // A set keeps equal names once, so two racers with the same name would make it smaller.
    std::set<std::string> names;
    for (const Player* player : FindInScenes<GameMode>()->gameCore.players()) names.insert(player->username);
    EXPECT_EQ(names.size(), 8u);
    EXPECT_TRUE(HUD::isShowingGame());

    // The finish is set by hand to spare the ride. Escape then has to end the mode.
    FindInScenes<GameMode>()->currentPlayer()->hasCrossedFinishLine = true;
    Press(Key::Escape);
    EXPECT_FALSE(FindInScenes<GameMode>()) << "no result follows";
}

TEST_F(GameModeTest, ACannonShootsTheRiderAtTheSecondThrottle) {
    CannonMode& mode = Start<CannonMode>();
    application.RunFor(0.2);
    Keys::Press(Key::Up);
    // One long press may move on by one state only, from the angle to the power, and must not
    // shoot as well.
    application.RunFor(0.1);  // as long as a finger stays on a key
    Keys::Release(Key::Up);
    application.RunFrame();
    EXPECT_EQ(mode.state, CannonMode::State::PickPower);
    EXPECT_FALSE(mode.gameCore.hasRaceStarted);
    EXPECT_LT(mode.currentPlayer()->distanceTraveled(), 0);
    Press(Key::Up);
    EXPECT_EQ(mode.state, CannonMode::State::Flying);
    EXPECT_TRUE(mode.currentPlayer()->isRagdolling);
    mode.Restart();
    EXPECT_EQ(mode.state, CannonMode::State::PickAngle);

    // A whole round: one tap for the angle, one for the power, then enough time to fly and to
    // land.
    const auto flyToTheFinish = [&] {
        application.RunFor(0.2);
        Press(Key::Up);
        Press(Key::Up);
        application.RunFor(4);
    };
    flyToTheFinish();
    EXPECT_FALSE(HUD::isShowingGame());
    mode.Restart();
    EXPECT_TRUE(HUD::isShowingGame());
    EXPECT_FALSE(HUDTopBar::isShowing());
    // The second flight shows that a restart after a finish leaves a mode that can be played
    // again.
    flyToTheFinish();
    // The plain reference would dangle after the click. This one turns empty when the mode is
    // gone.
    const Ref<CannonMode> race = mode;
    Service<HUDTopBar>().OnClickHome();
    EXPECT_FALSE(race) << "the button in the finish leads out";
}
