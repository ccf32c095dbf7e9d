/*
 * Runs LevelManager against a test server and checks where a level comes from: the game's own
 * assets, the device's cache or the server. A level is usually published by creator, then an
 * application is started on a device folder and asked for it by id. Stopping the server afterwards
 * shows what the device has kept, so the order of Publish, Start, load and StopServer carries the
 * meaning of a test. Loading is asynchronous, so promises go through Settle before their results
 * are read. Further tests cover metas, attempt counts, cache size and generated levels.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/data/Format.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "game/backend/ErrorUtil.h"
#include "game/backend/GamePaths.h"
#include "game/backend/UnsyncedTrackStats.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/LevelManager.h"
#include "game/levels/TrackGenerator.h"
#include "game/race/DriverRace.h"
#include "server/Database.h"
#include "tests/game/levels/OnlineTest.h"

#include <algorithm>

using namespace ZarvoNet::API::Qrux;

namespace {

class LevelManagerTest : public OnlineTest {
protected:
    // Publishes a level and returns its id.
    std::string Publish(const std::string& name, const LevelData& level = LevelData(),
                        const std::string& environment = "Iceland") const {
        // The request names 2 laps whatever the level itself holds; Generated(), for one, has 1.
        return creator
            .Upload<PublishLevel>({.name = name, .laps = 2, .environment = environment},
                                  LevelDataFormat::Write(level))
            .levelId;
    }
    Engine::Promise<LevelData> Load(const std::string& id) {
        return Settle(LevelManager::LoadLevelData(application->helper(), id));
    }
    static LevelManager& levels() { return Engine::Service<LevelManager>(); }

    const TestClient creator = SignUp();
};

// Seed and options are fixed, so each call gives the same track and a test can call it again for
// the expected value.
LevelData Generated() {
    LevelData level;
    level.trackData = TrackGenerator(3).Generate({.length = 100, .laps = 1});
    return level;
}

}  // namespace

TEST_F(LevelManagerTest, APublishedLevelIsRiddenByAnotherPlayerAlsoWithoutTheServer) {
    const std::string id = Publish("Dune", Generated());
    Start(tablet, SignUp());
    const auto level = Load(id);
    ASSERT_TRUE(level.isResolved());
    EXPECT_EQ(level.value().meta->name, "Dune");
    EXPECT_EQ(level.value().meta->environment, LevelEnvironmentType::Iceland);
    EXPECT_TRUE(DriverRace::Ride(level.value(), {{}}).front().replay.header.didFinish);
    // Lets the application run on before the server goes, so that work left over from loading can
    // end.
    application->RunFor(0.1);

    StopServer();
    // The same device folder with another player: what the first one loaded must now come from the
    // device, as there is no server to ask.
    Start(tablet, creator);
    EXPECT_EQ(Load(id).value().trackData.lapLength(), level.value().trackData.lapLength());
}

TEST_F(LevelManagerTest, ShippedLevelsComeFromTheGameOrInTheirPlaceFromTheServer) {
    const std::string good = Publish("Good"), damaged = Publish("Damaged", Generated());
    const TemporaryFolder assets;
    const auto ship = [&](const std::string& file, const std::string& text) {
        Engine::ReplaceFile(assets.path / "data" / "Levels" / file, text);
    };
    LevelData shipped;
    shipped.seed = 77;
    // Four ids are listed but two count. "missing" has no meta file and "null" has one that holds
    // a JSON null; both must be passed over without failing the whole list.
    ship("levels.json", R"({"levels":[")" + good + R"(","missing","null",")" + damaged + R"("]})");
    ship("Meta/null.meta.qrux", "null");
    for (const std::string& id : {good, damaged})
        ship("Meta/" + id + ".meta.qrux", R"({"id":")" + id + R"(","name":"Shipped"})");
    // Seed 77 marks the shipped copy, as the published one has the default seed. The data of the
    // other level can't be read, so its track has to come from the server.
    ship("Data/" + good + ".data.qrux", LevelDataFormat::Write(shipped));
    ship("Data/" + damaged + ".data.qrux", "damaged");

    // The order matters: the round with the server leaves the damaged level's replacement in the
    // phone's folder, and the round without it has to find it there.
    for (const bool isOnline : {true, false}) {
        application.reset();
        application.emplace(
            Engine::Application::Options{.dataFolder = phone.path, .assetsFolder = assets.path});
        SignIn(creator);
        ASSERT_TRUE(Settle(LevelManager::LoadBundledLevels(application->helper())).isResolved());
        EXPECT_EQ(levels().bundledLevels.size(), 2u);

        // A meta met elsewhere goes into the cache under the same id, yet loading must still
        // prefer the one that ships with the game.
        LevelManager::Cache(std::make_shared<LevelMeta>(PublishedLevel{.id = good, .name = "Met"}));
        EXPECT_EQ(LevelManager::GetCachedLevelMeta(good)->name, "Met");
        EXPECT_EQ(Settle(LevelManager::LoadLevelMeta(application->helper(), good)).value()->name, "Shipped");

        EXPECT_EQ(Load(good).value().seed, 77);
        EXPECT_EQ(Load(damaged).value().trackData.points.size(), Generated().trackData.points.size());
        application->RunFor(0.1);
        // The replacement must not be written over the game's own files.
        EXPECT_EQ(Engine::ReadFile(assets.path / "data/Levels/Data" / (damaged + ".data.qrux")), "damaged");
        if (isOnline) StopServer();
    }
}

TEST_F(LevelManagerTest, EveryLevelOfTheGameIsWhole) {
    StopServer();
    Start(phone, creator);
    const auto list = Engine::Json::Read<LevelManager::BundledLevels>(GamePaths::bundledLevels().ReadData());
    ASSERT_TRUE(Settle(LevelManager::LoadBundledLevels(application->helper())).isResolved());
    // With an empty list the loop below would pass without checking anything.
    EXPECT_FALSE(list.levels.empty());
    const std::string paces =
        Engine::ReadFile(application->options.assetsFolder.parent_path() / "art/economy/pace.csv");
    for (const std::string& id : list.levels) {
        ASSERT_TRUE(levels().bundledLevels.contains(id)) << id;
        const auto level = Load(id);
        ASSERT_TRUE(level.isResolved()) << id;
        EXPECT_EQ(level.value().meta->laps, level.value().trackData.laps) << id;
        EXPECT_EQ(level.value().replays.size(), 3u) << id << ": ./tool ship tells what is wrong with it";
        // Builds the start of a row of pace.csv: times of 40, 50.5 and 61.25 give
        // "id,40.00,50.50,61.25". The invariant culture keeps the decimal point whatever the
        // language of the machine, and the comma added in the search makes the last time end where
        // its column ends.
        std::string pace = id;
        for (const auto& run : level.value().replays)
            pace += Engine::Format(Engine::Culture::invariant, ",{0:F2}",
                                   static_cast<double>(run->header.finishTime));
        EXPECT_NE(paces.find(pace + ','), std::string::npos) << pace << ": see `./tool pace`";
    }
}

TEST_F(LevelManagerTest, SaysWhyThereIsNoLevel) {
    Start(phone, creator);
    EXPECT_EQ(Load("").failure().message, "Track id is null or empty.");
    // An id that looks like a path is answered like any other unknown id.
    for (const char* unknown : {"nowhere", "../../x"})
        EXPECT_EQ(Load(unknown).failure().message, "There is no such track");
    EXPECT_TRUE(Load("..").isRejected());
    const std::string id = Publish("Bad");
    // Replaces the stored file by two bytes that are no level, behind the server's back. The
    // device must refuse them and must not keep them, or the level would stay broken even after
    // the server's copy is whole again.
    BackEnd::Database(database).Run("UPDATE levels SET file = x'BAD0' WHERE id = ?", id);
    EXPECT_TRUE(Load(id).isRejected());
    // Gives a write that comes in a later frame the time to happen, so that the check below would
    // see it.
    application->RunFor(0.1);
    EXPECT_FALSE(GamePaths::cachedLevels().WithFileName(id + ".data.qrux").Exists());
}

TEST_F(LevelManagerTest, LoadsManyMetasWithOneRequestAtMost) {
    const std::string a = Publish("Dune"), b = Publish("Ridge");
    Start(phone, creator);
    const auto load = [&](std::vector<std::string> ids) {
        std::string names;
        const auto metas = Settle(LevelManager::LoadLevelMetas(application->helper(), std::move(ids)));
        if (metas.isRejected()) return metas.failure().message;
        for (const auto& [id, meta] : metas.value()) names += meta->name + ' ';
        return names;
    };
    // Metas come in the order of the request, a repeated id counts once and an unknown one is left
    // out.
    EXPECT_EQ(load({b, a, "nowhere", b}), "Ridge Dune ");
    StopServer();
    EXPECT_EQ(load({a, a}), "Dune ");
    // Without the server nobody can tell whether "nowhere" exists, so the one known meta must not
    // pass for the full answer.
    EXPECT_NE(load({a, "nowhere"}), "Dune ");
}

TEST_F(LevelManagerTest, ListsThePublishedTracksOfAPlayer) {
    const std::string id = Publish("Dune");
    Start(phone, SignUp());
    const auto page = Settle(LevelManager::FetchPublishedLevelsFromUser(application->helper(), creator.userId,
                                                                        PublishedLevel::Order::NameAsc));
    ASSERT_EQ(page.value().levels.size(), 1u);
    // Fetching a page also puts its metas into the cache, where they can be had without another
    // request.
    EXPECT_EQ(LevelManager::GetCachedLevelMeta(id)->name, "Dune");
}

TEST_F(LevelManagerTest, FetchesRandomTracks) {
    const std::string id = Publish("Dune");
    Start(phone, SignUp());
    // There is a single published level, so the random choice is known.
    EXPECT_EQ(Settle(LevelManager::FetchRandomPublishedLevel(application->helper())).value()->id, id);
    EXPECT_EQ(LevelManager::GetCachedLevelMeta(id)->name, "Dune");
    EXPECT_TRUE(
        Settle(LevelManager::FetchRandomLevelFromPack(application->helper(), "nothing", id)).isRejected());
    EXPECT_EQ(Settle(LevelManager::DeferredGenerateLevelData(application->helper()))
                  .value()
                  .trackData.points.size(),
              10u);
}

TEST_F(LevelManagerTest, AMetaCountsAttemptsThatTheServerHasNotHeardOf) {
    Start(phone, creator);
    for (int i = 0; i < 2; ++i) UnsyncedTrackStats::IncrementAttempts("a");
    PublishedLevel level{.id = "a", .environment = "iCELAND", .globalAttempts = 5, .playerAttempts = 4};
    LevelMeta meta(level);
    // The two attempts counted on the device are added to both numbers: 4 + 2 = 6 and 5 + 2 = 7.
    EXPECT_EQ(meta.playerAttempts, 6);
    EXPECT_EQ(meta.globalAttempts, 7);
    EXPECT_EQ(meta.targetBikeTier, 1);
    EXPECT_EQ(meta.environment, LevelEnvironmentType::Iceland);
    level.globalAttempts = 3;
    level.environment = "Moon";
    meta.CopyFromLevel(level);
    // 3 + 2 would be 5, but all players together can't have fewer attempts than this one with his
    // 6, so the count is raised to 6.
    EXPECT_EQ(meta.globalAttempts, 6);
    // The case of an environment's name does not matter, as "iCELAND" showed, and an unknown name
    // falls back to Quarry.
    EXPECT_EQ(meta.environment, LevelEnvironmentType::Quarry);
}

TEST_F(LevelManagerTest, TheDeviceKeepsThirtyOfTheLevelsThatWereMet) {
    Start(phone, creator);
    const Utils::Path folder = GamePaths::cachedLevels();
    for (int i = 0; i < 40; ++i) {
        const std::string id = "level" + std::to_string(i);
        // The data is there before Cache() is called, so each level has files that the clearing
        // has to deal with.
        folder.WithFileName(id + ".data.qrux").WriteData("x");
        Settle(LevelMeta(PublishedLevel{.id = id}).Cache());
    }
    const auto files = std::filesystem::directory_iterator(folder.dir);
    // Two files for each level, with room for two levels beyond the limit. The latest level must
    // be among those kept and the first among those removed.
    EXPECT_LE(std::distance(begin(files), end(files)), 2 * (LevelMeta::fileLimit + 2));
    EXPECT_TRUE(folder.WithFileName("level39.data.qrux").Exists());
    EXPECT_FALSE(folder.WithFileName("level0.data.qrux").Exists());
}

TEST_F(LevelManagerTest, AGeneratedLevelIsAlwaysTheSame) {
    Start(phone, creator);
    const Engine::Random before = application->random;
    const std::string level = LevelDataFormat::Write(LevelManager::GenerateLevelData(nullptr));
    EXPECT_EQ(LevelDataFormat::Write(LevelManager::GenerateLevelData(nullptr)), level);
    // A second copy, because drawing a number changes the generator and before is const. If both
    // draw the same number, generating has left the application's random numbers where they were.
    Engine::Random expected = before;
    EXPECT_EQ(application->random.Int(0, 1'000'000), expected.Int(0, 1'000'000));
}

TEST_F(LevelManagerTest, WhoWantsADeletedTrackReadsThatItIsGone) {
    const std::string id = Publish("Dune", Generated());
    Start(tablet, SignUp());
    // The meta is fetched while the track still exists; the deletion then comes between meta and
    // data, as it can for a player who has a list open.
    const auto meta = Settle(LevelManager::LoadLevelMeta(application->helper(), id));
    creator.Ask<DeletePublishedLevel>({id});
    const auto level = Settle(LevelManager::LoadLevelData(application->helper(), meta.value()));
    ASSERT_TRUE(level.isRejected());
    EXPECT_EQ(ErrorUtil::GetUserMessage(level.failure()),
              Engine::Localisation::Text("Server/There is no such track"));
}
