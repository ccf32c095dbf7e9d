/*
 * Shrinks the race into a frame and lets it fill the screen again. The toggle animates the frame's
 * anchors, and OnLateFrame copies them into the camera's viewport, so the picture follows the
 * move. The top bar and both sets of controls stay hidden until ShowControls picks those for the
 * new state.
 */
#include "game/race/HUDSpectatorNetworkedGame.h"

#include "engine/data/Type.h"
#include "engine/draw/Camera.h"
#include "engine/motion/Animation.h"
#include "engine/ui/Rectangle.h"
#include "game/race/HUDSpectatorCameraControls.h"

using namespace Engine;

ENGINE_TYPE(HUDSpectatorNetworkedGame)

void HUDSpectatorNetworkedGame::Init(RaceCamera& raceCamera) {
    camera = raceCamera.object().Find<Camera>();
    cameraControlsPicture->Init(raceCamera);
    cameraControlsFullscreen->Init(raceCamera);
    ShowControls();
}

void HUDSpectatorNetworkedGame::TogglePictureInPicture() {
    constexpr double seconds = 0.3;
    isPictureInPicture = !isPictureInPicture;
    pictureIcon->SetActive(!isPictureInPicture);
    fullscreenIcon->SetActive(isPictureInPicture);
    topbar->SetActive(false);
    for (Component* controls : {&*cameraControlsPicture, &*cameraControlsFullscreen})
        controls->object().SetActive(false);
    // The button can be pressed again while the frame still moves, and two moves must not pull at
    // the same anchors.
    StopAnimations(frame->object());
    Animate(*this)
        .Unscaled()
        .Change(*frame, &Rectangle::anchorMin, isPictureInPicture ? pictureMin : Vector2(0), seconds,
                Ease::CubicInOut)
        .With()
        .Change(*frame, &Rectangle::anchorMax, isPictureInPicture ? pictureMax : Vector2(1), seconds,
                Ease::CubicInOut)
        .Call([this] {
            // After hiding, ShowControls would undo what OnHide did to the top bar; OnShow calls
            // it later anyway.
            if (isActive()) ShowControls();
        });
}

void HUDSpectatorNetworkedGame::ShowControls() {
    topbar->SetActive(!isPictureInPicture);
    cameraControlsPicture->object().SetActive(isPictureInPicture);
    cameraControlsFullscreen->object().SetActive(!isPictureInPicture);
}

void HUDSpectatorNetworkedGame::OnHide() {
    topbar->SetActive(true);
    if (camera) camera->viewport = {0, 0, 1, 1};
}

void HUDSpectatorNetworkedGame::OnLateFrame() {
    // Corners (0.6, 0.5) and (0.9, 0.8) give a viewport at (0.6, 0.5) of size 0.3 by 0.3.
    const Vector2 size = frame->anchorMax - frame->anchorMin;
    if (camera) camera->viewport = {frame->anchorMin.x, frame->anchorMin.y, size.x, size.y};
}
