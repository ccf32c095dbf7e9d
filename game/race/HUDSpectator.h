#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

namespace Engine {
class LocalisedText;
class ProgressBar;
class Text;
}  // namespace Engine

class GameMode;
class HUDSpectatorCameraControls;

/// What lies over recorded runs that the player only watches: place, time and lap of the racer whom the
/// camera follows, and the ways back. The race mode tells it all values.
class HUDSpectator : public Engine::Component {
public:
    Engine::Ref<Engine::Text> positionLabel, timeLabel;
    Engine::Ref<Engine::LocalisedText> lapLabel;
    Engine::Ref<Engine::ProgressBar> progress;  ///< along the whole track
    Engine::Ref<Engine::SceneObject> challengeRow;
    Engine::Ref<Engine::Text> challengeTime;  ///< that is left for a challenge
    Engine::Ref<HUDSpectatorCameraControls> cameraControls;

    /// With camera controls the camera begins with the leader.
    void Setup(GameMode& gameMode, bool showCameraControls);

    void SetPosition(int position, int total);
    void SetTime(float seconds);
    void SetLap(int current, int amount);
    void SetProgress(float share);

    void OnClickRestart();
    void OnClickBack();

    void OnFrame() override;

    ENGINE_DESCRIBE(HUDSpectator, (Engine::Component), positionLabel, timeLabel, lapLabel, progress,
                    challengeRow, challengeTime, cameraControls, OnClickRestart, OnClickBack)

private:
    Engine::Ref<GameMode> mode;
};
