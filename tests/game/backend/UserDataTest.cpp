/*
 * Takes one player's records through two devices, restarts and lost connections and checks which
 * value survives. Start runs the game on a device's folder and loads before it uploads, Change
 * edits and saves the garage, and SendFromElsewhere writes to the server past the running game's
 * records. Fields are merged one by one according to their times, so the order of the calls is
 * part of what a test says. The two loading tests at the end do without the real server in order
 * to count requests or to answer them in a chosen order.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/net/WebRequest.h"
#include "game/account/Account.h"
#include "game/backend/ErrorUtil.h"
#include "game/backend/GamePaths.h"
#include "game/backend/UserData.h"
#include "game/backend/UserDataUtil.h"
#include "game/backend/api/Accounts.h"
#include "game/economy/records/Career.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/economy/records/Versus.h"
#include "game/foundation/FileUtil.h"
#include "tests/WebServer.h"
#include "tests/game/levels/OnlineTest.h"

#include <thread>

using namespace ZarvoNet;
using Engine::Promise;

namespace {

// A record made for these tests that other players may download, unlike Diary below. The described
// fields travel singly, under ids such as "Garage+level".
struct Garage : IPublicUserData {
    std::vector<std::string> bikes;
    std::string favourite = "none";
    int level = 1;
    // Nothing is combined here, so the newest value of each field simply counts.
    void Join(const Garage&, const Garage&) {}
    ENGINE_DESCRIBE(Garage, (IPublicUserData), bikes, favourite, level)
};

struct Diary : IUserData {
    std::string text;
    void Join(const Diary&, const Diary&) {}
    ENGINE_DESCRIBE(Diary, (IUserData), text)
};

// Registers both types before any test runs, since UserDataManager goes through the records it
// knows when it loads and uploads.
[[maybe_unused]] const bool isUserData = UserDataManager::Add<Garage>() && UserDataManager::Add<Diary>();

// A player with two devices and one account.
class UserDataTest : public OnlineTest {
protected:
    // Starts the game anew on a device, with all that it does by itself.
    void Start(const TemporaryFolder& device, bool isOnline = true) {
        // The clock of each run begins at the real time, and a later run's changes are to be newer.
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        OnlineTest::Start(device, player);
        // Nothing is expected to listen there, which stands for a lost connection. It is set after
        // the game has started but before loading sends its first request.
        if (!isOnline) Engine::Service<GlobalSettings>().serverUrl = "http://127.0.0.1:1/";
        UserDataManager::LoadAll(application->helper()).Done(UserDataManager::UploadUserData);
        application->RunFor(0.2);
        // Must hold offline as well, as loading then makes do with the files. A failure here
        // leaves only this method, not the test that called it.
        ASSERT_TRUE(UserDataManager::didLoadAll());
    }
    // Changes the player's garage and saves it.
    void Change(const std::function<void(Garage&)>& change) {
        change(garage());
        // Changing the data alone stores nothing; Save does, and the frames after it leave time
        // for the file and the upload.
        UserDataManager::Get<Garage>().Save();
        application->RunFor(0.1);
    }
    // Another device changes the level.
    void SendFromElsewhere(const std::string& level) {
        // Goes straight to the server, so the record in memory does not learn of it. The timestamp
        // lies in 2020, hence what the player changes at the real time is newer.
        API::Qrux::SetUserData::SendRequest(
            application->helper(),
            {{{.id = "Garage+level", .value = level, .timestamp = 1'600'000'000'000}}});
        application->RunFor(0.1);
    }
    static Garage& garage() { return UserDataManager::Get<Garage>().data; }

    // Some tests empty its userId to play as a guest.
    TestClient player = SignUp();
};

}  // namespace

TEST_F(UserDataTest, EachFieldEndsWithItsNewestValueOnBothDevices) {
    Start(phone);
    Change([](Garage& garage) { garage.level = 2; });
    Start(tablet);
    EXPECT_EQ(garage().level, 2);

    Start(phone, false);
    Change([](Garage& garage) {
        garage.bikes = {"Kite"};
        garage.favourite = "Kite";
    });
    // The tablet changes the favourite after the phone did, so Wolf has to win, while bikes and
    // level were each changed on one device only.
    Start(tablet, false);
    Change([](Garage& garage) {
        garage.level = 3;
        garage.favourite = "Wolf";
    });

    // The phone needs its second turn: it sends its changes first, the tablet then fetches them
    // and sends its own, and only afterwards can the phone receive those.
    for (const TemporaryFolder* device : {&phone, &tablet, &phone}) Start(*device);
    for (const TemporaryFolder* device : {&phone, &tablet}) {
        Start(*device);
        EXPECT_EQ(garage().bikes, std::vector<std::string>{"Kite"});
        EXPECT_EQ(garage().favourite, "Wolf");
        EXPECT_EQ(garage().level, 3);
    }
}

TEST_F(UserDataTest, ADeviceThatHasNotSeenTheAccountYetChangesNothingThatIsThere) {
    Start(phone);
    Change([](Garage& garage) { garage.level = 9; });
    // The tablet's levels 2 and 3 are newer than the 9, but were set without knowledge of the
    // account's data, so they must give way. The second run starts from the file of the first, so
    // this has to be remembered across a restart.
    for (int run = 0; run < 2; ++run) {
        Start(tablet, false);
        Change([&](Garage& garage) {
            garage.level = 2 + run;
            garage.favourite = "Wolf";
        });
    }
    Start(tablet);
    EXPECT_EQ(garage().level, 9);
    Start(phone);
    EXPECT_EQ(garage().level, 9);
    EXPECT_EQ(garage().favourite, "Wolf");  // which the server did not know
}

TEST_F(UserDataTest, AValueThatCannotBeReadStaysUntilThePlayerChangesIt) {
    Start(phone);
    // Reads the raw text from the server, past the record, to show what is really stored there.
    const auto onServer = [&] {
        const auto data = API::Qrux::GetUserData::SendRequest(application->helper(), {{"Garage+level"}, {}});
        application->RunFor(0.1);
        return data.value().fields.at("Garage+level");
    };
    SendFromElsewhere(R"({"ofANewerVersion":7})");
    Start(phone);
    Start(phone);  // from the file
    // An object cannot be read as a number, so the game goes on with the default of 1.
    EXPECT_EQ(garage().level, 1);
    // Saving another field must not send that default over the value that could not be read.
    Change([](Garage& garage) { garage.favourite = "Kite"; });
    EXPECT_EQ(onServer(), R"({"ofANewerVersion":7})");
    Change([](Garage& garage) { garage.level = 2; });
    EXPECT_EQ(onServer(), "2");
}

TEST_F(UserDataTest, AValueThatIsDamagedCostsNothing) {
    const auto career = []() -> auto& {
        return UserDataManager::Get<Qrux::UserData::Career>();
    };
    Start(phone, false);
    for (const char* damaged : {"true", "won"}) {
        career().data.zones = {{.trackProgressByIndex = {{.won = true}}, .zoneNumber = 1}};
        career().Save();
        application->RunFrame();
        const auto file = GamePaths::userData().WithFileName("Unencrypted-Career.qrux").unsafePath();
        std::string text = Engine::ReadFile(file);
        // One round spoils a value and the other a field's name, which may still be readable JSON
        // but must be noticed too. at throws if the text is not found, so the test cannot pass on
        // an undamaged file.
        text.at(text.find(damaged)) = 'x';
        Engine::ReplaceFile(file, text);
        Start(phone, false);
        EXPECT_TRUE(career().data.GetTrackProgress(1, 0)->won) << damaged;
        // It is 1 in both rounds, so the count begins anew with each start.
        EXPECT_EQ(Utils::FileUtil::damagedRecordCount(), 1);
    }
}

TEST_F(UserDataTest, ACopyStandsInForTheFileAndNoOlderGameDoes) {
    const auto trophies = []() -> int& {
        return UserDataManager::Get<Qrux::UserData::Versus>().data.trophies;
    };
    const auto save = [&](int count) {
        trophies() = count;
        UserDataManager::Get<Qrux::UserData::Versus>().Save();
        application->RunFrame();
    };
    Start(phone, false);
    const Utils::Path older = GamePaths::userData().WithFileName("Unencrypted-Versus.qrux");
    const Utils::Path own = older.WithFileName("Unencrypted-Versus-" + player.userId + ".qrux");
    save(5);
    own.Move(older);
    // With the copy gone too, only the file under the older name, which lacks the userId, can
    // supply the 5.
    std::filesystem::remove(Engine::CopyOf(own.unsafePath()));
    Start(phone, false);
    EXPECT_EQ(trophies(), 5);
    save(7);
    // This time the copy remains and has to supply the 7, rather than the 5 that was saved under
    // the older name.
    std::filesystem::remove(own.unsafePath());
    Start(phone, false);
    EXPECT_EQ(trophies(), 7);
}

TEST_F(UserDataTest, ARunningGameHearsOfOtherDevicesWithoutAskingAllTheTime) {
    Start(phone);
    SendFromElsewhere("7");
    // After 15 seconds LoadAll does not yet fetch anything new, so the second round still finds 1.
    // After 25 seconds in all it asks the server again and gets the 7.
    for (const int seconds : {15, 10}) {
        EXPECT_EQ(garage().level, 1);
        application->clock.Advance(seconds);
        UserDataManager::LoadAll(application->helper());
        application->RunFor(0.1);
    }
    EXPECT_EQ(garage().level, 7);
}

TEST_F(UserDataTest, AClockThatWasSetBackLosesNoChange) {
    Start(phone);
    Change([](Garage& garage) { garage.level = 2; });
    Start(phone, false);
    // By this clock the next change would be years older than the 2 already stored. It must still
    // count as newer, both here and on the server.
    application->clock.DriveByHand(Engine::DateTime::FromDate(2020, 1, 1));
    Change([](Garage& garage) { garage.level = 3; });
    Start(phone);
    EXPECT_EQ(garage().level, 3);
    Start(tablet);
    EXPECT_EQ(garage().level, 3);
}

TEST_F(UserDataTest, WhoEndsAnOldMatchBeforeHeHasHeardOfTheNextOneKeepsThat) {
    using Qrux::UserData::Versus;
    const auto beginMatch = [&](const std::string& id, int day) {
        // Set before SetChallenge, since nothing else here stores the record.
        UserDataManager::Get<Versus>().data.timerStartedDate = Engine::DateTime::FromDate(2026, 5, day);
        Versus::SetChallenge({.challenge = Challenge{.id = id}});
        application->RunFor(0.1);
    };
    Start(phone);
    beginMatch("first", 5);
    Start(tablet);
    beginMatch("second", 6);
    Start(phone, false);
    // The phone clears the first match later than the tablet began the second, so by time alone
    // the clearing would win and wipe out a match that the phone has not heard of.
    Versus::ClearChallenge();
    for (const TemporaryFolder* device : {&phone, &tablet}) {
        Start(*device);
        EXPECT_EQ(UserDataManager::Get<Versus>().data.currentChallengeId, "second");
    }
}

TEST_F(UserDataTest, WhatTwoDevicesWonInTheSameMomentStays) {
    const auto sendFromElsewhere = [&](const std::string& tracks, int64_t time) {
        const std::string zones = R"([{"trackProgressByIndex":[)" + tracks + "]}]";
        API::Qrux::SetUserData::SendRequest(application->helper(),
                                            {{{.id = "Career+zones", .value = zones, .timestamp = time}}});
        application->RunFor(0.1);
    };
    constexpr int64_t future = 4'000'000'000'000;  // so the next change follows it by a millisecond
    Start(phone);
    sendFromElsewhere("", future);
    Start(phone);
    sendFromElsewhere(R"({"won":true})", future + 1);
    auto& record = UserDataManager::Get<Qrux::UserData::Career>();
    // Track 1 is won here with the same timestamp that track 0 got from elsewhere. Neither value
    // is newer, so taking one of them whole would lose a win; the two have to be joined.
    record.data.UpdateProgress(1, 1, 0, true);
    record.Save();
    application->RunFor(0.1);
    // Long enough for LoadAll to ask the server again.
    application->clock.Advance(25);
    UserDataManager::LoadAll(application->helper());
    application->RunFor(0.1);
    for (const int track : {0, 1}) EXPECT_TRUE(record.data.GetTrackProgress(1, track)->won) << track;
}

TEST_F(UserDataTest, SigningInAgainSendsWhatTheDeviceStillHadOfTheAccount) {
    Start(phone, false);
    Change([](Garage& garage) { garage.favourite = "made before"; });  // nothing is known of the account yet
    // Brings the device up to date with the account, so that the level set offline next is an
    // ordinary change waiting to be sent.
    Start(phone);
    Start(phone, false);
    Change([](Garage& garage) { garage.level = 5; });

    // Without a userId the game runs as a guest, whose level of 100 must not get into the account
    // later.
    const std::string userId = std::exchange(player.userId, {});
    Start(phone);
    Change([](Garage& garage) { garage.level = 100; });  // as nobody in particular
    player.userId = userId;
    SignIn(player);
    Account::Load(application->helper());
    application->RunFor(0.2);
    // The 5 was only on this device until now; the tablet below shows that signing in also sent
    // it.
    EXPECT_EQ(garage().level, 5);
    Start(tablet);
    EXPECT_EQ(garage().level, 5);
}

TEST_F(UserDataTest, NobodyIsBeyondTheLastLevelWhateverTheServerSays) {
    using ZarvoNet::Qrux::UserData::PlayerProgression;
    // The largest 32-bit int, sent without the game's own records. The limit has to hold both when
    // the player's own data is loaded and when it is downloaded as someone else's.
    player.Ask<API::Qrux::SetUserData>({{{"PlayerProgression+level", "2147483647", true, 1}}});
    Start(phone);
    EXPECT_EQ(UserDataManager::Get<PlayerProgression>().data.level, PlayerProgression::maxLevel);
    const auto seenByOthers = UserData<PlayerProgression>::Download(application->helper(), player.userId);
    application->RunFor(0.1);
    EXPECT_EQ(seenByOthers.value()->level, PlayerProgression::maxLevel);
}

TEST_F(UserDataTest, TheGameGoesOnWhenTheServerIsBack) {
    Start(phone);
    StopServer();
    const auto away = API::GetServerTime::SendRequest(application->helper());
    // Also runs the frames in which the request above fails, so its failure can be read only after
    // this.
    Change([](Garage& garage) { garage.level = 2; });
    EXPECT_EQ(ErrorUtil::GetUserMessage(away.failure()),
              Engine::Localisation::Text("Errors/NoConnectionDetails"));

    StartServer();
    // The change made without a connection was kept, and this call sends it.
    UserDataManager::UploadUserData();
    application->RunFor(0.1);
    Start(tablet);
    EXPECT_EQ(garage().level, 2);
}

TEST_F(UserDataTest, OthersSeeThePublicRecordsAlsoWithoutTheServer) {
    Start(phone);
    Change([](Garage& garage) { garage.favourite = "Kite"; });
    UserDataManager::Get<Diary>().data.text = "secret";
    UserDataManager::Get<Diary>().Save();
    application->RunFor(0.1);

    // The tablet then plays as a guest, for whom the player of the phone is somebody else.
    const std::string userId = std::exchange(player.userId, {});
    // The argument serves only to name the record's type; its value is not used.
    const auto read = [&]<class T>(T) {
        const auto record = UserData<T>::Download(application->helper(), userId);
        application->RunFor(0.1);
        return *record.value();
    };
    Start(tablet);
    EXPECT_EQ(read(Garage()).favourite, "Kite");
    // The Diary is not public, so others get an empty record instead of the text.
    EXPECT_EQ(read(Diary()).text, "");

    Start(tablet, false);
    application->clock.Advance(60);
    EXPECT_EQ(read(Garage()).favourite, "Kite");

    const Utils::Path file = GamePaths::otherPlayersData().WithFileName(userId + "-Garage.qrux");
    // Broken JSON leads to the default values, and the file is removed so that it is not read
    // again.
    file.WriteData("{");
    Start(tablet, false);
    EXPECT_EQ(read(Garage()).favourite, "none");
    EXPECT_FALSE(file.Exists());

    file.WriteData("{}");
    for (const int days : {6, 8}) {
        // Advances to the given day rather than by it: the second round adds the two days from 6
        // to 8. The file is kept at 6 days and gone at 8.
        application->clock.Advance(days * 24 * 60 * 60 - application->clock.realTime());
        Utils::UserDataUtil::DeleteOtherPlayersData(application->helper());
        application->RunFor(0.1);
        EXPECT_EQ(file.Exists(), days == 6);
    }
}

TEST(UserDataLoadingTest, NothingIsSavedBeforeAllIsLoadedAndAllShareOneRequest) {
    const TemporaryFolder folder;
    const WebServer server(
        [](const auto&) { return WebServer::Answer{R"({"serverTime":1700000000000,"result":1})"}; });
    Engine::Application application({.dataFolder = folder.path});
    Engine::Service<GlobalSettings>().serverUrl = server.address();
    Engine::Service<GlobalSettings>().credential = Credential{.userId = "me"};
    auto& garage = UserDataManager::Get<Garage>();
    garage.data.level = 5;
    // Saved before anything was loaded, so it must not reach the disk; the folder checked at the
    // end does not even exist.
    garage.Save();
    const auto first = UserDataManager::LoadAll(application.helper());
    // Called while the first load is still under way, it joins that one, and both promises settle
    // with a single request.
    const auto second = UserDataManager::LoadAll(application.helper());
    application.RunFor(0.2);
    EXPECT_TRUE(first.isResolved() && second.isResolved());
    EXPECT_EQ(server.requests().size(), 1u);
    EXPECT_FALSE(std::filesystem::exists(GamePaths::userData().dir));
}

TEST(UserDataLoadingTest, WhatComesForAnEarlierAccountIsTooLate) {
    Engine::Application application({.dataFolder = {}});
    std::vector<Engine::Deferred<Engine::WebAnswer>> requests;
    // Holds back each request until the test answers it through its Deferred.
    Engine::WebRequest::substitute() = [&](const auto&) { return requests.emplace_back().promise(); };
    for (const char* userId : {"guest", "me"}) {
        Engine::Service<GlobalSettings>().credential = Credential{.userId = userId};
        UserDataManager::ClearMemoryCache();
        UserDataManager::LoadAll(application.helper());
        application.RunFor(0.1);
    }
    ASSERT_EQ(requests.size(), 2u);
    const std::string start = R"({"serverTime":1700000000000,"result":1,"fields":{"Garage+level":{"value":")",
                      end = R"(","timestamp":1600000000000}}})";
    // The current account is answered first, with 2. The 9 for the earlier account comes
    // afterwards and must be dropped, although both answers carry the same timestamp.
    for (const int account : {1, 0}) {
        requests.at(static_cast<size_t>(account)).Resolve({200, start + (account == 0 ? "9" : "2") + end});
        application.RunFor(0.1);
        EXPECT_EQ(UserDataManager::Get<Garage>().data.level, 2);
    }
}
