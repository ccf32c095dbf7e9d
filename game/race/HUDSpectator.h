#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Pointer.h"
#include "game/race/HUDStrip.h"

class GameMode;
class HUDSpectatorCameraControls;
class HUDSpectatorNetworkedGame;
class HUDSpectatorTournament;

/// What lies over recorded runs that the player only watches: place, time and lap of the racer whom the
/// camera follows, and the ways back.
class HUDSpectator : public HUDStrip, public Engine::BackTarget {
public:
    Engine::Ref<Engine::SceneObject> challengeRow;
    Engine::Ref<Engine::Text> challengeTime;  ///< that is left for a challenge
    Engine::Ref<HUDSpectatorCameraControls> cameraControls;
    Engine::Ref<HUDSpectatorNetworkedGame> networkedGame;
    Engine::Ref<HUDSpectatorTournament> tournament;
    Engine::Ref<Engine::Button> restartButton, backButton;
    Engine::Ref<Engine::SceneObject> toolsButton;  ///< for developers

    /// With camera controls the camera begins with the leader. A race over the network can be shrunk.
    void Setup(GameMode& gameMode, bool showCameraControls, bool isNetworked);

    /// Nothing as long as it is 0.
    void SetTime(float seconds) override;

    void OnClickRestart();
    void OnClickBack();
    void OnClickedTools();

    void OnFrame() override;
    void OnBack() override { OnClickBack(); }

    ENGINE_DESCRIBE(HUDSpectator, (HUDStrip), challengeRow, challengeTime, cameraControls, networkedGame,
                    tournament, restartButton, backButton, toolsButton, OnClickRestart, OnClickBack,
                    OnClickedTools)

private:
    Engine::Ref<GameMode> mode;
};
