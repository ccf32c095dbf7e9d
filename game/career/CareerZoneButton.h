#pragma once

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Plate.h"
#include "engine/ui/Text.h"

/// A zone in the list below the map: how far the player is there, or what it takes to go there.
class CareerZoneButton : public Engine::Component {
public:
    Engine::Ref<Engine::Picture> view, sign;
    Engine::Ref<Engine::Text> nameLabel, noteLabel;
    Engine::Ref<Engine::Plate> edge;             ///< around the zone that is shown
    Engine::Ref<Engine::SceneObject> veil;       ///< over a closed one
    Engine::Ref<Engine::SceneObject> canAfford;  ///< the player can buy it

    /// Whoever made it says what a press does.
    Engine::Event<> onClickZone;

    void Show(int zoneNumber, bool isCurrent, bool hasEnoughToUnlock);

    void OnClickZone() { onClickZone(); }

    ENGINE_DESCRIBE(CareerZoneButton, (Engine::Component), view, sign, nameLabel, noteLabel, edge, veil,
                    canAfford, OnClickZone)

private:
    static std::string NoteOf(int zoneNumber, bool isUnlocked);
};
