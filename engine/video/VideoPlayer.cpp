/*
 * Keeps one position in the film, which OnFrame moves on by the unscaled frame time but not past
 * what the decoder has ready. That position decides which picture goes into the texture, and the
 * sound stream asks the decoder for samples relative to it, so both follow one clock.
 */
#include "engine/video/VideoPlayer.h"

#include "engine/core/Application.h"
#include "engine/core/Background.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

#include <algorithm>

namespace Engine {

ENGINE_TYPE(VideoPlayer)

struct VideoPlayer::Sound : AudioStream {
    explicit Sound(VideoPlayer& itsPlayer) : player(itsPlayer) {}

    std::vector<int16_t> Take(double secondsFromNow) override {
        if (!player || !player->decoder) return {};
        return player->decoder->TakeSound(player->time + secondsFromNow);
    }

    Ref<VideoPlayer> player;
};

void VideoPlayer::OnCreate() {
    texture->hasMipmaps = false;
    sound = object().Add<AudioSource>();
    sound->stream = std::make_shared<Sound>(*this);
}

void VideoPlayer::Prepare(const std::string& url) {
    Close();
    decoder = std::make_unique<VideoDecoder>(url);
}

void VideoPlayer::Close() {
    Pause();
    film.reset();
    reason.clear();
    time = 0;
    if (!decoder) return;
    decoder->Stop();
    // It may still be busy with a large picture, and nobody waits for that.
    if (!Application::Current().isQuitting())
        InBackground(Application::Current().helper(),
                     [ending = std::move(decoder)]() mutable { ending.reset(); });
    // While the application quits, the decoder is destroyed here and its thread is waited for.
    // Otherwise it was moved away above and this changes nothing.
    decoder.reset();
}

void VideoPlayer::Play() {
    if (!film || isPlayingNow) return;
    isPlayingNow = true;
    sound->Play();
}

void VideoPlayer::Pause() {
    isPlayingNow = false;
    if (sound) sound->Stop();
}

int VideoPlayer::frame() const {
    // A time made by dividing by the frame rate may multiply back to slightly under the whole
    // number, and the cast would cut it to the frame before. The 0.01 prevents that.
    return film ? static_cast<int>(time * film->frameRate + 0.01) : 0;
}

void VideoPlayer::SetFrame(int frame) {
    if (!film) return;
    time = std::clamp(frame, 0, std::max(film->frameCount - 1, 0)) / film->frameRate;
    decoder->Seek(time);
}

void VideoPlayer::OnFrame() {
    if (!decoder || !reason.empty()) return;
    const Application& application = Application::Current();
    const double next = time + (isPlayingNow ? application.clock.unscaledFrameTime : 0);
    // The clock of a fast run would be far ahead by the time the next picture comes.
    if (application.options.isFast) decoder->WaitFor(next, 0.1);
    reason = decoder->failure();
    if (!reason.empty()) return Pause();
    if (!film) film = decoder->film();
    // With time 2.00, next 2.02 and film ready until 2.01, it becomes 2.01. The outer max keeps
    // time from running backwards when less than that is ready.
    time = std::max(time, std::min(next, decoder->readyUntil()));
    if (auto picture = decoder->TakePicture(time)) texture->Edit() = std::move(*picture);
    sound->volume = volume;
}

}  // namespace Engine
