#pragma once

#include "engine/core/Component.h"

class GameCore;

/// What one hears of a race: its racers and the place, from where the racer is whom the camera follows. While
/// the game is paused or muted, all of it is silent.
class RaceAudio : public Engine::Component {
public:
    GameCore* race = nullptr;

    /// Once in every fixed step, when the racers have moved.
    void FixedTick();

    void OnCreate() override;
    void OnFrame() override;
    void OnRemove() override;

private:
    bool isSilent = false;
};
