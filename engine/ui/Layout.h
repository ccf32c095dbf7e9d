#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "engine/math/Vector.h"

namespace Engine {

class Rectangle;

/// How much room something wants on a layout group. A text or a picture says it for itself; the largest wish
/// of an object's components counts.
class LayoutWish {
public:
    virtual ~LayoutWish() = default;
    /// In canvas units; negative where it does not care.
    virtual Vector2 preferredSize() const = 0;
};

/// A wish given by hand, which goes before all others on its object.
class LayoutElement : public Component {
public:
    Vector2 preferred{-1, -1};  ///< negative: what the other components want
    Vector2 flexible{0, 0};     ///< its share of the room that is left over
    bool isIgnored = false;     ///< the group leaves the object where it is

    ENGINE_DESCRIBE(LayoutElement, (Component), preferred, flexible, isIgnored)
};

/// The room that an object wants: by its LayoutElement, else by its texts, pictures and groups, else its
/// size.
Vector2 PreferredSizeOf(const Rectangle& rectangle);

/// Places the active children of its object. The canvas lets it do so before drawing.
class LayoutGroup : public Component, public LayoutWish {
public:
    Vector2 paddingMin{0, 0};  ///< free room at the lower left
    Vector2 paddingMax{0, 0};  ///< and at the upper right
    Vector2 spacing{0, 0};
    Vector2 alignment{0, 1};  ///< where the children stand when there is room left: (0, 1) is the upper left
    /// Gives the rectangle itself the size that its children want, in each direction.
    bool fitsWidth = false;
    bool fitsHeight = false;

    /// Places the children and, where it fits itself to them, sets its own size.
    void Arrange();

    ENGINE_DESCRIBE(LayoutGroup, (Component), paddingMin, paddingMax, spacing, alignment, fitsWidth,
                    fitsHeight)

protected:
    virtual void ArrangeChildren(Rectangle& own) = 0;
};

/// Children side by side, or one below the other. Each gets the size it wants; what is left over goes to
/// those that are flexible, what is missing is taken from all alike.
class LineLayout : public LayoutGroup {
public:
    bool isVertical = false;
    /// Children fill the group across the line instead of keeping their own size.
    bool fillsAcross = true;
    /// The children keep their sizes; the group only places them.
    bool keepsSizes = false;

    Vector2 preferredSize() const override;

    ENGINE_DESCRIBE(LineLayout, (LayoutGroup), isVertical, fillsAcross, keepsSizes)

protected:
    void ArrangeChildren(Rectangle& own) override;
};

/// Children of one size in rows from the upper left.
class GridLayout : public LayoutGroup {
public:
    Vector2 cellSize{100, 100};
    int columns = 0;  ///< as many as have room when 0

    Vector2 preferredSize() const override;

    ENGINE_DESCRIBE(GridLayout, (LayoutGroup), cellSize, columns)

protected:
    void ArrangeChildren(Rectangle& own) override;
    int ColumnsIn(float width) const;
};

/// Lays out everything below a rectangle: groups arrange their children, all transforms are brought up to
/// date.
void LayOut(Rectangle& root);

}  // namespace Engine
