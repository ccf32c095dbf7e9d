#pragma once

#include "game/career/CareerTrackButton.h"

/// The boss at the end of a zone's road, in his own gear. Until he is open one sees only his shape, and the
/// name of his track.
class CareerBossButton : public CareerTrackButton {
public:
    Engine::Ref<Engine::Picture> portrait;
    Engine::Ref<Engine::SceneObject> bossInfo;  ///< what opens the race, while it is closed

    void Init(int zone, int track) override;

    ENGINE_DESCRIBE(CareerBossButton, (CareerTrackButton), portrait, bossInfo)

private:
    void ShowPortrait();

    int portraitZone = 0;  ///< whose boss is seen, or is on his way
};
