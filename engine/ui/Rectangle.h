#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "engine/math/Rect.h"

#include <array>

namespace Engine {

/// Where a control lies on its parent's rectangle, in canvas units, y up. Each corner hangs on an anchor, a
/// point given as a share of the parent: anchors that are apart stretch the rectangle with its parent,
/// anchors in one point keep its size. Set the fields freely; the canvas places everything before it is
/// drawn.
class Rectangle : public Component {
public:
    // (0, 0) is the parent's lower left, (1, 1) its upper right corner.
    Vector2 anchorMin{0.5f, 0.5f};  ///< of the lower left corner
    Vector2 anchorMax{0.5f, 0.5f};  ///< of the upper right corner
    Vector2 offsetMin{-50, -50};    ///< from the anchor to the lower left corner
    Vector2 offsetMax{50, 50};      ///< from the anchor to the upper right corner
    /// The point, as a share of the rectangle, that it turns and grows around.
    Vector2 pivot{0.5f, 0.5f};
    /// How far it stands from its place for the moment, with all that is on it. Animations move this; layouts
    /// leave it alone.
    Vector2 shift{0, 0};

    /// The pivot's place relative to the anchors, at its share between them. Setting it moves the rectangle.
    Vector2 position() const { return offsetMin + (offsetMax - offsetMin) * pivot; }
    void SetPosition(const Vector2& position);

    /// How much larger the rectangle is than the room between its anchors: its size when they are one point.
    /// Setting it keeps the anchored position.
    Vector2 sizeBeyondAnchors() const { return offsetMax - offsetMin; }
    void SetSizeBeyondAnchors(const Vector2& size);

    /// The size in canvas units. Setting it keeps the anchors and the anchored position.
    Vector2 size() const;
    void SetSize(const Vector2& size);
    void SetWidth(float width) { SetSize({width, size().y}); }
    void SetHeight(float height) { SetSize({size().x, height}); }

    /// Both anchors in one point of the parent; size and position stay.
    void SetAnchor(const Vector2& anchor);
    /// Anchors and pivot in the same share of parent and rectangle: (0, 1) hangs the upper left corner on the
    /// parent's.
    void SetCorner(const Vector2& corner);
    /// Fills the parent up to a margin.
    void SetMargin(float margin);

    /// The rectangle in its own coordinates: the pivot is the origin.
    Rect rect() const;
    /// The corners in the world: lower left, upper left, upper right, lower right.
    std::array<Vector3, 4> worldCorners();
    /// Whether a point in the world, taken on the rectangle's plane, lies on it.
    bool Contains(const Vector3& worldPoint);

    /// Brings the transforms of the rectangle and of all that it lies on up to date. The canvas does it for
    /// everything before drawing; call it to read a world position right after a change.
    void Place();
    /// The same when the parents are up to date.
    void PlaceOnParent();

    ENGINE_DESCRIBE(Rectangle, (Component), anchorMin, anchorMax, offsetMin, offsetMax, pivot, shift,
                    SetAnchor, SetCorner, SetMargin, SetPosition, SetSize, SetWidth, SetHeight)

private:
    const Rectangle* parentRectangle() const;
};

}  // namespace Engine
