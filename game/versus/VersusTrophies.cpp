/*
 * Fills one rider's trophy display from his challenge: the count before the match, the gain or
 * loss, and a colour for the result.
 */
#include "game/versus/VersusTrophies.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"

ENGINE_TYPE(VersusTrophies)

void VersusTrophies::Show(const Challenge& challenge, int comparison) {
    object().SetActive(true);
    countLabel->text = std::to_string(challenge.trophiesBeforeChallenge);
    // A draw is worded like a win, since 0 <= 0 holds.
    gainLabel->text =
        challenge.trophiesWonOrLost == 0 ? "0" : challenge.GetTrophiesWonOrLostText(comparison <= 0);
    gainGround->colour = Engine::Style::ColourOf(comparison < 0   ? "lagoon"
                                                 : comparison > 0 ? "red"
                                                                  : "common");
}
