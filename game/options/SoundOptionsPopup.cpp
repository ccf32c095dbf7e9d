/*
 * Shows the sound settings and passes changes to the audio at once. The switch for all sound saves
 * immediately, while the sliders change only the record in memory, which OnLeave then saves.
 */
#include "game/options/SoundOptionsPopup.h"

#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Settings.h"
#include "game/foundation/NumberUtil.h"
#include "game/services/Audio.h"

using namespace Engine;

ENGINE_TYPE(SoundOptionsPopup)

namespace {

ZarvoNet::Qrux::UserData::Settings& settings() {
    return UserDataManager::Get<ZarvoNet::Qrux::UserData::Settings>().data;
}

void Save() {
    UserDataManager::Get<ZarvoNet::Qrux::UserData::Settings>().Save();
}

std::string Percentage(float share) {
    // A share of 0.25 becomes the whole number 25 before it is formatted.
    return Utils::NumberUtil::FormatPercent(RoundToInt(static_cast<double>(share) * 100));
}

}  // namespace

void SoundOptionsPopup::Init() {
    playSound->SetOn(!settings().generalDisableSound);
    menuMusicSlider->SetValue(settings().audioMenuMusicVolume);
    raceMusicSlider->SetValue(settings().audioRaceMusicVolume);
    ShowVolumes();
}

void SoundOptionsPopup::ShowVolumes() {
    menuMusicLabel->text = Percentage(settings().audioMenuMusicVolume);
    raceMusicLabel->text = Percentage(settings().audioRaceMusicVolume);
}

void SoundOptionsPopup::OnChangePlaySound(bool isOn) {
    // The record holds the opposite of the toggle, so this is the case where nothing has changed.
    if (settings().generalDisableSound == !isOn) return;
    settings().generalDisableSound = !isOn;
    Service<Audio>().SetMuted(!isOn);
    Save();
}

void SoundOptionsPopup::OnChangeMenuMusic(float volume) {
    settings().audioMenuMusicVolume = volume;
    // No volume is passed along, so the setting has to be stored before this call.
    Service<Audio>().UpdateMusicVolumes();
    ShowVolumes();
}

void SoundOptionsPopup::OnChangeRaceMusic(float volume) {
    settings().audioRaceMusicVolume = volume;
    Service<Audio>().UpdateMusicVolumes();
    ShowVolumes();
}

// Saving once here spares a write for every small movement of a slider.
void SoundOptionsPopup::OnLeave() {
    Save();
}
