#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/data/Service.h"
#include "engine/sound/AudioMixer.h"
#include "engine/sound/MusicPlayer.h"

/// All that the game plays goes through here: music, and sounds by their names in assets/sounds. So one
/// switch mutes it all. What the player uses on screens sounds by itself.
class Audio : public Engine::Component {
public:
    enum class PlayLists { MenuMusic, RaceMusic, EndRace, MenuMusicFallback, RaceMusicFallback };

    // --- Music. Its volumes are shares, 0 to 1, of what the player has set for menus and for races.

    struct Change {
        float volume = 1;    ///< in the end
        float fadeTime = 0;  ///< seconds until then
    };
    /// Changes to other music, where that goes on with its next song. Nothing happens while the same plays.
    ///
    ///     audio.ChangeMusicPlaylist(Audio::PlayLists::MenuMusic, {.volume = 0.5f, .fadeTime = 10});
    void ChangeMusicPlaylist(PlayLists playlist, const Change& change);
    void MusicFadeToVolume(float targetVolume, float fadeTime);
    void PlayNextSong() { music->PlayNextSong(); }
    /// Takes the volumes over from the player's settings, at once.
    void UpdateMusicVolumes();
    float GetCurrentPlaylistVolume() const { return music->volume(); }
    /// MenuMusic as long as nothing else plays.
    PlayLists GetCurrentPlaylistEnum() const;

    // --- Sounds

    /// None when nothing is to be heard of it.
    Engine::Ref<Engine::AudioSource> PlayMixerSound(std::string_view name,
                                                    const Engine::AudioMixer::Settings& settings);
    Engine::Ref<Engine::AudioSource> PlayMixerSound(std::string_view name, float volume = 1) {
        return PlayMixerSound(name, {.volume = volume});
    }
    /// One of the folder sounds/loops: goes on at this volume until it is stopped.
    void PlayLoop(std::string_view name, float volume);
    void PlayAudioSource(Engine::AudioSource& source);
    /// Stops all but the music.
    void StopAllSoundEffects();

    // --- Silence

    bool isMuted() const { return isMutedNow; }
    /// The music of menus goes on silently meanwhile. That of a race ends, and another song begins in the
    /// end.
    void SetMuted(bool isMuted);
    bool isIngame = false;  ///< a race is there; it keeps this up to date

    void OnCreate() override;
    void OnFrame() override;

private:
    float maxVolume() const;

    Engine::Ref<Engine::AudioMixer> mixer;
    Engine::Ref<Engine::MusicPlayer> music;
    float menuMusicVolume = 0;
    float raceMusicVolume = 0;
    bool isMutedNow = false;
    bool isInitialized = false;  ///< by the player's settings, once they have been loaded
};
