#pragma once

#include "engine/core/Event.h"
#include "engine/data/Describe.h"
#include "engine/ui/Pointer.h"

#include <optional>

namespace Engine {

class Rectangle;

/// Shows a part of a larger content, which a finger moves. It glides on when it is let go and springs back at
/// its ends. Put a ClipArea beside it, and the content below it.
class ScrollView : public Component, public DragTarget, public WheelTarget {
public:
    Ref<Rectangle> content;
    bool isHorizontal = false;
    bool isVertical = true;
    Event<> onScroll;  ///< the content moved, by whomever

    /// How far the content has been moved, in canvas units from its upper left corner: x to its right, y to
    /// its lower end. Beyond 0 and farthest() while somebody pulls it past its ends.
    const Vector2& scrolled() const { return offset; }
    void SetScrolled(const Vector2& scrolled);
    Vector2 farthest() const;
    /// Units in a second.
    const Vector2& speed() const { return velocity; }
    bool isDragged() const { return grip.has_value(); }
    /// Moves to a place by itself; a finger stops it.
    void GlideTo(const Vector2& scrolled) { destination = scrolled; }
    /// Glides to where a part of the content is seen, with at least as much of its neighbours.
    void Reveal(Rectangle& part);

    void OnFrame() override;
    void OnHide() override;
    void OnPotentialDrag(const PointerEvent& event) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnWheel(float notches) override;

    ENGINE_DESCRIBE(ScrollView, (Component), content, isHorizontal, isVertical, onScroll)

protected:
    Rectangle& view() const;

private:
    Vector2 offset{0, 0};
    Vector2 velocity{0, 0};
    Vector2 offsetInLastFrame{0, 0};
    std::optional<Vector2> grip;  ///< the place of the content, from its upper left corner, that is held
    std::optional<Vector2> destination;
};

/// A scroll view that comes to rest at one of its pages, each as wide as the view. The pages are the active
/// children of the content, side by side.
class PageScroller : public ScrollView {
public:
    Event<int> onPage;  ///< another page is the nearest now

    PageScroller();
    int pageCount() const;
    int currentPage() const;
    void JumpTo(int page);
    void MoveTo(int page);

    void OnFrame() override;
    void OnEndDrag(const PointerEvent& event) override;

    ENGINE_DESCRIBE(PageScroller, (ScrollView), onPage)

private:
    Vector2 PlaceOf(int page) const;

    int lastPage = 0;
};

}  // namespace Engine
