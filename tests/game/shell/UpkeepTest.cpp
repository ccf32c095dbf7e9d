/*
 * Runs the upkeep component behind menus and races and watches two of its duties: telling the
 * player about failed saves and exchanging the wallet with the server. Web requests are answered
 * by a substitute that counts and refuses them, so no server is needed.
 */
#include "engine/data/Service.h"
#include "engine/net/WebRequest.h"
#include "game/backend/GamePaths.h"
#include "game/backend/GlobalSettings.h"
#include "game/foundation/FileUtil.h"
#include "game/levels/LevelFinder.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/missions/DailyGoalsMenu.h"
#include "game/play/TrackRace.h"
#include "game/shell/Upkeep.h"
#include "tests/game/economy/EconomyTest.h"

using namespace Engine;

namespace {

class UpkeepTest : public EconomyTest {};

}  // namespace

TEST_F(UpkeepTest, TellsOnceThatNothingCanBeSaved) {
    const Utils::Path file = GamePaths::savePath().WithFileName("blocked");
    // A folder that is not empty stands where the file should go, so every attempt to save it
    // fails.
    std::filesystem::create_directories(file.unsafePath() / "in the way");
    SceneObject::Create("Upkeep").Add<Upkeep>();
    DailyGoalsMenu::Open();
    // Saving fails both times, but the player is told the first time alone. That message must be
    // closed, or the second check would find it again.
    for (const bool isTold : {true, false}) {
        Utils::FileUtil::SaveFile(file, "data");
        application->RunFor(5);
        EXPECT_EQ(dynamic_cast<GenericErrorPopup*>(Popup<>::current()) != nullptr, isTold);
        if (isTold) Popup<>::current()->Close();
        application->RunFor(1);
    }
}

TEST_F(UpkeepTest, GoesOnBehindEveryScreenAndRestsInRaces) {
    int exchanges = 0;
    WebRequest::substitute() = [&](const WebRequest& request) {
        exchanges += request.url.ends_with("synchronizewallet");
        return Promise<WebAnswer>::Rejected("No connection");  // so it tries again after some seconds
    };
    ZarvoNet::GlobalSettings& settings = Service<ZarvoNet::GlobalSettings>();
    settings.serverUrl = "http://server/";
    settings.credential = ZarvoNet::Credential{.userId = "me", .username = "Mara"};
    SceneObject::Create("Upkeep").Add<Upkeep>();
    DailyGoalsMenu::Open();
    application->RunFor(20);
    // Two exchanges or more show that a refusal does not end the attempts and that an open menu
    // does not hold them up.
    EXPECT_GE(exchanges, 2);

    const auto loaded = TrackRace::LoadGame(LevelFinder::Generate(1), 0);
    while (loaded.isPending()) application->RunFrame();
    // Exchanges while the race was loading are allowed, so the count starts anew once it is there.
    exchanges = 0;
    application->RunFor(20);
    EXPECT_EQ(exchanges, 0);
}
