/*
 * Brings back the race overlay for the mode that the game's HUD holds, if any.
 */
#include "game/race/HUDTools.h"

#include "engine/data/Type.h"
#include "game/race/GameMode.h"
#include "game/race/HUD.h"
#include "game/race/HUDGame.h"

ENGINE_TYPE(HUDTools)

void HUDTools::OnClickedGame() {
    if (GameMode* mode = HUD::game().mode()) HUD::ShowGame(*mode);
}
