#pragma once

#include "engine/ui/Picture.h"

namespace Engine {

/// A picture that covers all of its rectangle, on a card: what has no room there is left out, and so is the
/// upper right corner, which cards do not have.
class CardPicture : public Picture {
public:
    float cut = 24;

    void Draw(Brush& brush) override;

    ENGINE_DESCRIBE(CardPicture, (Picture), cut)
};

}  // namespace Engine
