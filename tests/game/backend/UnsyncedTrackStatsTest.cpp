/*
 * Follows the attempts that the server has not confirmed yet through saving, restarts, a change of
 * account and uploads. The credential decides which file UnsyncedTrackStats uses, so tests switch
 * accounts by setting it. Counts are read through NewAttempts, which first has the file loaded and
 * lets the application run.
 */
#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "game/backend/GamePaths.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UnsyncedTrackStats.h"
#include "tests/TemporaryFolder.h"

#include <optional>
#include <set>

#include <gtest/gtest.h>

namespace {

class UnsyncedTrackStatsTest : public testing::Test {
protected:
    // Ends the game and begins it again on the same folder. The credential does not carry over, so
    // a test with an account sets it again afterwards.
    void StartAnew() {
        application.reset();
        application.emplace(Engine::Application::Options{.dataFolder = folder.path});
    }
    int Count(int times) {
        for (int i = 0; i < times; ++i) UnsyncedTrackStats::IncrementAttempts(track);
        return NewAttempts();
    }
    int CountAndSave(int times) {
        Count(times);
        UnsyncedTrackStats::Save();
        return NewAttempts();
    }
    int NewAttempts() {
        UnsyncedTrackStats::LoadIfNeeded();
        application->RunFor(0.1);
        return UnsyncedTrackStats::GetNewAttempts(track);
    }

    const std::string track = "track";
    const TemporaryFolder folder;
    // Declared after the folder, so the application ends before its folder goes.
    std::optional<Engine::Application> application{Engine::Application::Options{.dataFolder = folder.path}};
};

}  // namespace

TEST_F(UnsyncedTrackStatsTest, AttemptsAreAddedToTheFileOfTheirAccount) {
    EXPECT_EQ(CountAndSave(3), 3);
    StartAnew();
    EXPECT_EQ(CountAndSave(2), 5);  // counted before the file was read
    Engine::Service<ZarvoNet::GlobalSettings>().credential = {"42"};
    EXPECT_EQ(CountAndSave(1), 1);
    Engine::Service<ZarvoNet::GlobalSettings>().credential.reset();
    // Back without a credential, the 5 from before are found again and one is added; the account's
    // single attempt stays apart.
    EXPECT_EQ(CountAndSave(1), 6);
}

TEST_F(UnsyncedTrackStatsTest, AttemptsOfAGuestGoAlongToHisAccount) {
    CountAndSave(3);
    Count(2);
    // Only the 3 saved attempts move with the folder, while the 2 later ones are still in memory.
    // The account has to end up with both, and is dirty because the 2 are in no file yet.
    GamePaths::notLoggedInSavePath().Move(GamePaths::GetUserSavePath("42"));
    Engine::Service<ZarvoNet::GlobalSettings>().credential = {"42"};
    EXPECT_EQ(NewAttempts(), 5);
    EXPECT_TRUE(UnsyncedTrackStats::isDirty());
    UnsyncedTrackStats::Save();
    StartAnew();
    EXPECT_FALSE(GamePaths::notLoggedInSavePath().Exists());
    Engine::Service<ZarvoNet::GlobalSettings>().credential = {"42"};
    EXPECT_EQ(NewAttempts(), 5);
}

TEST_F(UnsyncedTrackStatsTest, AttemptsThatTheServerDidNotHearOfAreCountedAgain) {
    Engine::Deferred<> answer;
    std::vector<std::pair<int64_t, int64_t>> sent;  // the new ones, and all
    std::set<std::string> counters;
    // Each upload gets a fresh Deferred, so the test itself decides when and how the server
    // answers.
    const auto upload = [&] {
        UnsyncedTrackStats::UploadAttempts(track, [&](const UnsyncedTrackStats::Update& update) {
            sent.emplace_back(*update.attemptsSinceLastUpdate, *update.allAttempts);
            counters.insert(*update.counter);
            answer = {};
            return answer.promise();
        });
        application->RunFrame();
    };
    Count(4);
    upload();
    upload();  // nothing is left to send
    EXPECT_EQ(sent.size(), 1u);
    // Counted while the 4 are still under way. The rejection puts those back, which makes 5.
    Count(1);
    answer.Reject("No connection");
    EXPECT_EQ(NewAttempts(), 5);

    upload();
    answer.Resolve();
    StartAnew();
    EXPECT_EQ(NewAttempts(), 0);
    Count(1);
    upload();
    // The first number restarts after a confirmed upload, the second goes on: after 5 confirmed
    // attempts one more is sent as 1 new and 6 in all.
    EXPECT_EQ(sent, (decltype(sent){{4, 4}, {5, 5}, {1, 6}}));
    EXPECT_EQ(counters.size(), 1u);  // so the server knows what it has counted
}
