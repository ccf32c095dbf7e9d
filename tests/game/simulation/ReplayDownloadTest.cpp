/*
 * Uploads runs to a test server, spoils some of them in its database and checks what a player's
 * download makes of that. A download through ReplayDownload fails as a whole if one of its runs
 * cannot be read, while a career race leaves such runs out. Good runs are kept once they have
 * arrived, so they can be had without the server.
 */
#include "game/backend/api/Highscores.h"
#include "game/career/CareerMode.h"
#include "game/foundation/Packing.h"
#include "game/simulation/HighscoreManager.h"
#include "game/simulation/ReplayDownload.h"
#include "server/Database.h"
#include "server/GameData.h"
#include "tests/game/levels/OnlineTest.h"

using namespace ZarvoNet;

using ReplayDownloadTest = OnlineTest;

TEST_F(ReplayDownloadTest, ARunIsAskedForOnceAndNothingElseTakesItsPlace) {
    const TestClient anna = SignUp(), bo = SignUp();
    const std::string level = BackEnd::GameData::Levels().front(), board = level + "|SE";
    const std::string run = MakeRun(40).Serialize();
    anna.Upload<API::Qrux::SetHighscore>({.boardIds = {board}, .time = 40}, run);
    bo.Upload<API::Qrux::SetHighscore>({.boardIds = {board}, .time = 41}, MakeRun(41).Serialize());
    // As an older server took it.
    BackEnd::Database(database).Run("UPDATE blobs SET data = ? WHERE userId = ?",
                                    BackEnd::Bytes{Utils::Packing::Pack("no run at all")}, bo.userId);

    Start(phone, bo);
    const auto download = [&](std::vector<std::string> userIds) {
        return Settle(ReplayDownload::Download(application->helper(), board, std::move(userIds)));
    };
    EXPECT_TRUE(download({}).value().empty());
    ASSERT_TRUE(download({anna.userId}).isResolved());
    EXPECT_TRUE(download({anna.userId, bo.userId}).isRejected());
    application->RunFor(0.1);
    // With the server stopped, only kept runs can be had: the good one comes back, while the
    // spoiled one was never kept and is refused.
    StopServer();
    const auto again = download({anna.userId});
    ASSERT_TRUE(again.isResolved()) << again.failure().message;
    EXPECT_EQ(again.value().at(anna.userId)->Serialize(), run);
    EXPECT_TRUE(download({bo.userId}).isRejected());

    // His own run need not have reached the server.
    const Replay own = MakeRun(39);
    // The run added here on his own device answers for him, although the server is down and its
    // copy is spoiled.
    Settle(HighscoreManager::AddHighscore({.highscore = {{39}, board}}, &own));
    EXPECT_EQ(download({bo.userId}).value().at(bo.userId)->Serialize(), own.Serialize());
}

// As after a change of their form, or sent by a server that means no good.
TEST_F(ReplayDownloadTest, ACareerRaceGoesOnWithoutTheRunsThatCannotBeRead) {
    const std::string level = BackEnd::GameData::Levels().front(), board = CareerMode::GetSlowBoardId(level);
    for (int i = 0; i < 3; ++i)
        SignUp().Upload<API::Qrux::SetHighscore>({.boardIds = {board}, .time = 50. + i},
                                                 MakeRun(50. + i).Serialize());
    Start(phone, SignUp());
    const auto find = [&] {
        return Settle(CareerMode::DownloadReplays(application->helper(), level, 3, 49)).value().size();
    };
    EXPECT_EQ(find(), 3u);
    // The times are 50, 51 and 52, so this spoils the middle run and leaves two.
    BackEnd::Database(database).Run(
        "UPDATE blobs SET data = ? WHERE key = (SELECT blobKey FROM scores WHERE time = 51)",
        BackEnd::Bytes{Utils::Packing::Pack("no run at all")});
    EXPECT_EQ(find(), 2u);
}
