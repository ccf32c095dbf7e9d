/*
 * Plays the songs of a playlist one after another through two sources that trade places. Every
 * song starts in PlaySong, which hands the running source over to fade out and starts the new song
 * on the other. OnFrame moves the volumes, notices the end of a song and asks for the next one;
 * UpdateSources then writes the result into both sources.
 */
#include "engine/sound/MusicPlayer.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Resources.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"

#include <cmath>
#include <fstream>

namespace Engine {

ENGINE_TYPE(MusicPlayer)

namespace {

constexpr float fadeOutSeconds = 1;

std::vector<std::shared_ptr<AudioClip>> LoadPlaylist(const std::string& name) {
    std::vector<std::shared_ptr<AudioClip>> songs;
    std::ifstream lines(Application::Current().options.assetsFolder / "sounds/music" / (name + ".m3u"));
    if (!lines) Log::Error("There is no playlist " + name);
    for (std::string line; std::getline(lines, line);) {
        if (line.empty() || line.starts_with('#')) continue;
        // The ending is cut off: calm.ogg loads music/calm. A line without a dot stays whole, as
        // substr takes npos for the rest.
        auto song = Resources::Load<AudioClip>("music/" + line.substr(0, line.rfind('.')));
        if (song)
            songs.push_back(std::move(song));
        else
            Log::Error("There is no song " + line + ", which the playlist " + name + " names");
    }
    return songs;
}

}  // namespace

void MusicPlayer::OnCreate() {
    random = Application::Current().random;
    current = object().Add<AudioSource>();
    previous = object().Add<AudioSource>();
}

void MusicPlayer::SetPlaylist(std::string_view name) {
    playlistName = name;
    songs = LoadPlaylist(playlistName);
    PlayNextSong();
}

const AudioClip* MusicPlayer::song() const {
    return isPlaying ? songs[songIndex].get() : nullptr;
}

void MusicPlayer::PlaySong(size_t index) {
    // An index past the end stops the music, which also covers an empty playlist.
    if (index >= songs.size()) return Stop();
    songIndex = index;
    // After the last song this equals the size of the list, and PlayNextSong then begins again at
    // 0.
    nextSongs[playlistName] = index + 1;
    if (isPlaying) {
        std::swap(current, previous);
        previousVolume = 1;
    }
    isPlaying = true;
    current->clip = songs[songIndex];
    current->Play();
    UpdateSources();
}

void MusicPlayer::PlayRandomSong() {
    PlaySong(static_cast<size_t>(random.Int(0, static_cast<int>(songs.size()))));
}

void MusicPlayer::PlayNextSong() {
    const size_t next = nextSongs[playlistName];
    PlaySong(next < songs.size() ? next : 0);
}

void MusicPlayer::Stop() {
    isPlaying = false;
    current->Stop();
    previous->Stop();
}

void MusicPlayer::SetVolume(float volume, float fadeSeconds) {
    volumeTarget = volume;
    if (fadeSeconds <= 0) volumeNow = volume;
    // Going from 1 to 0.4 in 2 seconds gives a speed of 0.3 a second; the lower bound avoids a
    // division by zero.
    volumeSpeed = std::abs(volumeTarget - volumeNow) / std::max(fadeSeconds, 1e-3f);
    UpdateSources();
}

void MusicPlayer::OnFrame() {
    const auto seconds = static_cast<float>(Application::Current().clock.unscaledFrameTime);
    volumeNow = MoveTowards(volumeNow, volumeTarget, volumeSpeed * seconds);
    previousVolume = MoveTowards(previousVolume, 0, seconds / fadeOutSeconds);
    if (previousVolume == 0) previous->Stop();

    if (isPlaying && !current->isPlaying()) {
        // Cleared first, so that PlaySong does not take the ended song for one to fade out.
        isPlaying = false;
        if (isAdvancing && (isLooping || songIndex + 1 < songs.size())) PlayNextSong();
    }
    UpdateSources();
}

void MusicPlayer::UpdateSources() {
    current->volume = isMuted ? 0 : volumeNow;
    previous->volume = current->volume * previousVolume;
    current->isLooping = isLooping && isAdvancing && songs.size() == 1;  // without a gap
}

}  // namespace Engine
