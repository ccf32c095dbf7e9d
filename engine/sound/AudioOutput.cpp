/*
 * Keeps sources running in time and makes them heard through OpenAL. AudioSource::Play hands a new
 * Voice to the output's list; each frame Update advances the voices by the clock, lets them begin
 * once their clip is decoded, and has Device bring the library's sources in line with them. The
 * end of a clip follows from the clock, not from the library, so it also comes without a device.
 * Stop only marks the voice, which stays in the list until Device has silenced and deleted its
 * library source.
 */
#include "engine/sound/AudioOutput.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <future>
#include <map>

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

namespace Engine {

ENGINE_TYPE(AudioSource)

struct AudioSource::Voice {
    Voice(AudioSource& itsSource, double itsDelay)
        : source(itsSource), clip(itsSource.clip), stream(itsSource.stream), delay(itsDelay) {}

    // Followed only while isPlaying is true. After that the component may be removed while the
    // voice is still being silenced.
    Ref<AudioSource> source;
    std::shared_ptr<AudioClip> clip;
    std::shared_ptr<AudioStream> stream;  ///< in place of the clip
    double delay;                         ///< seconds until it begins
    double position = 0;                  ///< seconds in the clip
    bool hasBegun = false;
    bool isPlaying = true;
    bool isSilenced = false;  ///< about to be no longer heard
    ALuint heard = 0;         ///< the library's source; 0 when nobody hears it

    void Advance(double seconds);
};

// With 0.2 seconds of delay left and 0.5 passed, the delay drops to 0 and the position moves on by
// 0.3 times the pitch. A stream has no length here, so only Stop ends it.
void AudioSource::Voice::Advance(double seconds) {
    const double wait = std::min(delay, seconds);
    delay -= wait;
    if (stream) return;
    position += (seconds - wait) * source->pitch;
    if (source->isLooping)
        position = std::fmod(position, clip->length);
    else if (position >= clip->length)
        isPlaying = false;
}

// --- The device

struct AudioOutput::Device {
    /// Plays into a recording, or through the speakers when there is none.
    explicit Device(SoundRecording* recording);
    ~Device();

    void SetPaused(bool isPaused);
    /// Records the time that has passed.
    void Record(double seconds);

    void Update(AudioSource::Voice& voice);
    /// Keeps a stream going, a little ahead of what is heard.
    static void Feed(const AudioSource::Voice& voice);
    static void FreePlayedPieces(const AudioSource::Voice& voice);
    /// Whether a clip can be heard. The first call begins to decode it.
    bool Prepare(const std::shared_ptr<AudioClip>& clip);

    struct Buffer {
        std::future<ALuint> coming;
        ALuint id = 0;
    };

    SoundRecording* recording;
    double recordedSeconds = 0;
    bool isPaused = false;
    ALCdevice* device;
    ALCcontext* context = nullptr;
    std::map<std::shared_ptr<AudioClip>, Buffer> buffers;
};

AudioOutput::Device::Device(SoundRecording* target)
    : recording(target), device(target ? alcLoopbackOpenDeviceSOFT(nullptr) : alcOpenDevice(nullptr)) {
    if (!device) throw std::runtime_error("There is no sound device");
    constexpr std::array<ALCint, 7> recordingFormat{ALC_FORMAT_CHANNELS_SOFT,
                                                    ALC_STEREO_SOFT,
                                                    ALC_FORMAT_TYPE_SOFT,
                                                    ALC_FLOAT_SOFT,
                                                    ALC_FREQUENCY,
                                                    SoundRecording::rate,
                                                    0};
    // What is too loud for the speakers is turned down for a moment. A recording shows it.
    constexpr std::array<ALCint, 3> speakerFormat{ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
    context = alcCreateContext(device, recording ? recordingFormat.data() : speakerFormat.data());
    alcMakeContextCurrent(context);
}

AudioOutput::Device::~Device() {
    // Destroying a future from std::async blocks until its task has ended, so no decoding thread
    // is left when the context goes.
    buffers.clear();  // what is still coming needs the context
    alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(context);
    alcCloseDevice(device);
}

void AudioOutput::Device::SetPaused(bool shouldPause) {
    isPaused = shouldPause;
    if (!recording) (isPaused ? alcDevicePauseSOFT : alcDeviceResumeSOFT)(device);
}

void AudioOutput::Device::Record(double seconds) {
    recordedSeconds += seconds;
    std::vector<float>& samples = recording->samples;
    const size_t from = samples.size();
    // The length comes from the total time, so that rounding errors do not add up: three frames of
    // 1/144 second at 48000 give 333, 334 and 333 samples a channel, 1000 together. New samples
    // are 0, which leaves silence while paused.
    samples.resize(static_cast<size_t>(std::llround(recordedSeconds * SoundRecording::rate)) *
                   SoundRecording::channels);
    const size_t count = (samples.size() - from) / SoundRecording::channels;
    if (!isPaused) alcRenderSamplesSOFT(device, samples.data() + from, static_cast<ALCsizei>(count));
}

bool AudioOutput::Device::Prepare(const std::shared_ptr<AudioClip>& clip) {
    const auto [found, isNew] = buffers.try_emplace(clip);
    Buffer& buffer = found->second;
    // The clip is captured by value, so it lives as long as the decoding. The context is current
    // for the whole process, which lets the other thread fill a buffer.
    if (isNew)
        buffer.coming = std::async(std::launch::async, [clip] {
            const std::vector<int16_t> samples = clip->Decode();
            ALuint id = 0;
            alGenBuffers(1, &id);
            alBufferData(id, clip->channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                         static_cast<ALsizei>(samples.size() * sizeof(int16_t)), clip->rate);
            return id;
        });
    // Fetching the result leaves the future invalid, also when decoding failed. The clip then
    // counts as ready with buffer 0, so its voice runs its time in silence.
    if (!buffer.coming.valid()) return true;
    // Who plays waits for no file, a recording has all from its beginning.
    if (!recording && buffer.coming.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
        return false;
    try {
        buffer.id = buffer.coming.get();
    } catch (const std::exception& error) {
        Log::Exception(error);
    }
    return true;
}

void AudioOutput::Device::Update(AudioSource::Voice& voice) {
    if (!voice.isPlaying) {
        if (!voice.heard) return;
        alSourcef(voice.heard, AL_GAIN, 0);  // cut off at once, it would click
        // Ending takes two updates: the first sets the gain to 0, the next finds isSilenced set
        // and deletes the source.
        if (std::exchange(voice.isSilenced, true)) {
            if (voice.stream) {
                alSourceStop(voice.heard);
                FreePlayedPieces(voice);
            }
            alDeleteSources(1, &voice.heard);
            voice.heard = 0;
        }
        return;
    }
    if (!voice.hasBegun || voice.delay > 0) return;

    const AudioSource& source = *voice.source;
    const bool isNew = !voice.heard;
    if (isNew) {
        alGenSources(1, &voice.heard);
        if (!voice.stream) alSourcei(voice.heard, AL_BUFFER, static_cast<ALint>(buffers[voice.clip].id));
    }
    alSourcef(voice.heard, AL_GAIN, isNew && source.isLooping ? 0 : std::max(source.volume, 0.0f));
    alSourcef(voice.heard, AL_PITCH, std::max(source.pitch, 0.01f));
    alSourcei(voice.heard, AL_LOOPING, source.isLooping);
    if (source.fullVolumeDistance > 0) {
        const Vector3 position = source.object().transform.position();
        // OpenAL looks along negative z, so z is turned around here as it is for the listener in
        // Update.
        alSource3f(voice.heard, AL_POSITION, position.x, position.y, -position.z);
        alSourcef(voice.heard, AL_REFERENCE_DISTANCE, source.fullVolumeDistance);
    } else {
        // Relative to the listener and without a position of its own, the source moves along with
        // it, and its channels go straight to their speakers.
        alSourcei(voice.heard, AL_SOURCE_RELATIVE, AL_TRUE);
        alSourcei(voice.heard, AL_DIRECT_CHANNELS_SOFT, AL_TRUE);
    }
    if (voice.stream) return Feed(voice);
    if (isNew) alSourcePlay(voice.heard);
}

void AudioOutput::Device::Feed(const AudioSource::Voice& voice) {
    constexpr float secondsAhead = 0.25f;
    FreePlayedPieces(voice);
    // With 0.5 seconds queued and 0.3 played, 0.2 are left, so another piece is taken, to be heard
    // in 0.2 seconds. An empty piece ends the loop until the next frame.
    for (;;) {
        ALfloat queued = 0, played = 0;
        alGetSourcef(voice.heard, AL_SEC_LENGTH_SOFT, &queued);
        alGetSourcef(voice.heard, AL_SEC_OFFSET, &played);
        if (queued - played > secondsAhead) break;
        const std::vector<int16_t> samples = voice.stream->Take(static_cast<double>(queued - played));
        if (samples.empty()) break;
        ALuint piece = 0;
        alGenBuffers(1, &piece);
        alBufferData(piece, AL_FORMAT_STEREO16, samples.data(),
                     static_cast<ALsizei>(samples.size() * sizeof(int16_t)), AudioStream::rate);
        alSourceQueueBuffers(voice.heard, 1, &piece);
    }
    ALint state = 0;
    alGetSourcei(voice.heard, AL_SOURCE_STATE, &state);
    // A new source has not started yet, and one whose queue ran dry has stopped by itself.
    if (state != AL_PLAYING) alSourcePlay(voice.heard);
}

// A buffer can be deleted only after it has left the queue. Stopping a source marks its pieces as
// played, which is why Update stops it before the last call.
void AudioOutput::Device::FreePlayedPieces(const AudioSource::Voice& voice) {
    ALint played = 0;
    alGetSourcei(voice.heard, AL_BUFFERS_PROCESSED, &played);
    for (; played > 0; --played) {
        ALuint piece = 0;
        alSourceUnqueueBuffers(voice.heard, 1, &piece);
        alDeleteBuffers(1, &piece);
    }
}

// --- The output

AudioOutput::AudioOutput() = default;
AudioOutput::~AudioOutput() = default;

void AudioOutput::OnCreate() {
    const Application& application = Application::Current();
    lastUpdate = application.clock.realTime();
    if (!application.options.isHeadless) OpenDevice();
    Application::Current().loop.AddWork(FrameLoop::Phase::Drawing, [this] { Update(); });
}

void AudioOutput::OpenDevice() {
    try {
        device = std::make_unique<Device>(nullptr);
    } catch (const std::exception& error) {
        Log::Warning(error.what());
    }
}

void AudioOutput::Record() {
    // The old device has to go first: its destructor unsets the current context, which would
    // otherwise be the new one.
    device.reset();
    device = std::make_unique<Device>(&recorded);
}

void AudioOutput::SetPaused(bool isPaused) {
    isPausedNow = isPaused;
    if (device) device->SetPaused(isPaused);
}

void AudioOutput::Update() {
    const double now = Application::Current().clock.realTime();
    // While paused no voice moves on, but a recording still grows by the time that passed.
    const double passed = now - lastUpdate, elapsed = isPausedNow ? 0 : passed;
    lastUpdate = now;
    if (device) alListener3f(AL_POSITION, listenerPosition.x, listenerPosition.y, -listenerPosition.z);
    for (const auto& voice : voices) {
        // Advancing comes before beginning, so the time spent on decoding does not count as
        // played.
        if (voice->hasBegun && voice->isPlaying) voice->Advance(elapsed);
        if (!voice->hasBegun) voice->hasBegun = !device || voice->stream || device->Prepare(voice->clip);
        if (device) device->Update(*voice);
    }
    if (device && device->recording) device->Record(passed);
    std::erase_if(voices, [](const auto& voice) { return !voice->isPlaying && !voice->heard; });
}

// --- The sources

void AudioSource::Play(double delay) {
    Stop();
    if ((!clip && !stream) || !isActive()) return;
    // Each run keeps the clip and stream of this moment: a clip set later counts from the next
    // Play, while volume and pitch are read as it plays.
    voice = std::make_shared<Voice>(*this, delay);
    Service<AudioOutput>().voices.push_back(voice);
}

void AudioSource::Stop() {
    if (voice) voice->isPlaying = false;
    voice.reset();
}

bool AudioSource::isPlaying() const {
    return voice && voice->isPlaying;
}

}  // namespace Engine
