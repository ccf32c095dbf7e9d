#pragma once

#include "game/career/CareerTrackButton.h"

/// The boss at the end of a zone's road.
class CareerBossButton : public CareerTrackButton {
public:
    Engine::Ref<Engine::SceneObject> bossInfo;  ///< what opens the race, while it is closed

    void Init(int zone, int track) override;

    ENGINE_DESCRIBE(CareerBossButton, (CareerTrackButton), bossInfo)
};
