#pragma once

#include "engine/math/Vector.h"

namespace Engine {

/// An upright rectangle: its lower left corner and its size. Setting x or y moves it; setting an edge keeps
/// the opposite edge where it is.
struct Rect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    static Rect FromEdges(float left, float bottom, float right, float top) {
        return {left, bottom, right - left, top - bottom};
    }

    float left() const { return x; }
    float bottom() const { return y; }
    float right() const { return x + width; }
    float top() const { return y + height; }
    Vector2 centre() const { return {x + width / 2, y + height / 2}; }
    Vector2 size() const { return {width, height}; }

    void SetLeft(float left) { *this = FromEdges(left, bottom(), right(), top()); }
    void SetBottom(float bottom) { *this = FromEdges(left(), bottom, right(), top()); }
    void SetRight(float right) { width = right - x; }
    void SetTop(float top) { height = top - y; }
    void SetCentre(const Vector2& centre) {
        x = centre.x - width / 2;
        y = centre.y - height / 2;
    }

    /// Whether the point lies inside; the left and bottom edges belong to it, the others do not.
    bool Contains(const Vector2& point) const {
        return point.x >= x && point.x < right() && point.y >= y && point.y < top();
    }

    /// Whether they have a place in common; edges that touch have none.
    bool Overlaps(const Rect& other) const {
        return x < other.right() && other.x < right() && y < other.top() && other.y < top();
    }

    bool operator==(const Rect&) const = default;
};

}  // namespace Engine
