/*
 * Hands one font size and visibility to the tooltips below, and hides those that would lie under
 * another. UpdateChildTooltips() switches whole objects and works only when called. OnLateFrame()
 * changes just the opacity, so a covered tooltip stays active and returns once its place is free.
 */
#include "game/menus/TooltipHandler.h"

#include "engine/data/Type.h"
#include "engine/ui/CanvasGroup.h"
#include "game/menus/Tooltip.h"

#include <algorithm>
#include <ranges>
#include <vector>

using namespace Engine;

ENGINE_TYPE(TooltipHandler)

void TooltipHandler::UpdateChildTooltips() {
    object().ForEach<Tooltip>(
        [this](Tooltip& tooltip) {
            tooltip.fontSize = fontSize;
            tooltip.object().SetActive(areVisible);
        },
        true);
}

void TooltipHandler::OnLateFrame() {
    std::vector<Tooltip*> tooltips;
    object().ForEach<Tooltip>([&](Tooltip& tooltip) { tooltips.push_back(&tooltip); });
    std::vector<Rect> taken;
    // Goes from the last to the first, so later ones win. Only a visible tooltip takes up room: if
    // C covers B and B covers A, but C does not touch A, both C and A are seen.
    for (Tooltip* tooltip : tooltips | std::views::reverse) {
        const auto corners = tooltip->backgroundImage->worldCorners();
        const Rect place = Rect::FromEdges(corners[0].x, corners[0].y, corners[2].x, corners[2].y);
        const bool isFree =
            std::ranges::none_of(taken, [&](const Rect& other) { return place.Overlaps(other); });
        tooltip->object().FindOrAdd<CanvasGroup>().alpha = isFree ? 1 : 0;
        if (isFree) taken.push_back(place);
    }
}
