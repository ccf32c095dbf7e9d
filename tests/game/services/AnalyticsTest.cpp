/*
 * Sends analytics events from a running game to a test server and compares them with what the
 * server has written to its log. Each test must enable analytics first, because what is reported
 * earlier is dropped. `ReadLog` gives the game time to deliver and then turns each JSON line into
 * the event's name, its parameters and a line end.
 */
#include "engine/core/Files.h"
#include "engine/data/Service.h"
#include "game/economy/Wallet.h"
#include "game/services/Analytics.h"
#include "game/services/GameABTests.h"
#include "tests/game/levels/OnlineTest.h"

#include <algorithm>
#include <sstream>

namespace {

// What the server writes down of an event.
struct Line {
    ZarvoNet::API::Qrux::ReportEvents::Event event;
    ENGINE_DESCRIBE(Line, (), event)
};

class AnalyticsTest : public OnlineTest {
protected:
    void SetUp() override { Start(phone, SignUp()); }

    /// The events in the server's log, once it has all of them.
    std::string ReadLog() {
        // Events are not sent at once, so the game runs on before the file is read.
        application->RunFor(10);
        std::string events;
        std::istringstream lines(Engine::ReadFile(serverFolder.path / "events.jsonl"));
        for (std::string line; std::getline(lines, line);) {
            const auto event = Engine::Json::Read<Line>(line).event;
            events += event.name + event.parameters.text + "\n";
        }
        return events;
    }
};

}  // namespace

TEST_F(AnalyticsTest, ReportsNothingFromBeforeTheTermsAndAllThatFollows) {
    Analytics::StartupEvent("too early");
    application->RunFrame();
    Analytics::EnableAnalytics();
    // The server gets the first 100 of these 150 characters.
    Analytics::StartupEvent("load_nations_error", std::string(150, 'x'));
    Analytics::VersusStartRaceOnboarding(1, 20, 3);
    // Events from before and during the outage must arrive once each and in their order after the
    // server is back.
    StopServer();
    application->RunFor(10);
    Analytics::EventRaceStarted("zone1-01", false, Analytics::RaceType::event_race);
    StartServer();
    // Longer than the wait in `ReadLog`, to leave room for another attempt after the failed ones.
    application->RunFor(60);
    EXPECT_EQ(ReadLog(),
              R"(startup{"action":"load_nations_error","error":")" + std::string(100, 'x') +
                  R"("}
versus_start_race_onboarding{"race_count":1,"trophies":20,"player_rank":3,)"
                  R"("search_time_seconds":0,"trophy_difference":0,"requests":0}
race_started{"race_id":"zone1-01","bot":"false","race_type":"event_race",)"
                  R"("completed_career_tracks":0,"versus_matches_played":0,"event_matches_played":0}
)");
}

TEST_F(AnalyticsTest, ReportsThePlayersPropertiesOnceAFrame) {
    Analytics::EnableAnalytics();
    Analytics::UpdateAllUserProperties();
    // Both calls fall into the same frame and make one event, so the log has a single line end.
    Analytics::UpdateAllUserProperties();
    const std::string log = ReadLog();
    EXPECT_NE(log.find(R"("total_crashes":0)"), std::string::npos) << log;
    EXPECT_EQ(std::ranges::count(log, '\n'), 1) << log;
}

TEST_F(AnalyticsTest, ReportsWhatHappensAsTheGameEnds) {
    struct LastWords : Engine::Component {
        void OnQuit() override { Analytics::VersusForfeitRace(true); }
    };
    Analytics::EnableAnalytics();
    Engine::SceneObject::Create("Race").Add<LastWords>();
    // A new start ends the running game, which calls `OnQuit`. An event reported that late must
    // still reach the server.
    Start(phone, SignUp());
    EXPECT_EQ(ReadLog(), "versus_forfeit_race{\"is_bot\":1}\n");
}

TEST_F(AnalyticsTest, KnowsWhatThePlayerHas) {
    Analytics::EnableAnalytics();
    // The event carries the state of the wallet at the time of the click, so the 70 must be earned
    // before it.
    Engine::Service<ZarvoNet::Qrux::Wallet>().EarnSoft(70);
    Analytics::CareerClickUnlockZone(2, false);
    EXPECT_EQ(ReadLog(), R"(career_click_unlock_zone{"zone":2,"player_level":1,"soft_currency":70,)"
                         R"("meets_requirements":0}
)");
}
