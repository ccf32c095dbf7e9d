#pragma once

#include "engine/ui/Graphic.h"

namespace Engine {

class Control;

/// The body of everything that can be pressed: a thick plate that leans forward, with its lip and its shadow.
/// It follows the control at or above its object: pressed, it goes down with all that lies on it; out of use,
/// it lies flat. A row of a list follows none.
class Slab : public Graphic {
public:
    enum class Look {
        Go,      ///< what most players press next: one on a screen
        Second,  ///< the second choice
        Plain,
        Dark,
        Boss
    };
    BOOST_DESCRIBE_NESTED_ENUM(Look, Go, Second, Plain, Dark, Boss)

    Look look = Look::Plain;

    void OnCreate() override;
    void Draw(Brush& brush) override;

    ENGINE_DESCRIBE(Slab, (Graphic), look)

private:
    Ref<Control> control;
};

/// An upright panel that holds texts and controls, with its lip, its shadow and its cut corner.
class Panel : public Graphic {
public:
    bool isCard = false;  ///< smaller corners, for one of several side by side

    void Draw(Brush& brush) override;

    ENGINE_DESCRIBE(Panel, (Graphic), isCard)
};

/// The three stripes of an old fuel tank: once on a screen, beside its title or under the winner.
class Stripes : public Graphic {
public:
    void Draw(Brush& brush) override;

    ENGINE_DESCRIBE(Stripes, (Graphic))
};

}  // namespace Engine
