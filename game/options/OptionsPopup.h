/*
 * Declares the popup in which auto throttle and language are set directly, while sound, race
 * buttons, nation and help have popups of their own.
 */
#pragma once

#include "engine/ui/Toggle.h"
#include "game/menus/Popup.h"
#include "game/menus/TabBar.h"

/// What the player can set as he likes it.
class OptionsPopup : public Popup<OptionsPopup> {
public:
    Engine::Ref<Engine::Toggle> autoThrottle;
    Engine::Ref<TabBar> languages;

    void Init();
    void OnChangeAutoThrottle(bool isOn);
    // Takes the index of a tab, which is read as a Language value.
    void OnChangeLanguage(int index);
    void OnClickPlaySound();
    void OnClickConfigureRaceButtons();
    void OnClickChangeNation();
    void OnClickHelp();

    ENGINE_DESCRIBE(OptionsPopup, (Popup), autoThrottle, languages, OnChangeAutoThrottle, OnChangeLanguage,
                    OnClickPlaySound, OnClickConfigureRaceButtons, OnClickChangeNation, OnClickHelp)
};
