#pragma once

#include "engine/draw/Texture.h"

#include <memory>
#include <string>
#include <vector>

/// Names and pictures for opponents who are not real people. First names and pictures come in an order that
/// belongs to the device and goes on in the next run, so that they are long in coming back.
class RandomProfileGenerator {
public:
    RandomProfileGenerator();

    /// "Nora Lind"
    std::string NextName();
    /// None for those who have none.
    std::shared_ptr<Engine::Texture> NextPicture();
    /// Keeps how far the orders have been used.
    void Save() const;

    /// The numbers from `start` on in a random order.
    static std::vector<int> CreateRandomList(int start, int size);

private:
    size_t currentFirstName, currentPicture;
};
