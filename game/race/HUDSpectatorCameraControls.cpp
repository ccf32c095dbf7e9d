/*
 * Passes a spectator's choice on to the race camera and colours the icons to match. The buttons
 * set the camera's mode and then call Light, which reads the mode back from the camera, so no
 * second copy can drift from it. Until Init hands over the camera, nothing happens.
 */
#include "game/race/HUDSpectatorCameraControls.h"

#include "engine/data/Type.h"
#include "engine/ui/Picture.h"

using namespace Engine;
using Mode = RaceCamera::Mode;

ENGINE_TYPE(HUDSpectatorCameraControls)

void HUDSpectatorCameraControls::Init(RaceCamera& raceCamera) {
    camera = raceCamera;
    Light();
}

void HUDSpectatorCameraControls::OnClickCameraFollowPrevious() {
    Choose(Mode::SpectatePlayer);
    if (camera) camera->PreviousPlayer();
}

void HUDSpectatorCameraControls::OnClickCameraFollowNext() {
    Choose(Mode::SpectatePlayer);
    if (camera) camera->NextPlayer();
}

void HUDSpectatorCameraControls::Choose(Mode mode) {
    if (camera) camera->SetMode(mode);
    Light();
}

void HUDSpectatorCameraControls::Light() {
    if (!camera) return;
    const auto light = [&](Picture& icon, Mode ownMode) {
        icon.colour = camera->mode() == ownMode ? chosenColour : otherColour;
    };
    light(*leaderIcon, Mode::SpectateLeader);
    light(*actionIcon, Mode::SpectateAction);
    // These icons share one mode, so they light up and go dark together.
    for (Picture* icon : followIcons) light(*icon, Mode::SpectatePlayer);
}
