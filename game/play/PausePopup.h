#pragma once

#include "engine/ui/LocalisedText.h"
#include "engine/ui/Text.h"
#include "game/menus/Popup.h"

class GameMode;
class HUDTrackChallengeToast;

/// Halts a race until the player rides on, begins it anew or leaves it. In the career it tells how the
/// track's challenges stand.
class PausePopup : public Popup<PausePopup> {
public:
    Engine::Ref<Engine::Text> title;  ///< the name of the track
    Engine::Ref<Engine::LocalisedText> menuLabel;
    Engine::Ref<Engine::SceneObject> challengeList;
    std::vector<Engine::Ref<HUDTrackChallengeToast>> trackChallengeToasts;

    void Init(GameMode& mode);

    void BeforeEnter() override;
    void OnLeave() override;
    void OnRemove() override;
    void OnClickedResume() { Close(); }
    void OnClickedRestart();
    void OnClickedMainMenu();
    void OnClickedOptions();

    ENGINE_DESCRIBE(PausePopup, (Popup), title, menuLabel, challengeList, trackChallengeToasts,
                    OnClickedResume, OnClickedRestart, OnClickedMainMenu, OnClickedOptions)

private:
    Engine::Ref<GameMode> gameMode;
};
