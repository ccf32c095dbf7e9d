#pragma once

#include "engine/ui/Text.h"
#include "game/backend/Challenge.h"

#include <optional>

/// One of several places for versus matches: it is free, or tells how the match in it stands. Its template is
/// "Versus/Card".
class VersusCard : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject> newRoot, activeRoot, waitingRoot, completedRoot;  ///< one of them shows
    Engine::Ref<Engine::Text> activeTrackName, activeTimeLeft;
    int slot = 0;

    /// A match that is decided leaves the card as it is.
    void Init(const std::optional<Challenge>& challenge, int newSlot);
    void ShowState(const Engine::SceneObject& root) const;

    ENGINE_DESCRIBE(VersusCard, (Engine::Component), newRoot, activeRoot, waitingRoot, completedRoot,
                    activeTrackName, activeTimeLeft, slot)
};
