#include "game/menus/TooltipHandler.h"

#include "engine/data/Type.h"
#include "game/menus/Tooltip.h"

ENGINE_TYPE(TooltipHandler)

void TooltipHandler::UpdateChildTooltips() {
    object().ForEach<Tooltip>(
        [this](Tooltip& tooltip) {
            tooltip.fontSize = fontSize;
            tooltip.object().SetActive(areVisible);
        },
        true);
}
