#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/LocalisedText.h"
#include "engine/ui/Text.h"
#include "game/menus/Popup.h"

class PlayMode;

/// Halts a race until the player rides on, begins it anew or leaves it.
class PausePopup : public Popup<PausePopup> {
public:
    Engine::Ref<Engine::Text> title;  ///< the name of the track
    Engine::Ref<Engine::LocalisedText> menuLabel;
    Engine::Ref<Engine::Button> restartButton;
    Engine::Ref<Engine::SceneObject> panels;  ///< side by side; a race can add one of its own

    void Init(PlayMode& mode);

    void OnFrame() override;
    void OnLeave() override;
    void OnRemove() override;
    void OnClickedResume() { Close(); }
    void OnClickedRestart();
    void OnClickedMainMenu();
    void OnClickedOptions();

    ENGINE_DESCRIBE(PausePopup, (Popup), title, menuLabel, restartButton, panels, OnClickedResume,
                    OnClickedRestart, OnClickedMainMenu, OnClickedOptions)

private:
    Engine::Ref<PlayMode> playMode;
};
