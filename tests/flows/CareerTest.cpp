#include "engine/core/Scene.h"
#include "engine/data/Json.h"
#include "engine/input/Keys.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/Wallet.h"
#include "game/backend/api/Accounts.h"
#include "game/backend/api/Highscores.h"
#include "game/backend/records/Career.h"
#include "game/backend/records/Stats.h"
#include "game/levels/Level.h"
#include "game/menus/career/CareerMenu.h"
#include "game/menus/career/EndRaceMenu.h"
#include "game/menus/career/TrackChallengeInfoPopup.h"
#include "game/menus/hub/MainMenu.h"
#include "game/race/GameMode.h"
#include "game/race/HUD.h"
#include "game/race/Player.h"
#include "game/shell/EntryPoint.h"
#include "server/Server.h"
#include "tests/TemporaryFolder.h"
#include "tests/flows/Hand.h"
#include "tests/flows/RunUntil.h"

#include <gtest/gtest.h>

using namespace Engine;
using ZarvoNet::GlobalSettings;
using ZarvoNet::Qrux::Wallet;
using ZarvoNet::Qrux::UserData::Career;
using ZarvoNet::Qrux::UserData::Stats;

namespace {

constexpr double patience = 90;  // seconds: a race, or the server

template <class T>
T* CurrentMenu() {
    return dynamic_cast<T*>(Menu<>::current());
}

}  // namespace

TEST(CareerFlow, AWonRacePaysOnceOpensTheNextTrackAndReachesTheBoard) {
    const TemporaryFolder folder;
    const BackEnd::Server server({.dataFolder = folder.path / "server"});
    Application application({.dataFolder = folder.path / "player"});
    GlobalSettings::Current().serverUrl = server.url();
    application.preferences.SetInt("AgreedToTOS", 1);
    SceneObject::Create("EntryPoint").Add<EntryPoint>();
    RunUntil([] { return CurrentMenu<MainMenu>(); }, patience);
    const auto login = ZarvoNet::API::LoginGuest::SendRequest(application.helper(), {});
    RunUntil([&] { return login.isResolved(); }, patience);
    GlobalSettings::Current().credential = {.userId = login.value().userId,
                                            .password = login.value().password};

    Hand::Click("Career");
    RunUntil([] { return CurrentMenu<CareerMenu>(); }, patience);
    Hand::Click("Tracks/Race");
    const auto race = [] { return FindInScenes<GameMode>(); };
    RunUntil([&] { return race() && race()->gameCore.isLoaded; }, patience);
    const int64_t before = Wallet::instance().softAmount();
    Keys::Press(Key::Up);  // is enough on the first track
    RunUntil([] { return CurrentMenu<EndRaceMenu>(); }, patience);
    Keys::Release(Key::Up);
    const int64_t after = Wallet::instance().softAmount();
    EXPECT_GT(after, before);
    const Career& career = UserDataManager::Get<Career>().data;
    EXPECT_EQ(career.GetTrackPlacement(1, 0), 0);
    EXPECT_TRUE(career.GetTrackProgress(1, 1)->isUnlocked);

    // He looks at his run twice: he leaves it half-way, and then it ends. That counts for nothing.
    const auto statistics = [] {
        return Json::Write(UserDataManager::Get<Stats>().data, Json::Dialect::File);
    };
    const std::string counted = statistics();
    const Ref menu(*CurrentMenu<EndRaceMenu>());
    Hand::Click("Podium/Continue");
    application.RunFor(1);
    Hand::Click("Rewards/Continue");
    for (const bool isLeft : {true, false}) {
        application.RunFor(1);
        Hand::Click("Result/Watch");
        application.RunFor(5);
        EXPECT_TRUE(HUD::isShowingSpectator());
        EXPECT_GT(race()->currentPlayer()->distanceTraveled(), 10);
        if (isLeft) Keys::Press(Key::Escape);
        RunUntil([&] { return Menu<>::current() == menu; }, patience);
        Keys::Release(Key::Escape);
        application.RunFor(60);
        EXPECT_EQ(Menu<>::current(), menu);
    }
    EXPECT_EQ(statistics(), counted);

    CurrentMenu<EndRaceMenu>()->OnClickMenuButton();
    RunUntil([&] { return !race() && CurrentMenu<CareerMenu>(); }, patience);
    application.RunFor(15);
    EXPECT_EQ(Wallet::instance().softAmount(), after);
    const auto board =
        ZarvoNet::API::Qrux::GetLeaderboard::SendRequest(application.helper(), {.boardId = "zone1-01"});
    RunUntil([&] { return board.isResolved(); }, patience);
    ASSERT_EQ(board.value().highscores.size(), 1u);
    EXPECT_EQ(board.value().highscores.front().user.userId, login.value().userId);

    // The map tells who leads there, and which way is open.
    Hand::Click("Road/Track");
    application.RunFor(2);
    const auto& track = dynamic_cast<TrackChallengeInfoPopup&>(*Popup<>::current());
    EXPECT_TRUE(track.worldLeader->object().isActive());
    EXPECT_EQ(track.leaderName->text, GlobalSettings::Current().playerUsername());
    EXPECT_FALSE(track.previousButton->isInteractable);
    Hand::Click("Panel/Next");
    application.RunFor(2);
    EXPECT_FALSE(track.worldLeader->object().isActive());
    EXPECT_FALSE(track.nextButton->isInteractable);
    Hand::Click("Panel/Race");
    RunUntil([&] { return race() && race()->gameCore.isLoaded; }, patience);
    EXPECT_EQ(race()->gameCore.level->levelData().meta->id, "zone1-02");
}
