#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/math/Vector.h"

namespace Engine {
class Camera;
class Rectangle;
}  // namespace Engine

class HUDSpectatorCameraControls;
class RaceCamera;

/// Lets the spectator of a race over the network shrink it into a frame, and fill the screen with it again.
class HUDSpectatorNetworkedGame : public Engine::Component {
public:
    Engine::Ref<Engine::Rectangle> frame;          ///< the race fills it
    Engine::Vector2 pictureMin{0}, pictureMax{1};  ///< its corners when it is small, in shares of the screen
    Engine::Ref<Engine::SceneObject> pictureIcon, fullscreenIcon;  ///< where the button leads
    Engine::Ref<Engine::SceneObject> topbar;                       ///< only over the whole screen
    Engine::Ref<HUDSpectatorCameraControls> cameraControlsPicture, cameraControlsFullscreen;

    void Init(RaceCamera& raceCamera);
    void TogglePictureInPicture();

    void OnShow() override { ShowControls(); }
    void OnHide() override;
    void OnLateFrame() override;

    ENGINE_DESCRIBE(HUDSpectatorNetworkedGame, (Engine::Component), frame, pictureMin, pictureMax,
                    pictureIcon, fullscreenIcon, topbar, cameraControlsPicture, cameraControlsFullscreen,
                    TogglePictureInPicture)

private:
    void ShowControls();

    Engine::Ref<Engine::Camera> camera;
    bool isPictureInPicture = false;
};
