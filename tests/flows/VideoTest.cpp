/*
 * Tests the video popup against a server over HTTP: once with the real server and its controls in
 * use, once with a small web server that gives a scripted series of bad answers before a good one.
 * In both tests the server's address is put into the global settings before the popup opens,
 * because that is where its requests go. Time passes only through RunFor and RunUntil.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/data/Service.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/api/Services.h"
#include "game/menus/VideoPopup.h"
#include "server/Server.h"
#include "tests/TemporaryFolder.h"
#include "tests/WebServer.h"
#include "tests/flows/Hand.h"
#include "tests/flows/RunUntil.h"

using namespace Engine;
using ZarvoNet::API::Qrux::GetVideoInfo;

TEST(VideoFlow, PlaysAVideoOfTheServer) {
    const TemporaryFolder folder;
    const BackEnd::Server server({folder.path});
    Application application;
    Service<ZarvoNet::GlobalSettings>().serverUrl = server.url();
    VideoPopup& popup = *VideoPopup::Open();
    popup.Init("racing", "<b>Racing</b>");
    // The video, the fading of the controls and the waits below all have to go on although the
    // game's time stands still.
    application.clock.timeScale = 0;  // a race behind it is paused
    RunUntil([&] { return popup.videoPlayer->frame() > 30; });
    EXPECT_EQ(popup.view->colour.a, 1);
    EXPECT_EQ(popup.controlsGroup->alpha, 0);
    EXPECT_FALSE(popup.wheel->isActive());
    // Controls with an alpha of 0 must not take clicks either, and Hand::Click throws when it
    // cannot reach its target.
    EXPECT_THROW(Hand::Click("Controls/Position"), std::runtime_error);  // nobody sees it

    Hand::Click("Panel/View");
    application.RunFor(1);
    EXPECT_EQ(popup.controlsGroup->alpha, 1);
    Hand::Click("Controls/Position");
    application.RunFor(1);
    // A click hits the middle of the slider, so the video jumps to half its length and then plays
    // for one second at 30 frames. With 300 frames that would be 150 + 30 = 180, give or take 3.
    EXPECT_NEAR(popup.videoPlayer->frame(), popup.videoPlayer->frameCount() / 2 + 30, 3);
    EXPECT_NEAR(popup.slider->value(), popup.videoPlayer->frame(), 1);
    EXPECT_EQ(popup.controlsGroup->alpha, 1);
    // One second after the last click the controls are still there; after five they have to be
    // gone.
    application.RunFor(4);
    EXPECT_EQ(popup.controlsGroup->alpha, 0);

    Hand::Click("Panel/Close");
    application.RunFor(1);
    EXPECT_FALSE(Popup<>::isShowingPopup());
    VideoPopup& missing = *VideoPopup::Open();
    // A name that leads out of the folder of videos gives none: the wheel stops and the note says
    // so.
    missing.Init("../style", "");
    RunUntil([&] { return !missing.wheel->isActive(); });
    EXPECT_EQ(missing.note->term, "Menus/Video/Missing");
}

// The service is away, names an address that anybody on the way could answer, a file that is no video, and at
// last a good one.
TEST(VideoFlow, AsksAgainWithGrowingPauses) {
    Application application;
    std::string address;
    // Atomic, because the web server may answer on another thread while the test reads the count.
    std::atomic<int> asked = 0;
    const WebServer server([&](const WebServer::Request& request) -> WebServer::Answer {
        if (request.path == "/good")
            return {ReadFile(Application::Options().assetsFolder / "videos/racing.webm")};
        if (request.path != "/api/info") return {"Nothing", 404};
        // Only questions to /api/info are counted. The first finds no entry and gets a 503, as
        // would a fifth; the second to fourth get the addresses listed here, of which \"missing\"
        // ends in the 404 above.
        const std::map<int, std::string> answers{
            {2, "http://videos.invalid/a.webm"}, {3, address + "missing"}, {4, address + "good"}};
        const auto found = answers.find(++asked);
        if (found == answers.end()) return {"Busy", 503};
        return {Json::Write(GetVideoInfo::Response{{{found->second}}}, Json::Dialect::Wire)};
    });
    // The handler holds address by reference, so it can be filled in once the server knows it, but
    // this has to happen before the popup sends its first request.
    address = server.address();
    Service<ZarvoNet::GlobalSettings>().serverUrl = address;
    VideoPopup& popup = *VideoPopup::Open();
    popup.Init("a", "");
    std::vector<double> times;
    RunUntil(
        [&] {
            // Notes the time whenever the count has grown since the last look, which gives one
            // entry for each question.
            if (asked > std::ssize(times)) times.push_back(application.clock.unscaledTime);
            return popup.videoPlayer->isPlaying();
        },
        60);
    ASSERT_EQ(times.size(), 4u);
    // The pauses double: with the first question at 0, the others come at about 2, 6 and 14
    // seconds.
    EXPECT_NEAR(times[1] - times[0], 2, 0.5);
    EXPECT_NEAR(times[2] - times[1], 4, 0.5);
    EXPECT_NEAR(times[3] - times[2], 8, 0.5);
    EXPECT_FALSE(popup.note->object().isActive());
    const auto query = server.requests().front().fields;
    EXPECT_EQ(query.at("url"), address + "videos/a");
    EXPECT_EQ(query.at("format"), "best");

    const size_t before = server.requests().size();
    popup.Close();
    // Much longer than the longest pause so far, so a closed popup that went on asking would be
    // noticed.
    application.RunFor(100);
    EXPECT_EQ(server.requests().size(), before);
}
