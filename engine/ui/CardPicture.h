#pragma once

#include "engine/ui/Picture.h"

namespace Engine {

/// A picture that covers all of its rectangle, on a card: what has no room there is left out, and so is the
/// upper right corner, which cards do not have. It can lean, as plates do.
class CardPicture : public Picture {
public:
    float cut = 24;
    float radius = 0;  ///< of the other corners
    bool leans = false;
    float zoom = 1;             ///< how much larger it is than it must be
    Vector2 focus{0.5f, 0.5f};  ///< its place in the middle, as far as it reaches; (0, 0) is its lower left

    void Draw(Brush& brush) override;

    ENGINE_DESCRIBE(CardPicture, (Picture), cut, radius, leans, zoom, focus)
};

}  // namespace Engine
