/*
 * Switches its own panel on and fills the given seconds into the game over text.
 */
#include "game/race/HUDSpectatorTournament.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

ENGINE_TYPE(HUDSpectatorTournament)

void HUDSpectatorTournament::SetGameOverCounter(int seconds) {
    object().SetActive(true);
    gameOver->SetParameter("SECONDS", std::to_string(seconds));
}
