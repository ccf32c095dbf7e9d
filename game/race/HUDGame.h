#pragma once

#include "game/race/HUDStrip.h"

#include <string>
#include <vector>

namespace ZarvoNet::Qrux::UserData {
struct Settings;
}

class CareerMode;
class FpsCounter;
class GameMode;
class HUDDebugInfo;
class HUDGameOpponentArrows;
class HUDTrackChallengeToast;
class HUDVersus;
class RaceButtonHandler;

/// What lies over a race: place, clock, laps, challenges, buttons. The race mode tells it all values; its
/// buttons write what the player wants into the mode's input.
class HUDGame : public HUDStrip {
public:
    using Settings = ZarvoNet::Qrux::UserData::Settings;

    Engine::Ref<Engine::Text> midScreenText;
    Engine::Ref<Engine::SceneObject> restartButton, pauseButton;
    Engine::Ref<Engine::SceneObject> loginButton;  ///< at the gate of the career, for who has not signed in
    Engine::Ref<Engine::SceneObject> drivingHelp;  ///< tells which keys drive, until the player has driven
    Engine::Ref<Engine::SceneObject> firstSteps;   ///< what is to be pressed, for who rides the first time
    Engine::Ref<Engine::SceneObject> gripHint;    ///< tells why the bike does not move, however much he tries
    Engine::Ref<Engine::SceneObject> finishHint;  ///< tells how to go on
    Engine::Ref<HUDGameOpponentArrows> opponentArrows;
    Engine::Ref<Engine::SceneObject> missionParent;  ///< holds the challenges, in career races alone
    std::vector<Engine::Ref<HUDTrackChallengeToast>> trackChallengeToasts;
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

    void SetPosition(int position, int total) override;
    void SetProgress(float share) override;

    /// Shows the challenges of the career track that are still to be done. They stay until the race starts.
    void SetMissions(const CareerMode& careerMode);
    /// The career race begins.
    void StartMissions();
    /// Until the next race is shown.
    void SetTrackChallengesVisibility(bool isVisible);

    /// Points out the buttons or the keys that drive.
    void ShowTutorialArrows(bool areShown);

    void SetPauseButtonEnabled(bool isEnabled);
    void SetRestartButtonEnabled(bool isEnabled);
    /// Reminds the player of the restart button, when it may be what he needs.
    void AnimateRestartButton(bool isAnimated);
    /// For who is through the finish where no result follows. Until the next race is shown.
    void ShowFinishHint(bool isShown);
    /// Flashes a text for some seconds; a size of 1 is that of a place.
    void ShowMidScreenText(const std::string& text, float seconds, float size);

    void OnClickRestart();
    void OnClickPause();
    void OnClickLogin();
    void OnClickGameTools();

    ENGINE_DESCRIBE(HUDGame, (HUDStrip), midScreenText, restartButton, pauseButton, loginButton, drivingHelp,
                    firstSteps, gripHint, finishHint, opponentArrows, missionParent, trackChallengeToasts,
                    versus, raceButtonHandler, raceButtons, debugInfo, fpsCounter, OnClickRestart,
                    OnClickPause, OnClickLogin, OnClickGameTools)

private:
    Engine::Ref<GameMode> shownMode;
    bool hasDriven = false;
};
