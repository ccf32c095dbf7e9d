#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/LocalisedText.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Slab.h"
#include "engine/ui/Text.h"
#include "game/economy/LootBox.h"
#include "game/showroom/ThingPicture.h"

/// One of the two places for gear bags.
class LootBoxSlot : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject> contents, emptiness;  ///< one of them shows
    Engine::Ref<ThingPicture> picture;
    Engine::Ref<Engine::Rectangle> bag;  ///< what moves when something happens to the bag
    Engine::Ref<Engine::Text> nameLabel, tierLabel, timerLabel, openLabel;
    Engine::Ref<Engine::Plate> tierPlate;
    Engine::Ref<Engine::Picture> timerIcon;
    Engine::Ref<Engine::Slab> openFace;

    void Show(const std::optional<LootBoxManager::LootBox>& box);

    ENGINE_DESCRIBE(LootBoxSlot, (Engine::Component), contents, emptiness, picture, bag, nameLabel, tierLabel,
                    timerLabel, openLabel, tierPlate, timerIcon, openFace)
};
