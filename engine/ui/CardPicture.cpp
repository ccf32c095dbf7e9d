#include "engine/ui/CardPicture.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>
#include <array>

namespace Engine {

ENGINE_TYPE(CardPicture)

void CardPicture::Draw(Brush& brush) {
    if (!texture) return;
    const Rect place = rectangle().rect();
    const float slant = leans ? Brush::lean * place.height / 2 : 0;
    const Vector2 room = place.size() + Vector2(2 * slant, 0);
    const Vector2 share = room / Vector2(texture->image().width(), texture->image().height());
    const Vector2 shown = share / std::max(share.x, share.y) / zoom;  // of the picture
    const Vector2 middle = glm::clamp(focus, shown / 2.f, 1.f - shown / 2.f);
    const auto at = [&](float x, float y) {
        const Vector2 spot(x, y);
        return Brush::Corner{spot, colour, middle + (spot - place.centre()) / room * shown};
    };
    const std::array corners{at(place.left() - slant, place.bottom()), at(place.left() + slant, place.top()),
                             at(place.right() + slant - cut, place.top()),
                             at(place.right() + slant, place.top() - cut),
                             at(place.right() - slant, place.bottom())};
    constexpr std::array<uint32_t, 9> triangles{0, 1, 2, 0, 2, 3, 0, 3, 4};
    brush.Add(corners, triangles, texture);
}

}  // namespace Engine
