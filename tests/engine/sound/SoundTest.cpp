/*
 * Checks sounds and music from the clips to the device. Most tests run simulated time and ask
 * sources, mixer and music player what they are playing, without opening a device. Others decode
 * the clips themselves and look at their samples. The last one runs in real time with an opened
 * device that writes into a file, and reads that file back once the application has ended.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/sound/AudioMixer.h"
#include "engine/sound/AudioOutput.h"
#include "engine/sound/MusicPlayer.h"
#include "tests/TemporaryFolder.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

#include <gtest/gtest.h>

using namespace Engine;

namespace {

class SoundTest : public testing::Test {
protected:
    AudioSource& MakeSource(const char* clip) {
        AudioSource& source = SceneObject::Create(clip).Add<AudioSource>();
        source.clip = Resources::Load<AudioClip>(clip);
        return source;
    }

    Application application;
};

// The sound library writes what a player would hear into a file. It asks for its settings only once,
// whichever test needs it first.
struct SoundDevice {
    // Runs while the program's globals are built, hence before the first test, as the settings
    // must be in place when the library asks for them.
    SoundDevice() {
        const std::filesystem::path settings = folder.path / "settings";
        ReplaceFile(settings, "[general]\ndrivers = wave\nsample-type = int16\n[wave]\nfile = " +
                                  heard().string() + "\n");
        setenv("ALSOFT_CONF", settings.c_str(), 1);
    }
    std::filesystem::path heard() const { return folder.path / "heard.wav"; }

    // Lives as long as the program, so the settings and the recording outlast each test.
    const TemporaryFolder folder;
} const soundDevice;

}  // namespace

TEST_F(SoundTest, ClipsRunOutInTime) {
    AudioSource& source = MakeSource("effects/gate_drop");
    // The game's clock stands still, but sounds are expected to run on regardless.
    application.clock.timeScale = 0;
    const double length = source.clip->length;
    struct Case {
        float pitch;
        double delay;
        double end;
    };
    // Pitch divides the length and the delay comes on top, unaltered: at pitch 0.5 after a
    // second's delay the end is at 1 + 2 * length.
    for (const Case& one : {Case{1, 0, length}, Case{2, 0, length / 2}, Case{0.5f, 1, 1 + 2 * length}}) {
        source.pitch = one.pitch;
        source.Play(one.delay);
        // Looks 0.05 seconds before the expected end and 0.05 after it. A source counts as playing
        // during its delay too.
        application.RunFor(one.end - 0.05);
        EXPECT_TRUE(source.isPlaying()) << one.pitch;
        application.RunFor(0.1);
        EXPECT_FALSE(source.isPlaying()) << one.pitch;
    }

    source.pitch = 1;
    source.Play();
    Service<AudioOutput>().SetPaused(true);
    application.RunFor(60);
    EXPECT_TRUE(source.isPlaying()) << "time stands still while all is paused";
    Service<AudioOutput>().SetPaused(false);
    // The minute of pause used up nothing, so the whole length is still to come.
    application.RunFor(length + 0.1);
    EXPECT_FALSE(source.isPlaying());

    source.isLooping = true;
    source.Play();
    application.RunFor(60);
    EXPECT_TRUE(source.isPlaying());
    source.object().SetActive(false);
    EXPECT_FALSE(source.isPlaying());
}

TEST_F(SoundTest, TheMixerPlaysVariationsInTurnAndLoopsOnce) {
    AudioMixer& mixer = SceneObject::Create("mixer").Add<AudioMixer>();
    std::string last;
    for (int i = 0; i < 20; ++i) {
        const std::string name = mixer.Play("impact_bike_hard")->clip->name;
        EXPECT_NE(name, last);
        last = name;
    }
    // A variation asked for by name is played whichever one would be next in turn.
    const Ref<AudioSource> wanted = mixer.Play("impact_bike_hard", {.volume = 0.5f, .variation = "2"});
    EXPECT_EQ(wanted->clip->name, "2");
    EXPECT_EQ(wanted->volume, 0.5f);

    const Ref<AudioSource> loop = mixer.Play("wind_01");
    // A loop that is playing already is not started twice: the same source comes back with the new
    // volume.
    EXPECT_EQ(mixer.Play("wind_01", {.volume = 0}), loop);
    EXPECT_EQ(loop->volume, 0);
    application.RunFor(30);
    EXPECT_FALSE(wanted) << "what has ended is gone";
    EXPECT_TRUE(loop->isPlaying());
    // The source is not gone until a frame has run, which is why one follows before the reference
    // is checked.
    mixer.StopAll();
    application.RunFrame();
    EXPECT_FALSE(loop);

    Log::SetQuiet(true);
    EXPECT_FALSE(mixer.Play("no such sound"));
}

TEST_F(SoundTest, MusicFadesAndAdvances) {
    MusicPlayer& music = SceneObject::Create("music").Add<MusicPlayer>();
    music.SetPlaylist("race_playlist");
    // The song is dereferenced next, so the test has to stop here if there is none.
    ASSERT_TRUE(music.song());
    const AudioClip& first = *music.song();

    music.SetVolume(0);
    music.SetVolume(0.8f, 2);
    application.RunFor(1);
    // Halfway through the 2 seconds from 0 to 0.8.
    EXPECT_NEAR(music.volume(), 0.4f, 0.02f);
    // 2.1 seconds in all, a little past the end of the fade, where the volume must be exactly the
    // one asked for.
    application.RunFor(1.1);
    EXPECT_EQ(music.volume(), 0.8f);

    // The first song has been playing for 2.1 seconds already, so its full length leads safely
    // into the next. The same lead carries over the end of the second, and the list starts again.
    application.RunFor(first.length);
    EXPECT_NE(music.song(), &first) << "the next song follows";
    application.RunFor(music.song()->length);
    EXPECT_EQ(music.song(), &first) << "and after the last one the first";
    // Coming back to a playlist does not start it from the top but goes on to its next song; with
    // two songs the second return brings the first again.
    music.SetPlaylist("end_race_playlist");
    music.SetPlaylist("race_playlist");
    EXPECT_NE(music.song(), &first) << "the next race has the next song";
    music.SetPlaylist("end_race_playlist");
    music.SetPlaylist("race_playlist");
    EXPECT_EQ(music.song(), &first);

    // The current song still plays to its end, but none follows, however long one waits. The
    // playlist stays set all the same.
    music.isAdvancing = false;
    application.RunFor(first.length + 1);
    EXPECT_FALSE(music.song());
    EXPECT_EQ(music.playlist(), "race_playlist");
    application.RunFor(600);
    EXPECT_FALSE(music.song());
}

TEST_F(SoundTest, EverySoundAndSongCanBeHeard) {
    const auto clips = Resources::LoadAll<AudioClip>("");
    EXPECT_GT(clips.size(), 50u);
    for (const auto& clip : clips) {
        const std::vector<int16_t> samples = clip->Decode();
        // Decoded samples count every channel, so they are divided by the channels and the rate to
        // give seconds.
        EXPECT_NEAR(static_cast<double>(samples.size()) / clip->channels / clip->rate, clip->length, 0.001)
            << clip->name;
        // A clip that decodes to near silence would have the right length too.
        EXPECT_GT(*std::ranges::max_element(samples), 1000) << clip->name;
    }

    MusicPlayer& music = SceneObject::Create("music").Add<MusicPlayer>();
    for (const char* name : {"menu_playlist", "race_playlist", "end_race_playlist", "menu_playlist_fallback",
                             "race_playlist_fallback"}) {
        music.SetPlaylist(name);
        EXPECT_TRUE(music.song()) << name;
    }
}

TEST_F(SoundTest, LoopsCloseWithoutAClick) {
    auto loops = Resources::LoadAll<AudioClip>("loops");
    for (const char* engine : {"engine/2stroke/idle", "engine/4stroke/idle"})
        loops.push_back(Resources::Load<AudioClip>(engine));
    for (const auto& clip : loops) {
        const std::vector<int16_t> samples = clip->Decode();
        const auto channels = static_cast<size_t>(clip->channels);
        // The jump from the end back to the start clicks if it is larger than any step within the
        // clip, so the clip itself gives the measure.
        int largestStep = 0;
        // Channels are interleaved, so the sample before in the same channel lies that many places
        // back. In stereo, index 5 is compared with 3.
        for (size_t i = channels; i < samples.size(); ++i)
            largestStep = std::max(largestStep, std::abs(samples[i] - samples[i - channels]));
        // Compares the first sample of each channel with its last: in stereo, index 0 with size -
        // 2 and 1 with size - 1.
        for (size_t i = 0; i < channels; ++i)
            EXPECT_LE(std::abs(samples[i] - samples[samples.size() - channels + i]), largestStep)
                << clip->name;
    }
}

TEST(SoundDeviceTest, HearsWhatPlays) {
    {
        // The block ends the application, and with it the output, before the file is read.
        Application::Options options;
        // The device takes its sound in real time, so the frames must not run faster than that.
        options.isFast = false;
        Application application(options);
        Service<AudioOutput>().OpenDevice();
        AudioMixer& mixer = SceneObject::Create("mixer").Add<AudioMixer>();
        mixer.Play("skid_loop");
        application.RunFor(0.4);
        mixer.StopAll();
        application.RunFor(0.4);
    }
    const std::string sound = ReadFile(soundDevice.heard()).substr(44);  // behind the header

    std::vector<int16_t> samples(sound.size() / 2);
    std::memcpy(samples.data(), sound.data(), samples.size() * 2);
    // The sound plays for the first 0.4 seconds and is stopped for the last 0.4. So the first half
    // must be loud, and the final 1000 samples nearly silent.
    const auto middle = samples.begin() + static_cast<ptrdiff_t>(samples.size() / 2);
    EXPECT_GT(*std::max_element(samples.begin(), middle), 3000);
    EXPECT_LT(*std::max_element(samples.end() - 1000, samples.end()), 10);
}
