/*
 * Follows a best time from the device to the server's board and back, through outages, restarts,
 * changed tracks and a lost database. `Add` stores a time with its run and collects in `told` what
 * the server reports as the best, `Sync` runs frames until nothing is waiting, and `LocalTime` and
 * `TimeOnBoard` look at the two ends. The tests also change the database directly to bring the
 * server into a state that the game does not expect.
 */
#include "engine/core/SceneObject.h"
#include "game/account/AccountCare.h"
#include "game/backend/api/Highscores.h"
#include "game/economy/Wallet.h"
#include "game/levels/LevelDataFormat.h"
#include "game/simulation/HighscoreManager.h"
#include "game/simulation/ReplayDownload.h"
#include "server/Database.h"
#include "server/GameData.h"
#include "tests/game/levels/OnlineTest.h"

using namespace ZarvoNet;

namespace {

class HighscoreManagerTest : public OnlineTest {
protected:
    float LocalTime() const {
        const auto best = HighscoreManager::LoadLocalHighscore(level);
        // Zero stands for no time at all, as no run takes zero seconds.
        return best.isResolved() ? best.value().highscore.time : 0;
    }
    void Add(float time, bool overwriteSlower = true, bool overwriteFaster = false) {
        const Replay run = MakeRun(time);
        // The run is passed by its address, so it has to live until the adding is settled. The
        // callback may come later, with the server's answer, or with nothing when there is none.
        Settle(HighscoreManager::AddHighscore({.highscore = {{time}, level},
                                               .overwriteSlowerScore = overwriteSlower,
                                               .overwriteFasterScore = overwriteFaster},
                                              &run, [this](auto best) { told.push_back(best); }));
    }
    // Runs until the server has heard of everything.
    void Sync() {
        // Gives up after 1000 frames, so that a server without an answer fails the test instead of
        // hanging it.
        for (int i = 0; HighscoreManager::HasUnsyncedScore(level) && i < 1000; ++i) application->RunFrame();
    }

    void SynchronizeWallet() {
        if (!Wallet().isLoaded()) Settle(Qrux::Wallet::Load(application->helper()));
        EXPECT_TRUE(Settle(Wallet().Synchronize()).isResolved());
    }
    static Qrux::Wallet& Wallet() { return Engine::Service<Qrux::Wallet>(); }
    std::optional<double> TimeOnBoard() const {
        return BackEnd::Database(database).Find<double>("SELECT time FROM scores WHERE boardId = ?", level);
    }
    // Gives the server another shape of the track; an empty file stands for that of the game.
    void SetTrack(const std::string& file) {
        BackEnd::Database(database).Run("UPDATE levels SET file = ? WHERE id = ?", BackEnd::Bytes{file},
                                        level);
    }

    std::vector<std::optional<double>> told;  // to whoever has added a time and waits
    const std::string level = BackEnd::GameData::Levels().front();
    const TestClient anna = SignUp();
};

}  // namespace

TEST_F(HighscoreManagerTest, TheOldTimeDecidesWhetherANewOneCounts) {
    StopServer();
    Start(phone, anna);
    struct Case {
        float time;
        bool overwriteSlower, overwriteFaster;
        float kept;
    };
    EXPECT_FALSE(HighscoreManager::HasLocalHighscore(level));
    for (const auto& [time, slower, faster, kept] :
         {Case{60, false, false, 60}, Case{50, false, false, 60}, Case{61, true, false, 60},
          Case{59, true, false, 59}, Case{58, false, true, 59}, Case{62, false, true, 62},
          Case{70, true, true, 70}}) {
        Add(time, slower, faster);
        EXPECT_EQ(LocalTime(), kept) << time;
    }
}

TEST_F(HighscoreManagerTest, ATimeWaitsForTheServerEvenWhenTheGameEnds) {
    StopServer();
    Start(phone, anna);
    Add(41);
    application->RunFor(1);
    // The callback is answered even without a server, but with no time.
    EXPECT_EQ(told, std::vector{std::optional<double>()});
    StartServer();
    // A new game on the same device has to find the waiting time in its files.
    Start(phone, anna);
    HighscoreManager::SyncNow();
    EXPECT_EQ(LocalTime(), 41);
    application->RunFor(15);
    EXPECT_FALSE(HighscoreManager::HasUnsyncedScore(level));
    EXPECT_EQ(LocalTime(), 41);

    const TestClient bo = SignUp();
    Start(tablet, bo);
    const auto board = Settle(API::Qrux::GetLeaderboard::SendRequest(application->helper(), {level}));
    ASSERT_EQ(board.value().highscores.size(), 1u);
    EXPECT_EQ(board.value().highscores.front().time, 41);
    const auto ghosts = Settle(ReplayDownload::Download(application->helper(), level, {anna.userId}));
    // The run itself has reached the server too, byte for byte, and another player can race
    // against it.
    EXPECT_EQ(ghosts.value().at(anna.userId)->Serialize(), MakeRun(41).Serialize());

    Start(phone, anna);
    // Another device has been faster: the server does not want this one, and says so.
    anna.Upload<API::Qrux::SetHighscore>({.boardIds = {level}, .time = 39}, MakeRun(39).Serialize());
    // 40 beats the 41 on this device, so it is kept and sent. The server answers with its 39,
    // which then replaces it here.
    Add(40);
    Sync();
    EXPECT_EQ(told.back(), 39);
    EXPECT_EQ(LocalTime(), 39);
}

// The track has another shape since, or the run was no good from the beginning.
TEST_F(HighscoreManagerTest, ATimeThatNobodyCanRideIsNoLongerTheBest) {
    Start(phone, anna);
    Add(41);
    Sync();
    for (const bool isPossible : {true, false}) {
        // The callback judges the stored run. When it says no, the time goes as well, and so the
        // slower 42 can count afterwards.
        HighscoreManager::KeepPossible(level, [=](const Replay&) { return isPossible; });
        EXPECT_EQ(LocalTime(), isPossible ? 41 : 0);
    }
    Add(42);
    EXPECT_EQ(LocalTime(), 42);
}

// A friend's server may have the tracks of an older game.
TEST_F(HighscoreManagerTest, AServerThatRefusesATimeTakesItWhenItHasTheSameTrack) {
    // The second track of the game is put under the id of the first, so the run does not fit what
    // the server knows.
    const std::string otherTrack =
        LevelDataFormat::Write(BackEnd::GameData::ReadLevel(BackEnd::GameData::Levels().at(1)));
    SetTrack(otherTrack);
    Start(phone, anna);
    SynchronizeWallet();
    Add(41);
    Sync();
    // A refused time no longer waits, or the game would send it over and over.
    EXPECT_FALSE(HighscoreManager::HasUnsyncedScore(level));
    EXPECT_EQ(told, std::vector{std::optional<double>()});
    application->RunFor(20);
    EXPECT_FALSE(TimeOnBoard());

    Start(phone, anna);  // it is not asked again
    SynchronizeWallet();
    EXPECT_FALSE(HighscoreManager::HasUnsyncedScore(level));
    EXPECT_EQ(LocalTime(), 41);

    StopServer();
    SetTrack("");
    StartServer();
    // In this exchange the game learns that the server's track is the right one now, and the
    // refused time waits again.
    SynchronizeWallet();
    EXPECT_TRUE(HighscoreManager::HasUnsyncedScore(level));
    Sync();
    EXPECT_EQ(TimeOnBoard(), 41);
    const auto run = Settle(HighscoreManager::LoadLocalRun(application->helper(), level));
    EXPECT_EQ(run.value()->Serialize(), MakeRun(41).Serialize());
}

TEST_F(HighscoreManagerTest, AServerThatIsPutBackToAnEarlierDayGetsTheRunsThatItLacks) {
    Start(phone, anna);
    Engine::SceneObject::Create("Account").Add<AccountCare>();
    Settle(Qrux::Wallet::Load(application->helper()));
    Wallet().EarnSoft(1);
    // The copy below is made after this exchange and before the run, so it knows the wallet but
    // not the 41.
    SynchronizeWallet();
    SaveDatabase();
    Add(41);
    Sync();
    PutDatabaseBack();
    const auto rename = [&](const std::string& from, const std::string& to) {
        BackEnd::Database(database).Run("ALTER TABLE " + from + " RENAME TO " + to);
    };
    // The server's table of scores is gone for now, so the first attempt to send the run again
    // must fail without being the last.
    rename("scores", "damaged");  // at first it has a problem
    SynchronizeWallet();
    application->RunFor(15);
    rename("damaged", "scores");
    Start(phone, anna);
    HighscoreManager::SyncNow();
    application->RunFor(15);
    EXPECT_EQ(TimeOnBoard(), 41);
}

// His own track cannot tell whether anybody has ridden it. The server can: it forgets what is no longer
// possible.
TEST_F(HighscoreManagerTest, ATimeOfAnotherDeviceStaysForAsLongAsTheServerHasIt) {
    const auto ride = [&](float time) {
        HighscoreManager::KeepPossible(level, [](const Replay&) { return true; });
        Add(time);
    };
    anna.Upload<API::Qrux::SetHighscore>({.boardIds = {level}, .time = 39}, MakeRun(39).Serialize());
    Start(phone, anna);
    // 55 is the best that this device knows, until the server answers with the 39 of the other
    // one.
    ride(55);
    Sync();
    EXPECT_EQ(LocalTime(), 39);
    StopServer();
    // Offline there is nobody to ask whether 39 still stands, so it stays.
    ride(54);
    EXPECT_EQ(LocalTime(), 39);
    StartServer();
    Sync();
    EXPECT_EQ(LocalTime(), 39);

    BackEnd::Database(database).Run("DELETE FROM scores");
    // Slower than the 39 here, but the server no longer has that one. Its answer makes 53 the best
    // on both sides.
    ride(53);
    Sync();
    EXPECT_EQ(LocalTime(), 53);
    EXPECT_EQ(TimeOnBoard(), 53);
}
