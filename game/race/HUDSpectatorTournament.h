#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "engine/ui/LocalisedText.h"
#include "engine/ui/Text.h"

/// What the spectators of a tournament read. It shows when somebody has something to say in it.
class HUDSpectatorTournament : public Engine::Component {
public:
    Engine::Ref<Engine::LocalisedText> gameOver;
    Engine::Ref<Engine::Text> networkTime, allSoulsStatus, startSignal;

    void SetGameOverCounter(int seconds);

    ENGINE_DESCRIBE(HUDSpectatorTournament, (Engine::Component), gameOver, networkTime, allSoulsStatus,
                    startSignal)
};
