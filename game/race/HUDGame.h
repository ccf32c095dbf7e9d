#pragma once

#include "engine/input/Devices.h"
#include "game/race/HUDStrip.h"

#include <string>

namespace Engine {
class Rectangle;
}
namespace ZarvoNet::Qrux::UserData {
struct Settings;
}

class FpsCounter;
class GameMode;
class HUDDebugInfo;
class HUDGameOpponentArrows;
class HUDVersus;
class RaceButtonHandler;

/// What lies over a race: place, clock, laps, buttons. It looks at the race by itself, and its buttons write
/// what the player wants into the mode's input. What one kind of race has of its own it puts on `extras`.
class HUDGame : public HUDStrip {
public:
    using Settings = ZarvoNet::Qrux::UserData::Settings;

    Engine::Ref<Engine::Rectangle> strip;
    Engine::Ref<Engine::Text> midScreenText;
    Engine::Ref<Engine::SceneObject> restartButton, pauseButton;
    Engine::Ref<Engine::SceneObject> drivingHelp;  ///< tells what drives, until the player has driven
    Engine::Ref<Engine::SceneObject> firstSteps;   ///< what is to be pressed, for who rides the first time
    Engine::Ref<Engine::SceneObject> startHint;    ///< tells how the bike starts, to who waits for it
    Engine::Ref<Engine::SceneObject> gripHint;    ///< tells why the bike does not move, however much he tries
    Engine::Ref<Engine::SceneObject> finishHint;  ///< tells how to go on
    Engine::Ref<HUDGameOpponentArrows> opponentArrows;
    Engine::Ref<Engine::SceneObject> extras;  ///< covers the screen; emptied when another race is shown
    Engine::Ref<HUDVersus> versus;            ///< hidden until a race against one opponent shows it
    Engine::Ref<RaceButtonHandler> raceButtonHandler;
    Engine::Ref<Engine::SceneObject> raceButtons;  ///< only while thumbs ride
    Engine::Ref<HUDDebugInfo> debugInfo;
    Engine::Ref<FpsCounter> fpsCounter;  ///< counts only while developers look

    void Show(GameMode& gameMode);
    /// Lays out the race buttons as the player likes them. They are let go.
    void ApplySettings(const Settings& settings);
    GameMode* mode() const { return shownMode; }  ///< that was shown last
    /// Nothing is seen of a transparent overlay, but its buttons work.
    void SetTransparent(bool isTransparent);

    void SetProgress(float share) override;

    /// Points out the buttons or the keys that drive.
    void ShowTutorialArrows(bool areShown);

    void SetPauseButtonEnabled(bool isEnabled);
    void SetRestartButtonEnabled(bool isEnabled);
    /// Reminds the player of the restart button, when it may be what he needs.
    void AnimateRestartButton(bool isAnimated);
    /// He is through the finish: tells how to go on where nothing else follows.
    void ShowFinish();
    /// Flashes a text for some seconds; a size of 1 is that of a place.
    void ShowMidScreenText(const std::string& text, float seconds, float size);

    void OnClickRestart();
    void OnClickPause();
    void OnClickGameTools();

    void OnFrame() override;

    ENGINE_DESCRIBE(HUDGame, (HUDStrip), strip, midScreenText, restartButton, pauseButton, drivingHelp,
                    firstSteps, startHint, gripHint, finishHint, opponentArrows, extras, versus,
                    raceButtonHandler, raceButtons, debugInfo, fpsCounter, OnClickRestart, OnClickPause,
                    OnClickGameTools)

private:
    void MakeRoomForRestart();
    void ShowControls();
    void ShowPlaces();
    void PointAtOpponent();
    void HelpWithStart();
    void HelpWithGrip();

    Engine::Ref<GameMode> shownMode;
    Engine::Device shownDevice = Engine::Device::Keyboard;  ///< whose controls are shown
    bool isTeaching = false;
    bool hasDriven = false;
    double timeAtGate = 0;  ///< seconds for which he could have started
    float stuckAt = 0;      ///< the way from which on the player hardly gets farther, in metres
    double timeStuck = 0;   ///< seconds since then
};
