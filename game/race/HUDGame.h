#pragma once

#include "engine/data/Describe.h"
#include "game/race/HUDGameOpponentArrows.h"

namespace Engine {
class ProgressBar;
class Text;
}  // namespace Engine

class FpsCounter;
class GameMode;
class HUDDebugInfo;
class RaceButtonHandler;

/// What lies over a race: place, clock, laps, buttons. The race mode tells it all values; its buttons write
/// what the player wants into the mode's input.
class HUDGame : public Engine::Component {
public:
    Engine::Ref<Engine::Text> positionLabel;
    Engine::Ref<Engine::Text> lapLabel;
    Engine::Ref<Engine::Text> timeLabel;
    Engine::Ref<Engine::ProgressBar> progress;  ///< along the whole track
    Engine::Ref<Engine::SceneObject> positionPlate;
    Engine::Ref<Engine::SceneObject> restartButton, pauseButton;
    Engine::Ref<Engine::SceneObject> drivingHelp;  ///< tells which keys drive, until the player knows
    Engine::Ref<HUDGameOpponentArrows> opponentArrows;
    Engine::Ref<RaceButtonHandler> raceButtonHandler;  ///< only where there is a touch screen
    Engine::Ref<HUDDebugInfo> debugInfo;
    Engine::Ref<FpsCounter> fpsCounter;  ///< hidden, and idle until somebody shows it

    void Show(GameMode& gameMode);
    GameMode* mode() const { return shownMode; }  ///< that was shown last

    // Texts are written only when a value changes.
    void SetPosition(int position, int total);
    void SetTime(float time);
    void SetLap(int current, int amount);
    void SetProgress(float share);

    void SetPauseButtonEnabled(bool isEnabled);
    void SetRestartButtonEnabled(bool isEnabled);

    void OnClickRestart();
    void OnClickPause();

    ENGINE_DESCRIBE(HUDGame, (Engine::Component), positionLabel, lapLabel, timeLabel, progress, positionPlate,
                    restartButton, pauseButton, drivingHelp, opponentArrows, raceButtonHandler, debugInfo,
                    fpsCounter, OnClickRestart, OnClickPause)

private:
    Engine::Ref<GameMode> shownMode;
    int cachedPosition = -1, cachedTotal = -1;
    int cachedLap = -1, cachedLaps = -1;
    float cachedTime = -1;
    std::string clock;  ///< kept, so that the running time allocates nothing
};
