/*
 * Declares a popup with one switch for all sound and, for menu and race music, a slider with a
 * label that shows its volume in percent.
 */
#pragma once

#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/menus/Popup.h"

/// What the player wants to hear, and how loud.
class SoundOptionsPopup : public Popup<SoundOptionsPopup> {
public:
    Engine::Ref<Engine::Toggle> playSound;
    Engine::Ref<Engine::Slider> menuMusicSlider, raceMusicSlider;
    Engine::Ref<Engine::Text> menuMusicLabel, raceMusicLabel;

    void Init();
    // Saves the volumes, which the sliders change only in memory.
    void OnLeave() override;
    void OnChangePlaySound(bool isOn);
    void OnChangeMenuMusic(float volume);
    void OnChangeRaceMusic(float volume);

    ENGINE_DESCRIBE(SoundOptionsPopup, (Popup), playSound, menuMusicSlider, raceMusicSlider, menuMusicLabel,
                    raceMusicLabel, OnChangePlaySound, OnChangeMenuMusic, OnChangeRaceMusic)

private:
    void ShowVolumes();
};
