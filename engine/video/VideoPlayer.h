#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "engine/draw/Texture.h"
#include "engine/sound/AudioSource.h"
#include "engine/video/VideoDecoder.h"

#include <memory>
#include <string>

namespace Engine {

/// Plays a film from a web address into a texture, by the clock and also while the game is paused. It waits
/// where the film has not arrived yet.
class VideoPlayer : public Component {
public:
    /// What is seen of it; black before there is anything.
    const std::shared_ptr<Texture> texture = std::make_shared<Texture>(Image(16, 9));
    float volume = 1;  ///< 0 to 1

    /// Fetches a film in the place of the one before. It begins when somebody plays it.
    void Prepare(const std::string& url);
    bool isPrepared() const { return film.has_value(); }
    /// Why it can no longer be played; empty as long as it can.
    const std::string& failure() const { return reason; }

    void Play();
    void Pause();
    bool isPlaying() const { return isPlayingNow; }

    /// The number of the picture that is seen, from 0.
    int frame() const;
    void SetFrame(int frame);
    /// 0 when the film has no known end.
    int frameCount() const { return film ? film->frameCount : 0; }

    void OnCreate() override;
    void OnFrame() override;
    void OnHide() override { Pause(); }
    void OnRemove() override { Close(); }

    ENGINE_DESCRIBE(VideoPlayer, (Component), volume, Play, Pause)

private:
    struct Sound;

    void Close();

    std::unique_ptr<VideoDecoder> decoder;
    std::optional<VideoDecoder::Film> film;
    std::string reason;
    Ref<AudioSource> sound;
    double time = 0;  ///< in the film, in seconds
    bool isPlayingNow = false;
};

}  // namespace Engine
