#pragma once

#include "game/developer/neural/NeuralNetwork.h"
#include "game/developer/neural/Population.h"
#include "game/race/PlayerAI.h"

/// A computer driver whose decisions come from a neural network. It sees how its bike lies, how high its
/// wheels are and the ground ahead. When it has crashed it stays down.
class NeuralAI : public PlayerAI {
public:
    /// Whose genes are the weights; it does nothing without one.
    void SetGenome(std::shared_ptr<Population::Genome> newGenome);
    const std::shared_ptr<Population::Genome>& genome() const { return driver; }

    PhysicsInput HandleInput() override;
    bool ridesOnAfterCrash() const override { return false; }

private:
    void Look();

    std::shared_ptr<Population::Genome> driver;
    NeuralNetwork neural{9, 5, {8, 7}};
};
