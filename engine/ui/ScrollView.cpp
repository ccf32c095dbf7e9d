/*
 * Moves a content rectangle in a view by an offset that counts to the right and downwards from the
 * content's upper left corner. A drag sets the offset directly, while the wheel and Reveal pass a
 * goal to GlideTo. OnFrame eases towards a destination, springs back from beyond the ends or lets
 * the list run on after a drag. These changes go through SetScrolled, which places the content and
 * calls onScroll. PageScroller adds pages as wide as the view and ends a drag by gliding to one.
 */
#include "engine/ui/ScrollView.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>
#include <cmath>

namespace Engine {

ENGINE_TYPE(ScrollView, PageScroller)

namespace {

constexpr float slowDown = 0.135f;    // the share of its speed that is left after a second
constexpr float springStrength = 12;  // per second
constexpr float restSpeed = 4;        // units in a second
constexpr float wheelStep = 90;       // units for a notch
constexpr float mostNotches = 60;     // from one end to the other

// How far something gives way that is pulled past its end: less and less, and never by the whole view.
float Stretch(float pull, float size) {
    // In a view of 400, a pull of 400 moves it by about 142.
    return size > 0 ? (1 - 1 / (pull * 0.55f / size + 1)) * size : 0;
}

}  // namespace

Rectangle& ScrollView::view() const {
    return object().FindOrAdd<Rectangle>();
}

Vector2 ScrollView::farthest() const {
    // Content smaller than the view gives 0, not a negative way.
    return content ? glm::max(content->size() - view().size(), Vector2(0)) : Vector2(0);
}

void ScrollView::SetScrolled(const Vector2& scrolled) {
    offset = scrolled;
    if (!content) return;
    content->SetCorner({0, 1});
    // The y axis points up, so scrolling down lifts the content.
    const Vector2 place(-offset.x, offset.y);
    if (content->position() == place) return;
    content->SetPosition(place);
    onScroll();
}

void ScrollView::Reveal(Rectangle& part) {
    if (!content) return;
    const auto corners = part.worldCorners();
    const Transform& place = content->object().transform;
    const Rect whole = content->rect();
    // Measured in the content's own coordinates, where the scrolling so far plays no part.
    const Vector2 low(place.ToLocal(corners[0])), high(place.ToLocal(corners[2]));
    const Vector2 size = high - low, room = view().size();
    // Keys find only what is seen, and a button can be small beside the way to that of the next row.
    const Vector2 margin = glm::max(size, room / 3.f);
    // The largest offset that shows the part with its margin; end is the smallest. In a view 300
    // high, a part 60 high that begins at 500 has a margin of 100, which gives 400 and 360, so a
    // list at 0 goes to 360.
    const Vector2 start = Vector2(low.x - whole.left(), whole.top() - high.y) - margin;
    const Vector2 end = start + size + 2.f * margin - room;
    Vector2 wanted = destination.value_or(offset);
    // A part that does not fit with its margins has end above start, which clamp does not allow;
    // it is centred instead.
    for (int axis = 0; axis < 2; ++axis)
        wanted[axis] = end[axis] > start[axis] ? (start[axis] + end[axis]) / 2
                                               : std::clamp(wanted[axis], end[axis], start[axis]);
    GlideTo(glm::clamp(wanted, Vector2(0), farthest()));
}

void ScrollView::OnPotentialDrag(const PointerEvent&) {
    // A touch stops a list that is still moving.
    velocity = {0, 0};
    destination.reset();
}

void ScrollView::OnBeginDrag(const PointerEvent& event) {
    const Vector2 place = event.PlaceIn(view());
    // Keeps the sum of offset and finger, so that OnDrag only subtracts: at offset 100 with the
    // finger at y = -50 it is 150, and with the finger at -20 the offset becomes 130.
    grip = offset + Vector2(place.x, -place.y);
}

void ScrollView::OnDrag(const PointerEvent& event) {
    if (!grip) return;
    const Vector2 place = event.PlaceIn(view()), size = view().size(), most = farthest();
    Vector2 wanted = *grip - Vector2(place.x, -place.y);
    for (int axis = 0; axis < 2; ++axis) {
        if (!(axis ? isVertical : isHorizontal)) wanted[axis] = offset[axis];
        if (wanted[axis] < 0) wanted[axis] = -Stretch(-wanted[axis], size[axis]);
        if (wanted[axis] > most[axis])
            wanted[axis] = most[axis] + Stretch(wanted[axis] - most[axis], size[axis]);
    }
    SetScrolled(wanted);
}

void ScrollView::OnEndDrag(const PointerEvent&) {
    grip.reset();
}

void ScrollView::OnWheel(float notches) {
    if (grip) return;
    // Counts on from the goal of a glide under way, so quick notches add up.
    const Vector2 start = destination.value_or(offset);
    const Vector2 most = farthest(), along = isVertical ? Vector2(0, 1) : Vector2(1, 0);
    // Long lists take larger steps: with 9000 units to go, a notch moves 150 instead of 90.
    const float step = std::max(wheelStep, glm::dot(most, along) / mostNotches);
    GlideTo(glm::clamp(start - notches * step * along, Vector2(0), most));
}

void ScrollView::OnHide() {
    // A grip left behind would keep OnFrame from moving the list and OnWheel from answering.
    grip.reset();
    velocity = {0, 0};
}

void ScrollView::OnFrame() {
    const float time = static_cast<float>(Application::Current().clock.unscaledFrameTime);
    // The speed below is divided by the time.
    if (time <= 0) return;
    if (grip) {
        // Blends over several frames, so that a single uneven one does not decide the speed at
        // release.
        velocity = Lerp(velocity, (offset - offsetInLastFrame) / time, 10 * time);
        offsetInLastFrame = offset;
        return;
    }
    const Vector2 inside = glm::clamp(offset, Vector2(0), farthest());
    Vector2 next = offset;
    for (int axis = 0; axis < 2; ++axis) {
        // Without a destination the goal is the nearest place inside, which differs from the
        // offset only beyond the ends.
        const float goal = destination ? (*destination)[axis] : inside[axis];
        if (destination || goal != offset[axis]) {
            velocity[axis] = 0;
            // The exponential makes the glide independent of the frame rate: a sixtieth of a
            // second covers about 18% of the way left. It would never quite arrive, so the last
            // tenth of a unit is skipped, and the destination can be cleared by an exact
            // comparison.
            next[axis] = Lerp(offset[axis], goal, 1 - std::exp(-springStrength * time));
            if (std::abs(next[axis] - goal) < 0.1f) next[axis] = goal;
        } else if (velocity[axis] != 0) {
            velocity[axis] *= std::pow(slowDown, time);
            if (std::abs(velocity[axis]) < restSpeed) velocity[axis] = 0;
            next[axis] += velocity[axis] * time;
        }
    }
    if (destination && next == *destination) destination.reset();
    if (next != offset) SetScrolled(next);
    offsetInLastFrame = offset;
}

PageScroller::PageScroller() {
    isHorizontal = true;
    isVertical = false;
}

int PageScroller::pageCount() const {
    if (!content) return 0;
    // Pages switched off themselves do not count.
    return static_cast<int>(std::ranges::count_if(content->object().children(),
                                                  [](const auto& page) { return page->isActiveItself(); }));
}

int PageScroller::currentPage() const {
    const float width = view().size().x;
    // Half a page decides: in a view 800 wide, 1250 is 1.56 pages and gives page 2, counted from
    // 0.
    return width > 0 ? std::clamp(RoundToInt(scrolled().x / width), 0, std::max(pageCount() - 1, 0)) : 0;
}

Vector2 PageScroller::PlaceOf(int page) const {
    return {static_cast<float>(std::clamp(page, 0, std::max(pageCount() - 1, 0))) * view().size().x, 0};
}

void PageScroller::JumpTo(int page) {
    SetScrolled(PlaceOf(page));
}

void PageScroller::MoveTo(int page) {
    GlideTo(PlaceOf(page));
}

void PageScroller::OnFrame() {
    ScrollView::OnFrame();
    // Reports the nearest page as soon as it changes, even in the middle of a drag or glide.
    if (const int page = currentPage(); page != lastPage) {
        lastPage = page;
        onPage(page);
    }
}

void PageScroller::OnEndDrag(const PointerEvent& event) {
    ScrollView::OnEndDrag(event);
    // A quick flick turns the page even when the next one is hardly seen yet.
    const float reach = speed().x * 0.25f / std::max(view().size().x, 1.f);
    // A flick adds at most one page: 1600 units a second at a width of 800 reach 0.5, so from 1.1
    // the sum is 1.6 and page 2 is next.
    const float page = scrolled().x / std::max(view().size().x, 1.f) + std::clamp(reach, -1.f, 1.f);
    MoveTo(RoundToInt(page));
}

}  // namespace Engine
