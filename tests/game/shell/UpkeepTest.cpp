#include "engine/data/Service.h"
#include "engine/net/WebRequest.h"
#include "game/backend/GlobalSettings.h"
#include "game/levels/LevelFinder.h"
#include "game/missions/DailyGoalsMenu.h"
#include "game/play/TrackRace.h"
#include "game/shell/Upkeep.h"
#include "tests/game/economy/EconomyTest.h"

using namespace Engine;

namespace {

class UpkeepTest : public EconomyTest {};

}  // namespace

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
    EXPECT_GE(exchanges, 2);

    const auto loaded = TrackRace::LoadGame(LevelFinder::Generate(1), 0);
    while (loaded.isPending()) application->RunFrame();
    exchanges = 0;
    application->RunFor(20);
    EXPECT_EQ(exchanges, 0);
}
