#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

#include <string>

namespace Engine {
class LocalisedText;
class ProgressBar;
class Text;
}  // namespace Engine

namespace ZarvoNet::Qrux::UserData {
struct Settings;
}

class FpsCounter;
class GameMode;
class HUDDebugInfo;
class HUDGameOpponentArrows;
class HUDVersus;
class RaceButtonHandler;

/// What lies over a race: place, clock, laps, buttons. The race mode tells it all values; its buttons write
/// what the player wants into the mode's input.
class HUDGame : public Engine::Component {
public:
    using Settings = ZarvoNet::Qrux::UserData::Settings;

    Engine::Ref<Engine::SceneObject> positionPlate;  ///< gone when nobody else rides
    Engine::Ref<Engine::Text> positionLabel;
    Engine::Ref<Engine::Text> timeLabel;
    Engine::Ref<Engine::LocalisedText> lapLabel;
    Engine::Ref<Engine::ProgressBar> progress;  ///< along the whole track
    Engine::Ref<Engine::Text> midScreenText;
    Engine::Ref<Engine::SceneObject> restartButton, pauseButton;
    Engine::Ref<Engine::SceneObject> drivingHelp;  ///< tells which keys drive, until the player has driven
    Engine::Ref<HUDGameOpponentArrows> opponentArrows;
    Engine::Ref<HUDVersus> versus;  ///< hidden until a race against one opponent shows it
    Engine::Ref<RaceButtonHandler> raceButtonHandler;
    Engine::Ref<Engine::SceneObject> raceButtons;  ///< only where there is a touch screen
    Engine::Ref<HUDDebugInfo> debugInfo;
    Engine::Ref<FpsCounter> fpsCounter;  ///< counts only while developers look

    void Show(GameMode& gameMode);
    /// Lays out the race buttons as the player likes them. They are let go.
    void ApplySettings(const Settings& settings);
    GameMode* mode() const { return shownMode; }  ///< that was shown last
    /// Nothing is seen of a transparent overlay, but its buttons work.
    void SetTransparent(bool isTransparent);

    // Texts are written only when a value changes.
    void SetPosition(int position, int total);
    void SetTime(float seconds);
    void SetLap(int current, int amount);
    void SetProgress(float share);

    void SetPauseButtonEnabled(bool isEnabled);
    void SetRestartButtonEnabled(bool isEnabled);
    /// Reminds the player of the restart button, when it may be what he needs.
    void AnimateRestartButton(bool isAnimated);
    /// Flashes a text for some seconds; a size of 1 is that of a place.
    void ShowMidScreenText(const std::string& text, float seconds, float size);

    void OnClickRestart();
    void OnClickPause();
    void OnClickGameTools();

    ENGINE_DESCRIBE(HUDGame, (Engine::Component), positionPlate, positionLabel, timeLabel, lapLabel, progress,
                    midScreenText, restartButton, pauseButton, drivingHelp, opponentArrows, versus,
                    raceButtonHandler, raceButtons, debugInfo, fpsCounter, OnClickRestart, OnClickPause,
                    OnClickGameTools)

private:
    Engine::Ref<GameMode> shownMode;
    int cachedPosition = -1, cachedTotal = -1;
    int cachedLap = -1, cachedLaps = -1;
    float cachedTime = -1;
    std::string clock;  ///< kept, so that the running time allocates nothing
    bool hasDriven = false;
};
