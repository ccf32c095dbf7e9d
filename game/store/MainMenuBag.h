#pragma once

#include "engine/core/SceneObject.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"

/// The gear bag that is opening, on the main menu. A new bag that still waits for the player's decision asks
/// for it there.
class MainMenuBag : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject> lootboxNode;
    Engine::Ref<Engine::Picture> lootboxGearBag;
    Engine::Ref<Engine::Text> lootboxNameLabel, lootboxTimeLabel, lootboxCostLabel;
    Engine::Ref<Engine::SceneObject> lootboxUnlockNode, lootboxOpenNode;  ///< one of them shows

    void OnFrame() override;
    void OnClickOpenLootbox();
    void OnClickGearBoxInfo();

    ENGINE_DESCRIBE(MainMenuBag, (Engine::Component), lootboxNode, lootboxGearBag, lootboxNameLabel,
                    lootboxTimeLabel, lootboxCostLabel, lootboxUnlockNode, lootboxOpenNode,
                    OnClickOpenLootbox, OnClickGearBoxInfo)

private:
    void UpdateLootbox();

    double nextUpdate = 0;  ///< on Clock::unscaledTime
};
