#pragma once

#include "engine/core/Component.h"
#include "game/simulation/GameInput.h"

class Player;
class RaceButtonHandler;

/// What a race is for: it steps the race session, hears from it, and decides what follows.
class GameMode : public Engine::Component {
public:
    GameInput gameInput;                         ///< what the player does
    Engine::Ref<RaceButtonHandler> raceButtons;  ///< none where he has no touch screen

    virtual void OnStartRace() {}
    /// Once for every racer, whoever rides him.
    virtual void OnCrossedFinishLine(Player& /*player*/) {}
};
