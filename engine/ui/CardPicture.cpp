/*
 * Builds the card as one convex outline, fills it with a fan of triangles and puts a fading rim
 * around it. Texture coordinates follow from each point's place, so that leaning, rounding or
 * cutting the shape does not distort the picture.
 */
#include "engine/ui/CardPicture.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace Engine {

ENGINE_TYPE(CardPicture)

void CardPicture::Draw(Brush& brush) {
    if (!texture) return;
    const Rect place = rectangle().rect();
    const float slant = leans ? Brush::lean * place.height / 2 : 0;
    // A leaning card reaches beyond its rectangle by the slant on both sides, and the picture has
    // to cover that too.
    const Vector2 room = place.size() + Vector2(2 * slant, 0);
    const Vector2 share = room / Vector2(texture->image().width(), texture->image().height());
    // The tighter side shows the whole picture, the other a part. Room of 200 x 100 for a picture
    // of 400 x 400 gives shares of 0.5 and 0.25, so 1 x 0.5 of it is shown, and half of that at
    // zoom 2.
    const Vector2 shown = share / std::max(share.x, share.y) / zoom;  // of the picture
    // Keeps the shown part within the picture: with half its height shown, a focus at 0.9 moves to
    // 0.75. The bounds need a zoom of at least 1.
    const Vector2 middle = glm::clamp(focus, shown / 2.f, 1.f - shown / 2.f);
    const auto cornerAt = [&](const Vector2& spot, const Colour& tint) {
        return Brush::Corner{spot, tint, middle + (spot - place.centre()) / room * shown};
    };
    std::vector<Brush::Corner> outline;
    const auto add = [&](const Vector2& upright) {
        const Vector2 spot(upright.x + Brush::lean * (leans ? upright.y - place.centre().y : 0), upright.y);
        outline.push_back(cornerAt(spot, colour));
    };
    // Clockwise; `start` is the direction in which a corner's arc begins.
    const auto turn = [&](const Vector2& corner, float start) {
        const Vector2 inwards = glm::sign(place.centre() - corner);
        const int steps = radius > 0 ? 4 : 0;
        for (int i = 0; i <= steps; ++i) {
            const float angle = glm::radians(start - 90 * static_cast<float>(i) / 4);
            // The arc's centre lies one radius inwards on both axes. A radius of 0 adds just the
            // corner itself.
            add(corner + radius * (inwards + Vector2(std::cos(angle), std::sin(angle))));
        }
    };
    turn({place.left(), place.bottom()}, 270);
    turn({place.left(), place.top()}, 180);
    if (cut > 0) {
        add({place.right() - cut, place.top()});
        add({place.right(), place.top() - cut});
    } else {
        turn({place.right(), place.top()}, 90);
    }
    turn({place.right(), place.bottom()}, 0);

    std::vector<uint32_t> triangles;
    const auto count = static_cast<uint32_t>(outline.size());
    for (uint32_t i = 2; i < count; ++i) triangles.insert(triangles.end(), {0, i - 1, i});
    // Around it lies a rim over which it fades, so that its edges have no steps.
    constexpr float rim = 1;  // in canvas units
    for (uint32_t i = 0; i < count; ++i) {
        const uint32_t next = (i + 1) % count;
        // The direction from the previous point to the next one; as the outline runs clockwise,
        // its left side is the outer one.
        const Vector2 along = outline[next].place - outline[(i + count - 1) % count].place;
        const Vector2 outwards = glm::normalize(Vector2(-along.y, along.x));
        // The rim point of i gets index count + i, which the triangles below rely on.
        outline.push_back(cornerAt(outline[i].place + rim * outwards, colour.WithOpacity(0)));
        triangles.insert(triangles.end(), {i, next, count + next, i, count + next, count + i});
    }
    brush.Add(outline, triangles, texture);
}

}  // namespace Engine
