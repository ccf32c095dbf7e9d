#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/math/Colour.h"
#include "game/race/RaceCamera.h"

#include <vector>

namespace Engine {
class Picture;
}

/// The buttons by which a spectator chooses whom the camera follows. Those of its mode are lit.
class HUDSpectatorCameraControls : public Engine::Component {
public:
    Engine::Ref<Engine::Picture> leaderIcon, actionIcon;
    std::vector<Engine::Ref<Engine::Picture>> followIcons;
    Engine::Colour chosenColour, otherColour;

    void Init(RaceCamera& raceCamera);
    void OnShow() override { Light(); }

    void OnClickCameraLead() { Choose(RaceCamera::Mode::SpectateLeader); }
    void OnClickCameraAction() { Choose(RaceCamera::Mode::SpectateAction); }
    // The racer just behind the one who is watched, and the one just ahead of him.
    void OnClickCameraFollowPrevious();
    void OnClickCameraFollowNext();

    ENGINE_DESCRIBE(HUDSpectatorCameraControls, (Engine::Component), leaderIcon, actionIcon, followIcons,
                    chosenColour, otherColour, OnClickCameraLead, OnClickCameraAction,
                    OnClickCameraFollowPrevious, OnClickCameraFollowNext)

private:
    void Choose(RaceCamera::Mode mode);
    void Light();

    Engine::Ref<RaceCamera> camera;
};
