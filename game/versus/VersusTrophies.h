#pragma once

#include "engine/ui/Plate.h"
#include "engine/ui/Text.h"
#include "game/backend/Challenge.h"

/// What a match has done to somebody's trophies. The template "Versus/Rider" has it beside his time.
class VersusTrophies : public Engine::Component {
public:
    Engine::Ref<Engine::Text> countLabel;  ///< before the match
    Engine::Ref<Engine::Text> gainLabel;
    Engine::Ref<Engine::Plate> gainGround;

    /// A comparison below 0 means that he has won.
    void Show(const Challenge& challenge, int comparison);

    ENGINE_DESCRIBE(VersusTrophies, (Engine::Component), countLabel, gainLabel, gainGround)
};
