#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/math/Colour.h"

#include <vector>

namespace Engine {
class Animator;
class Graphic;
class Picture;
class ProgressBar;
class Text;
}  // namespace Engine

class CareerMode;
class TrackChallenge;

/// A card with one challenge of the career track: what it asks for, how far the player has come, and whether
/// it would count now. Over a race it comes when something worth telling happens, and goes after a quiet
/// second.
class HUDTrackChallengeToast : public Engine::Component {
public:
    enum class Status { Neutral, InTheGreen, NotCompleted };

    /// Takes "Show", and is told when the challenge is "Done" or "Missed". None where the card always shows.
    Engine::Ref<Engine::Animator> animator;
    Engine::Ref<Engine::Text> title, progressText;
    Engine::Ref<Engine::Text> reward;  ///< none where there is no room for it
    Engine::Ref<Engine::Picture> icon;
    Engine::Ref<Engine::SceneObject> checkmarkNode, failedNode, openNode;  ///< one of them shows at most
    /// With the trick that may still go wrong, and without.
    Engine::Ref<Engine::ProgressBar> currentSlider, storedSlider;
    std::vector<Engine::Ref<Engine::Graphic>> tinted;  ///< take the colour of the status
    std::vector<Engine::Colour> statusColours;

    /// Gives the challenges of the race's track to the cards below an object, and hides those that are left.
    /// While the race is halted the cards tell the rewards, and those of earlier races stand there too.
    static void ShowTrack(const Engine::SceneObject& cards, const CareerMode& mode, bool isHalted);

    /// Shows a challenge for a new race, or for the one that is halted.
    void Init(const TrackChallenge& challenge, const CareerMode& mode, bool showReward);
    /// From now on it goes when nothing happens.
    void StartRace() { isRaceStarted = true; }
    void SetCurrentPlayerPosition(int position) { currentPlayerPosition = position; }
    void Show();

    void OnCreate() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(HUDTrackChallengeToast, (Engine::Component), animator, title, progressText, reward, icon,
                    checkmarkNode, failedNode, openNode, currentSlider, storedSlider, tinted, statusColours)

private:
    bool isCompleted() const;
    Status status() const;
    void ShowTitle() const;
    void ShowProgress() const;
    void ShowStatus(Status status);

    const TrackChallenge* trackChallenge = nullptr;
    bool isBoss = false;
    bool isSaved = false;  ///< completed in an earlier race
    bool isRaceStarted = false;
    bool didFail = false;
    Status shownStatus{};
    int currentPlayerPosition = 1;
    float storedProgress = 0, currentProgress = 0;  ///< as the bars show them, on their way to the real ones
    double timerLeave = 0;                          ///< seconds since anything happened
    double timerCompleted = 0;                      ///< seconds since it was done
    float hasMovedBy = 0;                           ///< the bars, since the last quiet second
};
