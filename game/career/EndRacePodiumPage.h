#pragma once

#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "game/career/CareerMode.h"
#include "game/showroom/WinnersPodium.h"

#include <functional>

/// The first page after a race of the career: the first three on a podium, or alone who was first against a
/// boss.
class EndRacePodiumPage : public Engine::Component {
public:
    Engine::Ref<WinnersPodium> podium;
    std::vector<Engine::Ref<Engine::Text>> nameLabels;  ///< from the first place on
    Engine::Ref<Engine::Text> trackName;
    Engine::Ref<Engine::Picture> sunGlowBig, sunGlowSmall;
    Engine::Ref<Engine::SceneObject> continueButton;
    Engine::Ref<Engine::SceneObject> restartButton;  ///< for those who can do better

    /// Resolved when all riders are dressed. A place of 0 is the first one.
    Engine::Promise<> Initialize(const CareerMode& mode, int placement, const UserTrackResult& results);

    /// Runs the action when the menu has come in and some seconds have passed. Nothing in the menu reacts
    /// before.
    Engine::Routine ShowTutorialDelayed(float delayTime, std::function<void()> action);

    ENGINE_DESCRIBE(EndRacePodiumPage, (Engine::Component), podium, nameLabels, trackName, sunGlowBig,
                    sunGlowSmall, continueButton, restartButton)

private:
    void Shine();
};
