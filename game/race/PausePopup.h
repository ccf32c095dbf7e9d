#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

class GameMode;

/// Halts a race until the player rides on, begins it anew or leaves it.
class PausePopup : public Engine::Component {
public:
    static PausePopup& Open(GameMode& mode);

    void OnFrame() override;
    void OnRemove() override;
    void OnClickedResume();
    void OnClickedRestart();
    void OnClickedMainMenu();

    ENGINE_DESCRIBE(PausePopup, (Engine::Component), OnClickedResume, OnClickedRestart, OnClickedMainMenu)

private:
    Engine::Ref<GameMode> gameMode;
};
