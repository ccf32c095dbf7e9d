#pragma once

#include "engine/core/Component.h"
#include "engine/core/Random.h"
#include "engine/data/Describe.h"
#include "engine/sound/AudioSource.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// Plays music, one playlist at a time. A playlist is a text file sounds/music/NAME.m3u that names a clip of
/// that folder on each line. A song that is replaced by another fades out below it.
class MusicPlayer : public Component {
public:
    bool isLooping = true;    ///< after the last song the first one follows
    bool isAdvancing = true;  ///< after a song the next one follows

    /// Changes to another playlist. It begins with its first song, and when it comes back with the one after
    /// the last that was heard of it.
    void SetPlaylist(std::string_view name);
    const std::string& playlist() const { return playlistName; }
    /// What plays now; none when it is silent.
    const AudioClip* song() const;

    void PlaySong(size_t index);
    void PlayRandomSong();
    void PlayNextSong();
    void Stop();

    /// The volume, 0 to 1, changes at once or evenly within some seconds.
    void SetVolume(float volume, float fadeSeconds = 0);
    float volume() const { return volumeNow; }

    /// Muted music goes on silently.
    bool isMuted = false;

    void OnCreate() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(MusicPlayer, (Component), isLooping, isAdvancing, isMuted)

private:
    void UpdateSources();

    std::string playlistName;
    std::vector<std::shared_ptr<AudioClip>> songs;
    size_t songIndex = 0;
    std::map<std::string, size_t, std::less<>> nextSongs;  ///< where each playlist goes on
    bool isPlaying = false;
    Random random;

    Ref<AudioSource> current;
    Ref<AudioSource> previous;  ///< fading out
    float previousVolume = 0;   ///< a share of volumeNow
    float volumeNow = 1;
    float volumeTarget = 1;
    float volumeSpeed = 0;  ///< change in a second
};

}  // namespace Engine
