/*
 * Fills a scroller with the owned colours and one more row behind them, and turns a row number
 * back into a colour id. Both functions ask for the owned colours anew, so a row means the same in
 * both only while that list keeps its order and length.
 */
#include "game/garage/GarageLists.h"

#include "engine/core/SceneObject.h"
#include "game/economy/ItemColorManager.h"

#include <algorithm>

std::string GarageLists::ColorAt(int index) {
    const auto colors = ItemColorManager::allColors().Owned();
    // The cast makes a negative index huge, so it gives the empty id too.
    return static_cast<size_t>(index) < colors.size() ? colors[static_cast<size_t>(index)]->id : "";
}

void GarageLists::ShowColors(InventoryScroller& list, std::string_view chosenId,
                             const Engine::Colour& original) {
    const auto colors = ItemColorManager::allColors().Owned();
    const auto chosen = std::ranges::find(colors, chosenId, &ItemColor::id);
    // With 5 colours, an empty id ends up at row 5, the way back, while an id that is not among
    // them gives -1 and marks no row.
    const bool isUnknown = !chosenId.empty() && chosen == colors.end();
    list.Show(static_cast<int>(colors.size()) + 1, isUnknown ? -1 : static_cast<int>(chosen - colors.begin()),
              [colors, original](InventoryItem& item, int index) {
                  const bool isOriginal = static_cast<size_t>(index) == colors.size();
                  item.colour->colour = isOriginal ? original : colors[static_cast<size_t>(index)]->color;
                  item.sign->object().SetActive(isOriginal);
                  item.check->SetActive(!isOriginal);
              });
}
