#pragma once

#include "engine/core/Component.h"
#include "game/simulation/PhysicsInput.h"

class Player;

/// A computer driver, on an object below the racer that it drives.
class PlayerAI : public Engine::Component {
public:
    Engine::Ref<Player> player;

    void Init(Player& racer) {
        player = racer;
        OnInit();
    }
    /// The racer stands in his level.
    virtual void OnInit() {}
    /// How many drivers came before him: equal ones would ride as one.
    virtual void SetNumber(int /*number*/) {}
    /// The controls of this step.
    virtual PhysicsInput HandleInput() = 0;
    /// Else a crash ends his run.
    virtual bool ridesOnAfterCrash() const { return true; }
};
