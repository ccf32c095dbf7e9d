/*
 * Turns requests for music and sounds into calls on a MusicPlayer and an AudioMixer, and drops
 * sounds while isMutedNow is set. Volumes and the mute switch come from the player's Settings,
 * which OnFrame applies once, as soon as they are loaded. The current playlist is not stored here:
 * its name is read back from the music player, and it decides whether the menu or the race volume
 * counts.
 */
#include "game/services/Audio.h"

#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "engine/data/PerEnumerator.h"
#include "engine/data/Service.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Settings.h"
#include "game/services/AddressableAssetManager.h"

#include <algorithm>

using namespace Engine;
using ZarvoNet::Qrux::UserData::Settings;

namespace {

using PlayLists = Audio::PlayLists;

constexpr PerEnumerator<PlayLists, std::string_view> playlistNames{
    {PlayLists::MenuMusic, "menu_playlist"},
    {PlayLists::RaceMusic, "race_playlist"},
    {PlayLists::EndRace, "end_race_playlist"},
    {PlayLists::MenuMusicFallback, "menu_playlist_fallback"},
    {PlayLists::RaceMusicFallback, "race_playlist_fallback"},
};

/// While the music that comes later is not there yet, the game has some of its own.
PlayLists Available(PlayLists playlist) {
    if (Service<AddressableAssetManager>().hasDownloadedOptionalAssets()) return playlist;
    if (playlist == PlayLists::MenuMusic) return PlayLists::MenuMusicFallback;
    if (playlist == PlayLists::RaceMusic) return PlayLists::RaceMusicFallback;
    return playlist;
}

}  // namespace

void Audio::OnCreate() {
    mixer = object().Add<AudioMixer>();
    // The music gets an object of its own, by which StopAllSoundEffects tells its source from
    // those of the sounds.
    music = SceneObject::Create("Music", &object()).Add<MusicPlayer>();
    UpdateMusicVolumes();

    EventSystem& screens = Service<EventSystem>();
    screens.onUse.Add(*this, [this](const Control& control) {
        PlayMixerSound(!control.sound.empty() ? control.sound : control.isSun() ? "confirm" : "click");
    });
    screens.onBack.Add(*this, [this] { PlayMixerSound("back"); });
    OnFrame();  // who has switched the sound off hears nothing from the start
}

void Audio::OnFrame() {
    if (isInitialized || !UserDataManager::Get<Settings>().isLoaded()) return;
    isInitialized = true;
    UpdateMusicVolumes();
    SetMuted(UserDataManager::Get<Settings>().data.generalDisableSound);
}

// --- Music

Audio::PlayLists Audio::GetCurrentPlaylistEnum() const {
    // The position found is cast to the enumerator, so positions in the table must equal the
    // enum's values.
    const auto found = std::ranges::find(playlistNames, music->playlist());
    return found == playlistNames.end() ? PlayLists::MenuMusic
                                        : static_cast<PlayLists>(found - playlistNames.begin());
}

void Audio::ChangeMusicPlaylist(PlayLists playlist, const Change& change) {
    // Replaced before the comparison, so that asking for MenuMusic again after the download
    // changes from the fallback list to the real one.
    playlist = Available(playlist);
    const std::string_view name = playlistNames[playlist];
    const bool isSame = music->playlist() == name;
    // This skips the fade as well: another volume for the music that plays needs
    // MusicFadeToVolume.
    if (isSame && music->song()) return;
    if (isSame) {
        music->PlayRandomSong();
    } else {
        music->isLooping = music->isAdvancing = playlist != PlayLists::EndRace;
        music->SetPlaylist(name);
    }
    // Must follow SetPlaylist, because maxVolume goes by the playlist that is set now.
    MusicFadeToVolume(change.volume, change.fadeTime);
}

float Audio::maxVolume() const {
    const PlayLists playlist = GetCurrentPlaylistEnum();
    const bool isMenu = playlist == PlayLists::MenuMusic || playlist == PlayLists::MenuMusicFallback;
    return isMenu ? menuMusicVolume : raceMusicVolume;
}

void Audio::MusicFadeToVolume(float targetVolume, float fadeTime) {
    // With a race volume of 0.8, a target of 0.5 gives 0.4.
    music->SetVolume(std::clamp(maxVolume() * targetVolume, 0.0f, 1.0f), fadeTime);
}

void Audio::UpdateMusicVolumes() {
    const Settings& settings = UserDataManager::Get<Settings>().data;
    menuMusicVolume = settings.audioMenuMusicVolume;
    raceMusicVolume = settings.audioRaceMusicVolume;
    // Goes to the full share, so a lower one set by an earlier fade is lost.
    MusicFadeToVolume(1, 0);
}

// --- Sounds

Ref<AudioSource> Audio::PlayMixerSound(std::string_view name, const AudioMixer::Settings& settings) {
    if (isMutedNow || settings.volume <= 0) return nullptr;
    return mixer->Play(name, settings);
}

void Audio::PlayLoop(std::string_view name, float volume) {
    if (!isMutedNow) mixer->Play(name, {.volume = volume});
}

void Audio::PlayAudioSource(AudioSource& source) {
    if (!isMutedNow) source.Play();
}

void Audio::StopAllSoundEffects() {
    ForEachInScenes<AudioSource>(
        [&](AudioSource& source) {
            if (&source.object() != &music->object()) source.Stop();
        },
        true);
}

// --- Silence

void Audio::SetMuted(bool isMuted) {
    if (isMuted == isMutedNow) return;
    isMutedNow = music->isMuted = isMuted;
    if (isMuted) {
        // Sounds stopped here, and loops asked for while muted, do not come back when the sound is
        // switched on again.
        StopAllSoundEffects();
        if (isIngame) music->Stop();
    } else if (isIngame && !music->song()) {
        music->PlayNextSong();
    }
}
