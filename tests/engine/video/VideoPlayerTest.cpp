/*
 * Plays a film that a local web server hands out and checks pictures, sound, seeking, failures and
 * removal. The fixture's Prepare runs frames until the player is ready or has failed, and each
 * test then moves time on with RunFor or RunFrame. Pictures are compared byte for byte, so a frame
 * has to come out the same whether it was sought or played to.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Service.h"
#include "engine/sound/AudioOutput.h"
#include "engine/video/VideoPlayer.h"
#include "tests/TemporaryFolder.h"
#include "tests/WebServer.h"
#include "tests/engine/sound/Hearing.h"

#include <chrono>
#include <latch>

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// Read once and kept for all tests, as the static is set at the first call only.
const std::string& film() {
    static const std::string bytes = ReadFile(Application::Options().assetsFolder / "videos/racing.webm");
    return bytes;
}

class VideoPlayerTest : public testing::Test {
protected:
    // Until it can be played, or never can.
    void Prepare(const std::string& url) {
        player->Prepare(url);
        // After 200 frames it returns without either, so callers check isPrepared() or failure()
        // themselves.
        for (int i = 0; i < 200 && !player->isPrepared() && player->failure().empty(); ++i)
            application.RunFrame();
    }

    Application application;
    Ref<VideoPlayer> player = SceneObject::Create("player").Add<VideoPlayer>();
};

}  // namespace

TEST_F(VideoPlayerTest, PlaysPicturesAndSoundByTheClock) {
    const WebServer server([](const auto&) { return WebServer::Answer{film()}; });
    Service<AudioOutput>().Record();
    Prepare(server.address());
    ASSERT_TRUE(player->isPrepared()) << player->failure();
    EXPECT_NEAR(player->frameCount(), 474, 3);
    EXPECT_EQ(player->texture->image().width(), 640);

    application.RunFor(1);
    EXPECT_EQ(player->frame(), 0);
    // The film has to keep its pace while the game's time stands still: two seconds make 60
    // frames, that is 30 a second.
    application.clock.timeScale = 0;
    player->Play();
    const Image first = player->texture->image();
    const size_t begin = Service<AudioOutput>().recording().samples.size();
    application.RunFor(2);
    EXPECT_NEAR(player->frame(), 60, 1);
    EXPECT_FALSE(player->texture->image().data() == first.data());
    // The count of samples, halved for two channels and divided by the rate, gives the second at
    // which the film began.
    const double from = static_cast<double>(begin) / 2 / SoundRecording::rate;
    EXPECT_GT((Hearing{Service<AudioOutput>().recording(), from + 0.1, from + 2}.loudness()), -35);

    player->Pause();
    player->SetFrame(100);
    application.RunFor(0.5);
    EXPECT_EQ(player->frame(), 100);
    const Image later = player->texture->image();
    player->SetFrame(0);
    application.RunFor(0.5);
    EXPECT_TRUE(player->texture->image().data() == first.data());
    // Playing on from 99 must reach the same picture that seeking straight to 100 has shown.
    player->SetFrame(99);
    player->Play();
    while (player->frame() < 100) application.RunFrame();
    EXPECT_TRUE(player->texture->image().data() == later.data());
    // At 30 frames a second 474 frames last about 16 seconds, so the film is over long before and
    // stays at its end.
    application.RunFor(60);
    EXPECT_NEAR(player->frame(), player->frameCount(), 2);
}

TEST_F(VideoPlayerTest, SaysWhatCannotBePlayed) {
    const TemporaryFolder folder;
    // A film that can be played, so the lists below that name it would succeed if the player
    // followed them to the disk.
    ReplaceFile(folder.path / "film.webm", film());
    const std::string path = (folder.path / "film.webm").string();
    const std::map<std::string, std::string> files{
        {"/empty", ""},
        {"/text", "Not found"},
        {"/playlist", "#EXTM3U\n#EXT-X-TARGETDURATION:9\n#EXTINF:9,\nfile://" + path + "\n#EXT-X-ENDLIST\n"},
        {"/list", "ffconcat version 1.0\nfile '" + path + "'\n"},
        {"/header", film().substr(0, 500)},
        {"/endless", film().substr(0, 500) + std::string(40 << 20, '\0')},
    };
    const WebServer server([&](const WebServer::Request& request) {
        const auto found = files.find(request.path);
        return found == files.end() ? WebServer::Answer{"", 404} : WebServer::Answer{found->second};
    });
    for (const auto& [name, file] : files) {
        // The address already ends in a slash, so the one in the name is left out.
        Prepare(server.address() + name.substr(1));
        EXPECT_FALSE(player->isPrepared()) << name;
        EXPECT_FALSE(player->failure().empty()) << name;
    }
    for (const std::string& address : {server.address() + "missing", "file://" + path, path}) {
        Prepare(address);
        EXPECT_FALSE(player->failure().empty()) << address;
    }
}

TEST_F(VideoPlayerTest, PlaysOnWhereAFilmIsDamaged) {
    std::string damaged = film();
    // Every 997th byte of the second quarter is changed, and then the last quarter is cut off.
    // Getting past half of the frames shows that the player went on behind the damage.
    for (size_t i = damaged.size() / 4; i < damaged.size() / 2; i += 997) damaged[i] ^= 0x55;
    damaged.resize(damaged.size() * 3 / 4);
    const WebServer server([&](const auto&) { return WebServer::Answer{damaged}; });
    Prepare(server.address());
    ASSERT_TRUE(player->isPrepared()) << player->failure();
    player->Play();
    application.RunFor(30);
    EXPECT_GT(player->frame(), player->frameCount() / 2);
}

TEST_F(VideoPlayerTest, EndsAtOnceWhileItWaits) {
    std::latch end(1);
    const WebServer server([&](const auto&) {
        end.wait();
        return WebServer::Answer{film()};
    });
    // The fixture's Prepare would wait for an answer that cannot come before the latch opens.
    player->Prepare(server.address());
    application.RunFor(0.1);
    const auto start = std::chrono::steady_clock::now();
    player->object().RemoveNow();
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(1));
    // The server is destroyed before the latch, and its answer still waits on it; so the latch has
    // to open before the test ends.
    end.count_down();
}
