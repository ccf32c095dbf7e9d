/*
 * Sizes and places rectangles from the top of a tree downwards. LayOut walks the tree: at each
 * object the enabled groups place the children, then the walk goes on into those. Groups ask
 * PreferredSizeOf for wishes, which asks nested groups in turn, so wishes come up from below while
 * sizes go down. Put writes each child's rectangle and notes in the shared hasChangedWidths
 * whether a width has changed, in which case LayOut runs a second pass.
 */
#include "engine/ui/Layout.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>
#include <cmath>

namespace Engine {

ENGINE_TYPE(LayoutElement, LineLayout, GridLayout)

namespace {

const LayoutElement* ElementOf(const Rectangle& rectangle) {
    return rectangle.object().Find<LayoutElement>();
}

bool hasChangedWidths = false;  // since LayOut began

// Puts a child with its lower left corner at a place of the group, measured from the group's own one.
void Put(Rectangle& child, const Vector2& corner, const Vector2& size) {
    // Has to compare before the offsets below replace the old size. One changed child is enough
    // for the second pass; differences up to 0.01 do not count.
    hasChangedWidths |= std::abs(child.size().x - size.x) > 0.01f;
    child.anchorMin = child.anchorMax = {0, 0};
    child.offsetMin = corner;
    child.offsetMax = corner + size;
}

// Calls a function with every child that takes part, in order.
template <class Function>
void ForEachChild(const LayoutGroup& group, Function function) {
    // Measuring and placing both go through here, so they agree on which children take up room and
    // a gap.
    for (const auto& child : group.object().children()) {
        Rectangle* rectangle = child->isActiveItself() ? child->Find<Rectangle>() : nullptr;
        if (!rectangle) continue;
        const LayoutElement* element = ElementOf(*rectangle);
        if (!element || !element->isIgnored) function(*rectangle);
    }
}

int CountChildren(const LayoutGroup& group) {
    int count = 0;
    ForEachChild(group, [&](Rectangle&) { ++count; });
    return count;
}

void LayOutOnce(Rectangle& rectangle) {
    rectangle.PlaceOnParent();
    // Groups come before the recursion because they write the children's offsets, which each
    // child's PlaceOnParent then builds on.
    for (const auto& component : rectangle.object().components())
        if (auto* group = dynamic_cast<LayoutGroup*>(component.get()); group && group->isEnabled())
            group->Arrange();
    for (const auto& child : rectangle.object().children())
        if (Rectangle* below = child->isActiveItself() ? child->Find<Rectangle>() : nullptr)
            LayOutOnce(*below);
}

}  // namespace

Vector2 PreferredSizeOf(const Rectangle& rectangle) {
    // An axis that stays negative falls back to sizeBeyondAnchors. Each axis is settled alone: a
    // text's wish of (120, 20) with preferred (-1, 40) gives (120, 40).
    Vector2 wish(-1, -1);
    for (const auto& component : rectangle.object().components())
        if (const auto* wisher = dynamic_cast<const LayoutWish*>(component.get());
            wisher && component->isActive())
            wish = glm::max(wish, wisher->preferredSize());
    const LayoutElement* element = ElementOf(rectangle);
    for (int axis = 0; axis < 2; ++axis) {
        if (element && element->preferred[axis] >= 0) wish[axis] = element->preferred[axis];
        if (wish[axis] < 0) wish[axis] = rectangle.sizeBeyondAnchors()[axis];
    }
    return wish;
}

void LayoutGroup::Arrange() {
    Rectangle& own = *object().Find<Rectangle>();
    if (fitsWidth || fitsHeight) {
        // The own size must be set before ArrangeChildren, which reads it as the room to share
        // out.
        const Vector2 wish = preferredSize();
        const Vector2 size = own.size();
        own.SetSize({fitsWidth ? wish.x : size.x, fitsHeight ? wish.y : size.y});
    }
    ArrangeChildren(own);
}

Vector2 LineLayout::preferredSize() const {
    const int along = isVertical ? 1 : 0;
    Vector2 total(0, 0);
    int count = 0;
    ForEachChild(*this, [&](Rectangle& child) {
        const Vector2 size = keepsSizes ? child.size() : PreferredSizeOf(child);
        total[along] += size[along];
        total[1 - along] = std::max(total[1 - along], size[1 - along]);
        ++count;
    });
    // The max keeps an empty group from counting a negative gap, so it wants just its padding.
    total[along] += spacing[along] * static_cast<float>(std::max(count - 1, 0));
    return total + paddingMin + paddingMax;
}

void LineLayout::ArrangeChildren(Rectangle& own) {
    const int along = isVertical ? 1 : 0;
    const int across = 1 - along;
    const Vector2 room = own.size() - paddingMin - paddingMax;

    float wanted = 0, flexible = 0;
    int count = 0;
    ForEachChild(*this, [&](Rectangle& child) {
        wanted += keepsSizes ? child.size()[along] : PreferredSizeOf(child)[along];
        if (const LayoutElement* element = ElementOf(child)) flexible += element->flexible[along];
        ++count;
    });
    const float gaps = spacing[along] * static_cast<float>(std::max(count - 1, 0));
    // With room for 300, a gap of 10 and wishes of 100 and 50, 140 are left; flexible shares of 1
    // and 3 make the sizes 135 and 155. With room for only 110, shrink is 100 / 150 and they get
    // about 67 and 33.
    const float left = room[along] - gaps - wanted;
    const bool shares = !keepsSizes && left > 0 && flexible > 0;
    const float shrink =
        !keepsSizes && left < 0 && wanted > 0 ? std::max(0.f, (room[along] - gaps) / wanted) : 1;

    // Along a column the first child stands at the top, and y grows upwards.
    float position = shares || shrink < 1 ? 0 : left * (isVertical ? 1 - alignment.y : alignment.x);
    ForEachChild(*this, [&](Rectangle& child) {
        Vector2 size = keepsSizes ? child.size() : PreferredSizeOf(child);
        const LayoutElement* element = ElementOf(child);
        size[along] =
            size[along] * shrink + (shares && element ? left * element->flexible[along] / flexible : 0);
        if (fillsAcross) size[across] = room[across];
        Vector2 corner;
        // In a column, position counts down from the top, so it is turned into a lower edge here.
        corner[along] = isVertical ? room.y - position - size.y : position;
        corner[across] = (room[across] - size[across]) * alignment[across];
        Put(child, paddingMin + corner, size);
        position += size[along] + spacing[along];
    });
}

int GridLayout::ColumnsIn(float width) const {
    if (columns > 0) return columns;
    // n columns need only n - 1 gaps, hence the extra spacing: a width of 320 with cells of 100
    // and gaps of 10 gives 330 / 110 = 3. The small addition keeps rounding from losing a column
    // that just fits. Callers divide by the result, so it is at least 1.
    return std::max(1, static_cast<int>((width + spacing.x + 0.001f) / (cellSize.x + spacing.x)));
}

Vector2 GridLayout::preferredSize() const {
    const int count = CountChildren(*this);
    const int inRow = ColumnsIn(object().Find<Rectangle>()->size().x - paddingMin.x - paddingMax.x);
    // Rows are rounded up: 7 children in 3 columns need 3. Without children both counts are 0, and
    // the min below then takes off no gap.
    const Vector2 cells(std::min(count, inRow), (count + inRow - 1) / inRow);
    return cells * (cellSize + spacing) - glm::min(cells, Vector2(1, 1)) * spacing + paddingMin + paddingMax;
}

void GridLayout::ArrangeChildren(Rectangle& own) {
    const Vector2 room = own.size() - paddingMin - paddingMax;
    const int inRow = ColumnsIn(room.x);
    const int count = CountChildren(*this);
    const Vector2 cells(std::min(count, inRow), (count + inRow - 1) / inRow);
    // The room left around the block of cells, split by the alignment and measured from the upper
    // left.
    const Vector2 start =
        (room - cells * (cellSize + spacing) + spacing) * Vector2(alignment.x, 1 - alignment.y);

    int index = 0;
    ForEachChild(*this, [&](Rectangle& child) {
        const Vector2 cell(index % inRow, index / inRow);
        const Vector2 upperLeft = start + cell * (cellSize + spacing);
        Put(child, paddingMin + Vector2(upperLeft.x, room.y - upperLeft.y - cellSize.y), cellSize);
        ++index;
    });
}

// The height of a text or of a grid follows from its width, which groups hand down from above.
void LayOut(Rectangle& root) {
    hasChangedWidths = false;
    LayOutOnce(root);
    // In the first pass a group may have measured a child at its old width, so everything is
    // measured again with the new ones.
    if (hasChangedWidths) LayOutOnce(root);
}

}  // namespace Engine
