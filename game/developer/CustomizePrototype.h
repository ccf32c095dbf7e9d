#pragma once

#include "game/developer/DebugSettingsList.h"
#include "game/economy/BikePart.h"
#include "game/menus/Menu.h"

#include <vector>

/// Where designers try colours and decals on the parts of the player's bike. Nothing of it is kept.
class CustomizePrototype : public Menu<CustomizePrototype> {
public:
    Engine::Ref<DebugSettingsList> list;

    std::string localizedTitle() const override { return "BIKE PARTS"; }
    void BeforeEnter() override;

    ENGINE_DESCRIBE(CustomizePrototype, (Menu), list)

private:
    BikePart& currentPart() { return parts[currentPartIndex]; }
    /// As the design tables have it.
    BikePart originalPart() const;
    void ShowPart(size_t index);
    void AddColour(const std::string& name, Engine::Colour& (*colourOf)(BikePart&));
    void AddDecals();
    void ShowBike() const;

    std::vector<BikePart> parts;
    size_t currentPartIndex = 0;
};
