/*
 * Turns anchors, offsets and pivot into a size, a local rect and a place for the transform. A size
 * is found by going up through the parents for as long as the anchors are apart. The setters
 * change only the fields, so the transform is out of date until Place or PlaceOnParent has run;
 * worldCorners and Contains therefore call Place first.
 */
#include "engine/ui/Rectangle.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

namespace Engine {

ENGINE_TYPE(Rectangle)

const Rectangle* Rectangle::parentRectangle() const {
    const SceneObject* parent = object().parent();
    return parent ? parent->Find<Rectangle>() : nullptr;
}

void Rectangle::SetPosition(const Vector2& newPosition) {
    const Vector2 change = newPosition - position();
    offsetMin += change;
    offsetMax += change;
}

void Rectangle::SetSizeBeyondAnchors(const Vector2& size) {
    const Vector2 place = position();
    offsetMin = place - size * pivot;
    offsetMax = offsetMin + size;
}

Vector2 Rectangle::size() const {
    const Vector2 own = sizeBeyondAnchors();
    if (anchorMin == anchorMax) return own;  // spares the way up to the canvas
    const Rectangle* parent = parentRectangle();
    return parent ? own + (anchorMax - anchorMin) * parent->size() : own;
}

void Rectangle::SetSize(const Vector2& newSize) {
    // Only the part beyond the anchors can be set, so the difference is added to it: on a parent
    // 200 wide, with anchors 0 and 1 and -20 beyond them, the width is 180; asking for 150 gives
    // -20 + 150 - 180 = -50.
    SetSizeBeyondAnchors(sizeBeyondAnchors() + newSize - size());
}

void Rectangle::SetAnchor(const Vector2& anchor) {
    // Both are read first, since a stretched size depends on the anchors that change next.
    const Vector2 currentSize = size(), currentPosition = position();
    anchorMin = anchorMax = anchor;
    SetSizeBeyondAnchors(currentSize);
    SetPosition(currentPosition);
}

void Rectangle::SetCorner(const Vector2& corner) {
    const Vector2 currentPosition = position();
    pivot = corner;
    SetPosition(currentPosition);
    SetAnchor(corner);
}

void Rectangle::SetMargin(float margin) {
    anchorMin = {0, 0};
    anchorMax = {1, 1};
    offsetMin = {margin, margin};
    offsetMax = {-margin, -margin};
}

Rect Rectangle::rect() const {
    const Vector2 whole = size();
    return {-whole.x * pivot.x, -whole.y * pivot.y, whole.x, whole.y};
}

std::array<Vector3, 4> Rectangle::worldCorners() {
    Place();
    const Rect own = rect();
    const Transform& transform = object().transform;
    return {transform.ToWorld({own.left(), own.bottom(), 0}), transform.ToWorld({own.left(), own.top(), 0}),
            transform.ToWorld({own.right(), own.top(), 0}),
            transform.ToWorld({own.right(), own.bottom(), 0})};
}

bool Rectangle::Contains(const Vector3& worldPoint) {
    Place();
    return rect().Contains(Vector2(object().transform.ToLocal(worldPoint)));
}

void Rectangle::Place() {
    if (SceneObject* parent = object().parent())
        if (Rectangle* above = parent->Find<Rectangle>()) above->Place();
    PlaceOnParent();
}

void Rectangle::PlaceOnParent() {
    const Rectangle* parent = parentRectangle();
    if (!parent) return;  // a canvas places itself
    const Rect room = parent->rect();
    // With anchors 0 and 1 and a pivot of 0.5 this is 0.5; on a parent 200 wide with a centred
    // pivot the place is then -100 + 0.5 * 200 = 0, its origin.
    const Vector2 anchor = anchorMin + (anchorMax - anchorMin) * pivot;
    const Vector2 place = Vector2(room.x, room.y) + anchor * room.size() + position() + shift;
    Transform& transform = object().transform;
    const Vector3 old = transform.localPosition();
    if (old.x != place.x || old.y != place.y) transform.SetLocalPosition({place, old.z});
}

}  // namespace Engine
