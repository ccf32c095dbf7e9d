/*
 * Checks that drafts of tracks survive being edited on several devices, offline, and with a server
 * that stops, fails or falls back to an older state. A device is a folder, and Open starts the
 * game on it. An edit is first saved there and uploaded while the application runs, so the tests
 * choose when the server hears of it by running time or by stopping the server. Seeds of levels
 * tell the versions apart. Versions that were made apart end up as two drafts, while one that
 * follows another replaces it.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "game/account/AccountCare.h"
#include "game/backend/ErrorUtil.h"
#include "game/economy/Wallet.h"
#include "game/foundation/FileUtil.h"
#include "game/foundation/TimeUtil.h"
#include "game/levels/DraftManager.h"
#include "game/levels/LevelManager.h"
#include "server/Database.h"
#include "tests/game/levels/OnlineTest.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>

using namespace ZarvoNet::API::Qrux;
using Draft = DraftManager::Draft;

namespace {

class DraftManagerTest : public OnlineTest {
protected:
    // Starts the game with its store, and gives the server the time to answer.
    void Open(const TemporaryFolder& device, const TestClient& player) {
        // Opening a device a second time is a restart: what the store then knows comes from the
        // folder and the server.
        Start(device, player);
        Engine::Service<DraftManager>();
        application->RunFor(0.2);
    }
    static DraftManager& drafts() { return Engine::Service<DraftManager>(); }
    static const Draft& only() {
        EXPECT_EQ(drafts().manifest().size(), 1u);
        // Throws on an empty list, so the test ends here instead of reading past the end.
        return drafts().manifest().at(0);
    }

    // An edit shows in the seed. It was made a second ago, as a fast run is ahead of the server's clock.
    static Engine::Promise<> Edit(const Draft& draft, int seed) {
        const Engine::DateTime now = Engine::Application::Current().clock.utcNow();
        draft->modified = (now - Engine::TimeSpan::Seconds(1)).ToLocal();
        // A fresh level with nothing but the seed set, so the seed alone identifies the version.
        LevelData level;
        level.seed = seed;
        // Not waited for. The caller decides whether to settle the save or to let something happen
        // in the middle of it.
        return drafts().Save(draft, level);
    }
    Draft Make(const std::string& name, int seed) {
        const Draft draft = DraftMeta::New();
        draft->name = name;
        // The draft is saved on the device after this, but the upload may still be on its way.
        // Tests that need it on the server run on for 0.2 seconds.
        EXPECT_TRUE(Settle(Edit(draft, seed)).isResolved());
        return draft;
    }
    // -1 for a draft that cannot be loaded.
    int SeedOf(const Draft& draft) {
        const auto level = Settle(drafts().Load(draft));
        return level.isResolved() ? level.value().seed : -1;
    }
    std::vector<std::string> NamesOnServer(const TestClient& player) const {
        std::vector<std::string> names;
        // Asks the server directly and not through the store, so it shows what has really arrived
        // there.
        for (const auto& draft : player.Ask<GetLevelDrafts>().drafts) names.push_back(draft.name);
        return names;
    }
    // The versions that the server has, by the names of their drafts, as any device shows them.
    std::multimap<std::string, int> Seeds() {
        // Fetches the server's list first, then loads each draft that is left. Both change what
        // the device knows, so some tests call this just to bring a device up to date. Two drafts
        // of one name both stay in the result.
        const auto manifest = Settle(DraftManager::GetManifest(application->helper()));
        std::multimap<std::string, int> seeds;
        for (const Draft& draft : manifest.value())
            if (!draft->isDeleted) seeds.emplace(draft->name, SeedOf(draft));
        return seeds;
    }
    /// Ends the game, and makes a folder what another one is.
    void Replace(const std::filesystem::path& folder, const std::filesystem::path& by) {
        // The game must have ended before its folder goes, or it could still write there. There is
        // no application afterwards until the next Open.
        application.reset();
        std::filesystem::remove_all(folder);
        std::filesystem::copy(by, folder, std::filesystem::copy_options::recursive);
    }
    void WaitForNextTry() {
        // After a failure the store waits 30 seconds, and 31 are just past that.
        application->clock.Advance(31);
        application->RunFor(0.2);
    }

    // Signed up for each test anew, so no drafts of another test are in the account.
    const TestClient player = SignUp();
};

// Not the server's. A program asks for its zone only once, so it is set before any test.
[[maybe_unused]] const int zone = setenv("TZ", "JST-9", 1);

using Names = std::vector<std::string>;
using Seeds = std::multimap<std::string, int>;

}  // namespace

TEST_F(DraftManagerTest, WhatWasMadeOfflineReachesTheServerAndOtherDevices) {
    // Stopped before the draft exists, so both edits are made without a server.
    StopServer();
    Open(phone, player);
    const Draft draft = Make("Dune", 7);
    draft->environment = LevelEnvironmentType::Iceland;
    Settle(Edit(draft, 8));
    application->RunFor(0.2);
    EXPECT_FALSE(draft->isUploaded);
    // Until the server has it, a draft lies in the folder for new ones.
    EXPECT_EQ(draft->localPath().dir.filename(), "New");

    StartServer();
    WaitForNextTry();
    EXPECT_EQ(NamesOnServer(player), Names{"Dune"});
    EXPECT_EQ(player.Ask<GetLevelDrafts>().drafts.front().environment, "iceland");
    // With the upload the files move out of the folder for new drafts. The path must lead to them,
    // and the empty folder must be gone.
    EXPECT_TRUE(draft->isUploaded);
    EXPECT_EQ(draft->id, player.Ask<GetLevelDrafts>().drafts.front().id);
    EXPECT_TRUE(draft->localPath().Exists());
    EXPECT_FALSE(GamePaths::newLevelDrafts().Exists());

    Open(tablet, player);
    EXPECT_TRUE(Settle(DraftManager::GetManifest(application->helper())).isResolved());
    EXPECT_EQ(only()->environment, LevelEnvironmentType::Iceland);
    const auto rename = [&](const std::string& from, const std::string& to) {
        // Without its table the server can answer only with an error. The name is put back later
        // to show that the failed load did not spoil the draft.
        BackEnd::Database(database).Run("ALTER TABLE " + from + " RENAME TO " + to);
    };
    rename("drafts", "damaged");
    EXPECT_EQ(Settle(drafts().Load(only())).failure().message, "The server has a problem");
    rename("damaged", "drafts");
    // 8 is the second edit, so the upload took the state at the time of sending and not the first
    // one.
    EXPECT_EQ(SeedOf(only()), 8);
}

TEST_F(DraftManagerTest, WhereTheDeviceHasLostItsEditTheServersVersionOpens) {
    Open(phone, player);
    Make("Dune", 1);
    application->RunFor(0.2);
    StopServer();
    // Saved on the phone alone, as the server is down.
    Settle(Edit(only(), 2));
    // Damages each copy that the device keeps of the file, so it has nothing of its own left to
    // fall back on.
    for (const Utils::Path& file : Utils::FileUtil::VersionsOf(only()->localPath()))
        file.WriteData("damaged");
    StartServer();
    Open(phone, player);
    EXPECT_EQ(SeedOf(only()), 1);
}

TEST_F(DraftManagerTest, TheNewestEditSurvivesAServerThatDiesAtAnyMoment) {
    // Each round stops the server a frame later after the second edit, which reaches the upload at
    // another point. Each has a new account and folder of its own.
    for (int frames = 0; frames < 6; ++frames) {
        const TemporaryFolder device;
        const TestClient someone = SignUp();
        Open(device, someone);
        const Draft draft = Make("Dune", 1);
        if (frames % 2 == 0) application->RunFor(0.2);  // the server knows an older state
        // Not settled, so the save and the upload may both be under way when the server dies.
        Edit(draft, 2);
        for (int i = 0; i < frames; ++i) application->RunFrame();
        StopServer();
        // The newest edit is made while the server is down, whatever became of the one before.
        Settle(Edit(draft, 3));
        application->RunFor(0.2);

        Open(device, someone);
        // First read without the server, to show that the device itself kept the edit, then again
        // after the server is back.
        EXPECT_EQ(SeedOf(only()), 3) << frames;
        StartServer();
        Open(device, someone);
        EXPECT_EQ(SeedOf(only()), 3) << frames;
        const std::string id = only()->id;
        EXPECT_FALSE(only()->hasUnsentEdits) << frames;

        Open(tablet, someone);
        Settle(DraftManager::GetManifest(application->helper()));
        // Looked up by its id, so a copy that was split off by mistake would not be taken for it.
        const auto here = std::ranges::find(drafts().manifest(), id, &DraftMeta::id);
        ASSERT_NE(here, drafts().manifest().end()) << frames;
        EXPECT_EQ(SeedOf(*here), 3) << frames;
    }
}

TEST_F(DraftManagerTest, LoadsWhatAnotherDeviceHasChanged) {
    Open(phone, player);
    Make("Dune", 1);
    application->RunFor(0.2);

    Open(tablet, player);
    Settle(DraftManager::GetManifest(application->helper()));
    EXPECT_EQ(SeedOf(only()), 1);
    // Renamed as well as edited, so the phone has to take over both the list entry and the level.
    only()->name = "Ridge";
    Edit(only(), 2);
    application->RunFor(0.2);

    Open(phone, player);
    application->clock.Advance(60);
    const auto modified = player.Ask<GetLevelDrafts>().drafts.front().modified;
    Settle(DraftManager::GetManifest(application->helper()));
    EXPECT_EQ(only()->name, "Ridge");
    EXPECT_EQ(SeedOf(only()), 2);
    application->RunFor(0.2);
    // If loading counted as an edit, the phone would send the draft back and move this date.
    EXPECT_EQ(player.Ask<GetLevelDrafts>().drafts.front().modified, modified);  // loading is no edit

    StopServer();
    // Without a server the level can only come from the phone, so the load before must have kept
    // it there.
    Open(phone, player);
    EXPECT_EQ(SeedOf(only()), 2);
}

TEST_F(DraftManagerTest, AnEditFollowsWhatWasLoadedWhileTheServerWasToldAllAgain) {
    Open(phone, player);
    Make("Dune", 1);
    application->RunFor(0.2);
    Open(tablet, player);
    Settle(DraftManager::GetManifest(application->helper()));
    EXPECT_EQ(SeedOf(only()), 1);
    Edit(only(), 2);
    application->RunFor(0.2);

    Open(phone, player);
    application->clock.Advance(60);
    Settle(DraftManager::GetManifest(application->helper()));
    // Left open on purpose. The store is told to send all again while the answer is still on its
    // way.
    const auto loaded = drafts().Load(only());
    drafts().TellAllAgain();  // as when it has lost something
    EXPECT_EQ(Settle(loaded).value().seed, 2);
    // Builds on version 2, which has just been loaded. If the store took it for a successor of 1,
    // it would split off a second draft.
    Edit(only(), 3);
    application->RunFor(0.2);
    EXPECT_EQ(Seeds(), (::Seeds{{"Dune", 3}}));
}

TEST_F(DraftManagerTest, AVersionThatIsLoadedUnheardOfBringsThoseBeforeItAlong) {
    Open(phone, player);
    Make("Dune", 1);
    application->RunFor(0.2);
    Open(tablet, player);
    Seeds();
    Edit(only(), 2);
    application->RunFor(0.2);
    const TemporaryFolder saved;
    // Keeps the tablet as it was after version 2, to be put back later.
    Replace(saved.path, tablet.path);
    Open(tablet, player);
    Edit(only(), 3);
    application->RunFor(0.2);

    Open(phone, player);
    application->clock.Advance(60);
    // Loads version 3 without asking for the list first. The phone never had version 2, so it has
    // to learn from 3 that 2 came before it.
    EXPECT_EQ(SeedOf(only()), 3);
    Edit(only(), 4);
    application->RunFor(0.2);
    Replace(tablet.path, saved.path);
    Open(tablet, player);
    // The tablet knows nothing beyond 2 and offers it again. As 4 goes back to 2 by way of 3, it
    // must count as old and not as a version made apart.
    drafts().TellAllAgain();
    application->RunFor(0.2);
    EXPECT_EQ(Seeds(), (::Seeds{{"Dune", 4}}));
}

TEST_F(DraftManagerTest, WhatTwoDevicesChangedApartStaysInBothVersions) {
    Open(phone, player);
    Make("Dune", 1);
    application->RunFor(0.2);

    Open(tablet, player);
    Settle(DraftManager::GetManifest(application->helper()));
    EXPECT_EQ(SeedOf(only()), 1);
    Settle(Edit(only(), 2));
    application->RunFor(0.2);

    Open(phone, player);
    only()->lastSynced -= Engine::TimeSpan::Seconds(2);  // some time has passed
    // The phone still builds on version 1, while the server already has 2 from the tablet. Neither
    // follows the other, so both have to stay.
    Settle(Edit(only(), 3));
    application->RunFor(0.2);
    Settle(DraftManager::GetManifest(application->helper()));
    ASSERT_EQ(drafts().manifest().size(), 2u);
    // The version that reached the server first keeps the name, and the later one gets a number.
    for (const Draft& draft : drafts().manifest())
        EXPECT_EQ(SeedOf(draft), draft->name == "Dune" ? 2 : 3) << draft->name;
    EXPECT_EQ(NamesOnServer(player), (Names{"Dune", "Dune 2"}));
}

TEST_F(DraftManagerTest, AFolderFromABackupLeavesTheNewestVersionAlone) {
    Open(phone, player);
    Make("Dune", 1);
    application->RunFor(0.2);
    // Here the tablet's folder only serves as the backup of the phone in its first state.
    Replace(tablet.path, phone.path);
    Open(phone, player);
    Settle(Edit(only(), 2));
    application->RunFor(0.2);

    Replace(phone.path, tablet.path);
    Open(phone, player);
    // Version 3 is built on 1, though the server has 2. The same phone made both, so the store
    // must not take its own newer version for the predecessor.
    Settle(Edit(only(), 3));
    application->RunFor(0.2);
    EXPECT_EQ(Seeds(), (::Seeds{{"Dune", 2}, {"Dune 2", 3}}));
}

TEST_F(DraftManagerTest, TwoMachinesWithOneFolderKeepWhatEachHasMade) {
    StopServer();
    Open(phone, player);
    Make("Dune", 1);
    Make("Ridge", 2);
    // Copied before the first upload, so both devices hold the same two drafts that no server has
    // seen.
    Replace(tablet.path, phone.path);
    StartServer();
    Open(phone, player);
    Settle(Edit(drafts().manifest().front(), 3));
    application->RunFor(0.2);
    Open(tablet, player);
    Settle(Edit(drafts().manifest().front(), 4));
    application->RunFor(0.2);
    // Dune was changed on both and is split in two. Ridge is the same on both and must arrive only
    // once.
    EXPECT_EQ(Seeds(), (::Seeds{{"Dune", 3}, {"Dune 2", 4}, {"Ridge", 2}}));
}

TEST_F(DraftManagerTest, NothingDoublesWhenTheServerIsPutBackToAnEarlierDay) {
    Open(phone, player);
    Make("Dune", 1);
    application->RunFor(0.2);
    StopServer();
    const TemporaryFolder saved;
    // The server's state with version 1, to be put back twice below.
    Replace(saved.path, serverFolder.path);
    StartServer();
    // The seed lives through the whole loop: the phone makes 2, the tablet 3 and the phone 4. The
    // tablet therefore ends one version behind.
    for (int seed = 2;
         const TemporaryFolder* device : {&phone, &tablet, &phone}) {  // the tablet stays behind
        Open(*device, player);
        application->clock.Advance(60);
        // Called to fetch the newest version, so that each edit follows the one of the other
        // device.
        Seeds();
        Settle(Edit(only(), seed++));
        application->RunFor(0.2);
    }
    StopServer();
    Replace(serverFolder.path, saved.path);
    StartServer();
    Open(phone, player);
    Settle(DraftManager::GetManifest(application->helper()));  // the list alone tells that it is behind
    application->RunFor(0.2);
    // The phone has noticed the loss from the list and sent its draft again, with the whole
    // history and not just the last version.
    EXPECT_EQ(player.Ask<GetLevelDrafts>().drafts.front().versions, only()->versions);

    StopServer();
    Replace(serverFolder.path, saved.path);
    StartServer();
    // The tablet comes first and offers 3 to a server that knows only 1. The phone then brings 4,
    // and the tablet once more its old 3, which must not become a second draft.
    for (const TemporaryFolder* device : {&tablet, &phone, &tablet}) {
        Open(*device, player);
        EXPECT_GT(SeedOf(only()), 1);  // also before it is known that the server has lost something
        drafts().TellAllAgain();
        application->RunFor(0.2);
    }
    application->clock.Advance(60);
    EXPECT_EQ(Seeds(), (::Seeds{{"Dune", 4}}));
}

TEST_F(DraftManagerTest, WhatIsDeletedOnOneServerStaysDeletedOnAnother) {
    Open(phone, player);
    Make("Dune", 1);
    Make("Ridge", 2);
    application->RunFor(0.2);
    const TemporaryFolder folder;
    const BackEnd::Server other({.dataFolder = folder.path});
    Start(phone, TestClient(other.url()).SignIn());
    // Makes the account on the other server use the folder of the first, so both servers see the
    // same drafts on this phone.
    Engine::Service<ZarvoNet::GlobalSettings>().credential->sharedFolder = player.userId;
    drafts().TellAllAgain();
    application->RunFor(0.2);
    // Deletes both drafts while the phone is connected to the other server. The first server has
    // not heard of it yet.
    for (const Draft& draft : DraftManager::Manifest(drafts().manifest())) drafts().Delete(draft);
    application->RunFor(0.2);

    Open(tablet, player);
    EXPECT_EQ(Seeds().size(), 2u);
    const Draft ridge = drafts().manifest().back();
    // Makes a version that is newer than the one the phone deleted. The deletion covers only what
    // was known then, so Ridge lives on while Dune goes.
    Settle(Edit(ridge, 3));  // goes on
    application->RunFor(0.2);

    Open(phone, player);
    EXPECT_EQ(Seeds(), (::Seeds{{"Ridge", 3}}));
    application->RunFor(0.2);
    EXPECT_EQ(NamesOnServer(player), Names{"Ridge"});
}

TEST_F(DraftManagerTest, AListFromTheServerLeavesUnsentEditsAlone) {
    Open(phone, player);
    const Draft draft = Make("Dune", 1);
    application->RunFor(0.2);
    // While the editor is open, edits stay on the device until ForceUpdate sends them.
    drafts().isEditorOpen = true;
    draft->name = "Ridge";
    Settle(Edit(draft, 2));
    // The server's entry now looks newer by its date. The store has to go by the unsent edit and
    // not by the clock, or the new name would be lost.
    draft->modified = Engine::DateTime::FromDate(2000, 1, 1);  // the device's clock is slow
    Settle(DraftManager::GetManifest(application->helper()));
    EXPECT_EQ(only()->name, "Ridge");
    // The new name is still only on the device, which shows that the list did not trigger an
    // upload.
    EXPECT_EQ(NamesOnServer(player), Names{"Dune"});

    drafts().ForceUpdate();
    application->RunFor(0.2);
    EXPECT_EQ(NamesOnServer(player), Names{"Ridge"});
}

TEST_F(DraftManagerTest, EveryAccountHasItsOwnDrafts) {
    const TestClient other = SignUp();
    Open(phone, player);
    Make("Dune", 1);
    // The draft is saved but not yet uploaded. What is under way must not end up in the account
    // that signs in now.
    SignIn(other);  // in the middle of the upload
    application->RunFor(0.2);
    EXPECT_TRUE(drafts().manifest().empty());
    Make("Ridge", 2);
    application->RunFor(0.2);
    EXPECT_EQ(NamesOnServer(other), Names{"Ridge"});

    // Back in the first account the draft is there again, and the interrupted upload is made up
    // for.
    SignIn(player);
    application->RunFor(0.2);
    EXPECT_EQ(only()->name, "Dune");
    EXPECT_EQ(SeedOf(only()), 1);
    EXPECT_EQ(NamesOnServer(player), Names{"Dune"});
    EXPECT_EQ(NamesOnServer(other), Names{"Ridge"});
}

TEST_F(DraftManagerTest, ADraftFromBeforeSigningInMovesAlongWhileItIsEdited) {
    // Starts without an account, so the draft lies in the folder for players who are not signed
    // in.
    Open(phone, TestClient(*server));
    const Draft draft = Make("Dune", 1);
    // Moves the folder to the account while the store is running and a draft from it is still
    // held.
    GamePaths::notLoggedInSavePath().Move(GamePaths::GetUserSavePath(player.userId));
    SignIn(player);
    application->RunFor(0.2);
    // Compares the pointers, so it must be the same object. An editor that holds it goes on
    // editing the draft in the list and not a stale copy.
    EXPECT_EQ(only(), draft);
    Edit(draft, 2);
    application->RunFor(0.2);
    EXPECT_EQ(NamesOnServer(player), Names{"Dune"});
    EXPECT_EQ(SeedOf(only()), 2);
}

TEST_F(DraftManagerTest, SigningInLeavesTheDatesOfDraftsAsTheyAre) {
    Open(phone, TestClient(server->url()));
    const Draft draft = DraftMeta::New();
    // Created 300 days ago and changed 100 days later, so 200 days ago. A date that is set anew at
    // signing in or uploading would stand out.
    draft->created -= Engine::TimeSpan::Days(300);
    draft->modified = draft->created + Engine::TimeSpan::Days(100);
    const auto dates = [](const Draft& each) {
        return each->created.ToText("yyyy-MM-dd ") + each->modified.ToText("yyyy-MM-dd");
    };
    const std::string before = dates(draft);
    // Saved directly, as Edit would set the date of the change to now.
    Settle(drafts().Save(draft, LevelData()));
    GamePaths::notLoggedInSavePath().Move(GamePaths::GetUserSavePath(player.userId));
    SignIn(player);
    application->RunFor(0.2);
    // Each round checks the device that is open and then opens the next. So the phone is checked
    // before and after its restart, and the tablet after the loop.
    for (const TemporaryFolder* device : {&phone, &tablet}) {
        Settle(DraftManager::GetManifest(application->helper()));
        EXPECT_EQ(dates(only()), before);
        Open(*device, player);
    }
    Settle(DraftManager::GetManifest(application->helper()));
    EXPECT_EQ(dates(only()), before);
}

TEST_F(DraftManagerTest, ADeletedDraftGoesEverywhereAndStaysAway) {
    Open(phone, player);
    const Draft draft = Make("Dune", 1);
    application->RunFor(0.2);
    // Requested while the draft still existed, so the answer may still name it. It arrives after
    // the deletion and must not bring the draft back.
    const auto before = DraftManager::GetManifest(application->helper());  // asked for before the deletion
    drafts().Delete(draft);
    Settle(before);
    application->RunFor(0.2);
    Settle(DraftManager::GetManifest(application->helper()));
    EXPECT_TRUE(drafts().manifest().empty());
    EXPECT_FALSE(draft->localPath().Exists());
    EXPECT_TRUE(NamesOnServer(player).empty());

    StopServer();
    Open(tablet, TestClient(player.url));
    // A draft that was never sent, on a device without account or server. Its deletion has to do
    // without any answer.
    const Draft unsent = Make("Ridge", 1);
    drafts().Delete(unsent);
    application->RunFor(0.1);
    EXPECT_TRUE(drafts().manifest().empty());
    EXPECT_FALSE(unsent->localPath().Exists());
}

TEST_F(DraftManagerTest, WhoDeletesHisOwnEditKeepsTheOneOfAnotherDevice) {
    Open(phone, player);
    Make("Dune", 1);
    application->RunFor(0.2);
    Open(tablet, player);
    Settle(DraftManager::GetManifest(application->helper()));
    EXPECT_EQ(SeedOf(only()), 1);
    Settle(Edit(only(), 2));
    application->RunFor(0.2);

    Open(phone, player);
    drafts().isEditorOpen = true;
    // The open editor keeps version 3 from being sent, while version 2 of the tablet is on the
    // server.
    Settle(Edit(only(), 3));
    Settle(DraftManager::GetManifest(application->helper()));
    // Discards only the edit of this device. The list has told of version 2, which the player has
    // not seen opened and which must stay.
    drafts().Delete(only());
    drafts().isEditorOpen = false;
    application->RunFor(0.2);
    EXPECT_EQ(Seeds(), (::Seeds{{"Dune", 2}}));
}

TEST_F(DraftManagerTest, OnlyAServerThatWasPutBackIsOfferedTheTracksThatItLacks) {
    // Comes to the menu on a device: the account care is started, and the wallet is loaded and
    // synchronised before it gets half a second to act.
    const auto comeToMenu = [&](const TemporaryFolder& device) {
        Open(device, player);
        Engine::SceneObject::Create("Account").Add<AccountCare>();
        auto& wallet = Engine::Service<ZarvoNet::Qrux::Wallet>();
        Settle(ZarvoNet::Qrux::Wallet::Load(application->helper()));
        wallet.Once("start", [&] { wallet.EarnSoft(1); });
        EXPECT_TRUE(Settle(wallet.Synchronize()).isResolved());
        application->RunFor(0.5);
    };
    comeToMenu(phone);
    Make("Dune", 1);
    application->RunFor(0.2);
    comeToMenu(tablet);
    EXPECT_EQ(Seeds(), (::Seeds{{"Dune", 1}}));
    comeToMenu(phone);
    // The tablet still has this draft. As the server was only restarted and not put back, the
    // tablet must take its absence for a deletion.
    drafts().Delete(only());
    application->RunFor(0.2);
    StopServer();
    StartServer();
    comeToMenu(tablet);
    EXPECT_EQ(NamesOnServer(player), Names{});

    comeToMenu(phone);
    // The state without any track, to which the server returns after each upload below.
    SaveDatabase();
    Names names;
    for (const char* name : {"Ridge", "Mesa"}) {
        names.push_back(Make(name, 2)->name);
        application->RunFor(0.2);
        PutDatabaseBack();
        EXPECT_EQ(NamesOnServer(player), Names{});
        comeToMenu(phone);
        // In the second round the server has lost both tracks, so Ridge has to be offered a second
        // time along with Mesa.
        EXPECT_EQ(NamesOnServer(player), names);
    }
}

TEST_F(DraftManagerTest, AnEditBringsBackWhatAnotherDeviceHasDeleted) {
    Open(phone, player);
    const Draft draft = Make("Dune", 1);
    application->RunFor(0.2);
    // Deleted on the server directly, so the phone does not know of it when it makes the next
    // edit.
    player.Ask<DeleteLevelDraft>({draft->id});
    Edit(draft, 2);
    application->RunFor(0.2);
    // The edit brings the draft back under its old id and not as a new one.
    EXPECT_EQ(player.Ask<GetLevelDrafts>().drafts.at(0).id, draft->id);
    EXPECT_EQ(SeedOf(only()), 2);
}

TEST_F(DraftManagerTest, WhatTheServerRefusesHoldsNothingElseUp) {
    TestClient other = SignUp();
    Open(phone, player);
    const Draft foreign = Make("Dune", 1);
    application->RunFor(0.2);
    // Gives the draft the id of a track in another account, so the server refuses the deletion
    // that follows.
    foreign->id = other.Upload<UploadLevelDraft>({.name = "Ridge", .environment = "x"}, "x").draftId;
    drafts().Delete(foreign);
    const Draft lost = Make("Lost", 2);
    // With each copy of its file gone, this draft cannot be sent at all. Rock comes after it and
    // has to get through nevertheless.
    for (const Utils::Path& file : Utils::FileUtil::VersionsOf(lost->localPath())) file.Delete();
    Make("Rock", 3);
    application->RunFor(0.2);
    EXPECT_EQ(NamesOnServer(player), Names{"Dune"});  // the lost one costs 30 s
    WaitForNextTry();
    // The first Dune is still there, because the deletion went to the foreign id.
    EXPECT_EQ(NamesOnServer(player), (Names{"Dune", "Rock"}));
    EXPECT_EQ(NamesOnServer(other), Names{"Ridge"});
    // The refused deletion is dropped, or its entry would stay marked as deleted and be tried for
    // good.
    EXPECT_TRUE(std::ranges::none_of(drafts().manifest(), &DraftMeta::isDeleted));  // it waits for nothing
}

TEST_F(DraftManagerTest, ADamagedListIsSetAsideAndTheOneBeforeTakesItsPlace) {
    Open(phone, player);
    // The second save leaves an older list beside the newest, and that is what the store falls
    // back on.
    Settle(Edit(Make("Dune", 1), 2));
    const Utils::Path file = GamePaths::levelDraftManifest();
    // Breaks off in the middle of a value, like a list that was not written to its end.
    file.WriteData("{\"a\":");
    StopServer();
    Open(phone, player);
    EXPECT_EQ(SeedOf(only()), 2);
    Make("Ridge", 3);
    int damaged = 0;
    // Looks for the damaged content under the new name. It must be kept once, even after Ridge has
    // led to a new list being saved.
    for (const auto& entry : std::filesystem::directory_iterator(file.dir))
        if (entry.path().filename().string().starts_with("manifest broken"))
            damaged += Utils::Path::FromFilepath(entry.path()).ReadData() == "{\"a\":";
    EXPECT_EQ(damaged, 1);
}

TEST_F(DraftManagerTest, ATrackIsFoundInTheFolderThatItsListDoesNotName) {
    Open(phone, player);
    const Draft draft = Make("Dune", 1);
    // The paths before the upload, and further down those after it. The test moves the files
    // between them behind the back of the list.
    const auto atFirst = Utils::FileUtil::VersionsOf(draft->localPath());
    application->RunFor(0.2);
    const auto later = Utils::FileUtil::VersionsOf(draft->localPath());
    StopServer();
    // The list already names the new folder while the files lie in the old one, as if the game had
    // ended between the two steps.
    for (const size_t version : {0, 1}) later[version].Move(atFirst[version]);
    Open(phone, player);
    EXPECT_EQ(SeedOf(only()), 1);
    drafts().TellAllAgain();  // saves the list
    // The other way round: the list was saved with the old folder, and the files are in the new
    // one.
    for (const size_t version : {0, 1}) atFirst[version].Move(later[version]);
    Open(phone, player);
    EXPECT_EQ(SeedOf(only()), 1);
    StartServer();
    WaitForNextTry();
    EXPECT_EQ(Seeds(), (::Seeds{{"Dune", 1}}));
}

// As when the player comes to the same server by another address.
TEST_F(DraftManagerTest, TracksComeIntoANewAccountAtOnceAndNeedNoRoomForThat) {
    Open(phone, player);
    const ::Seeds seeds{{"Dune", 1}, {"Ridge", 2}, {"Rock", 3}};
    for (const auto& [name, seed] : seeds) Make(name, seed);
    application->RunFor(0.5);
    // A file where the folder for new drafts would be, so nothing can be put there. Moving to the
    // account must work without copying the tracks.
    std::ofstream(GamePaths::newLevelDrafts().dir) << "no room";
    const TestClient newcomer = SignUp();
    const auto start = [&] {
        Start(phone, newcomer);
        // The new account uses the folder of the old one, so the drafts are there at once but its
        // server has none of them.
        Engine::Service<ZarvoNet::GlobalSettings>().credential->sharedFolder = player.userId;
        drafts();
    };
    start();
    drafts().TellAllAgain();
    // Runs until the first draft is no longer marked as uploaded, for 200 frames at most. The
    // server then stops in the middle of the transfer.
    for (int i = 0; i < 200 && drafts().manifest().front()->isUploaded; ++i) application->RunFrame();
    StopServer();
    start();
    // Even half way through, each track must still be found on the device alone.
    for (const Draft& draft : drafts().manifest())
        EXPECT_EQ(SeedOf(draft), seeds.find(draft->name)->second) << draft->name;

    StartServer();
    start();
    application->RunFor(0.5);
    EXPECT_EQ(NamesOnServer(newcomer), (Names{"Dune", "Ridge", "Rock"}));
    EXPECT_EQ(Seeds(), seeds);
}

TEST_F(DraftManagerTest, TheListHasRoomForManyDraftsWithManyVersions) {
    StopServer();
    Open(phone, player);
    Engine::OrderedMap<std::string, DraftMeta> list;
    for (int i = 0; i < 500; ++i) {
        DraftMeta draft;
        // 500 drafts with twice 150 names make 150,000 entries, which the list has to be read back
        // with. The names are equal, as only their number matters here.
        draft.versions = draft.serverVersions = Names(150, "version");
        list[draft.id] = draft;
    }
    GamePaths::levelDraftManifest().WriteData(Engine::Json::Write(list, Engine::Json::Dialect::Wire));
    Open(phone, player);
    EXPECT_EQ(drafts().manifest().size(), 500u);
}

TEST_F(DraftManagerTest, TheCopyOfADamagedTrackTakesItsPlace) {
    StopServer();
    Open(phone, player);
    // Damages the file before it has been sent, so that the upload must take the device's other
    // copy.
    Make("Dune", 5)->localPath().WriteData("damaged");
    StartServer();
    Open(phone, player);
    // Sent with success, which the damaged file alone would not have allowed.
    EXPECT_FALSE(only()->hasUnsentEdits);
    // With the server gone the level must come from the device, where the good copy has replaced
    // the damaged one.
    StopServer();
    EXPECT_EQ(SeedOf(only()), 5);
}

TEST_F(DraftManagerTest, ClonesAndPublishes) {
    Open(phone, player);
    const Draft draft = Make("Dune", 5);
    draft->environment = LevelEnvironmentType::Iceland;
    draft->targetBikeTier = 0;
    LevelData data;
    // Set in the level that is published and not in the draft, to see that the publication takes
    // this one.
    data.trackData.laps = 3;
    ASSERT_TRUE(
        Settle(DraftManager::Publish(application->helper(), draft, data, "Great Dune", 1)).isResolved());
    const auto level = player.Ask<GetPublishedLevels>().levels.at(0);
    EXPECT_EQ(level.name, "Great Dune");
    EXPECT_EQ(level.environment, "Iceland");
    EXPECT_EQ(level.laps, 3);
    EXPECT_EQ(level.targetBikeTier, 1);
    const auto refused = Settle(DraftManager::Publish(application->helper(), draft, LevelData(), "", 3));
    ASSERT_TRUE(refused.isRejected());
    // The failure keeps its type on the way through the promise, so callers can tell a request
    // that failed from other errors.
    EXPECT_TRUE(refused.failure().As<ZarvoNet::RequestFailure>());

    const auto meta = std::make_shared<LevelMeta>(level);
    EXPECT_TRUE(Settle(drafts().Clone(draft, "Copy")).isResolved());
    EXPECT_TRUE(Settle(drafts().Clone(application->helper(), meta, "Remake")).isResolved());
    ASSERT_EQ(drafts().manifest().size(), 3u);
    // New drafts are added at the end, so the original comes first, then the copy, then the
    // remake.
    const Draft &copy = drafts().manifest()[1], &remake = drafts().manifest()[2];
    EXPECT_EQ(copy->name, "Copy");
    EXPECT_TRUE(copy->canBePublished() && remake->canBePublished());
    // The copy takes the level of the draft. The remake takes the published one, which was given
    // no such seed, and so has another.
    EXPECT_EQ(SeedOf(copy), 5);
    EXPECT_EQ(remake->name, "Remake");
    EXPECT_EQ(remake->environment, LevelEnvironmentType::Iceland);
    EXPECT_EQ(SeedOf(remake), 4);
}

TEST_F(DraftManagerTest, ACopyThatCannotBeSavedLeavesNothingBehind) {
    Open(phone, player);
    const Draft draft = Make("Dune", 5);
    application->RunFor(1);
    StopServer();
    const std::filesystem::path folder = GamePaths::newLevelDrafts().dir;
    std::filesystem::remove_all(folder);
    // A file in place of the folder for new drafts makes saving the copy fail there.
    std::ofstream(folder) << "in the way";
    const auto copy = drafts().Clone(draft, "Copy");
    application->RunFor(4);
    // The player gets to hear that it was not saved, and not some error of the file system.
    ASSERT_TRUE(copy.isRejected());
    EXPECT_EQ(ErrorUtil::GetUserMessage(copy.failure()), Engine::Localisation::Text("Errors/NotSaved"));

    std::filesystem::remove(folder);
    // After the obstacle is gone a later try must not save the copy after all, and the list on the
    // device must not name it either.
    WaitForNextTry();
    EXPECT_EQ(only()->name, "Dune");
    Open(phone, player);
    EXPECT_EQ(only()->name, "Dune");
}

TEST(DraftMetaTest, KnowsWhenItNeedsAName) {
    DraftMeta draft;
    EXPECT_TRUE(draft.isUnnamed());
    // The last one has three letters but six bytes in UTF-8. Characters count, so it is still too
    // short, and a fourth letter makes it a name.
    for (const char* name : {"", "abc", "åäö"}) {
        draft.name = name;
        EXPECT_TRUE(draft.isUnnamed()) << name;
    }
    draft.name = "åäöa";
    EXPECT_FALSE(draft.isUnnamed());
}

TEST(DraftMetaTest, ItsTimesAreTheSameInItsFile) {
    // Provides the clock from which a new draft takes its times.
    const Engine::Application application;
    const auto draft = DraftMeta::New();
    const auto read = Engine::Json::Read<DraftMeta>(Engine::Json::Write(*draft, Engine::Json::Dialect::Wire));
    // Compared to the second. A finer part that is lost in the file must not make the draft look
    // edited, which the next check shows.
    EXPECT_EQ(read.created.ToText("yyyy-MM-dd HH:mm:ss"), draft->created.ToText("yyyy-MM-dd HH:mm:ss"));
    EXPECT_FALSE(read.isEdited());
}
