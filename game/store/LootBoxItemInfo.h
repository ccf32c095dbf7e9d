#pragma once

#include "engine/ui/Text.h"
#include "game/showroom/ThingPicture.h"

/// One thing that a bag or an offer can give.
class LootBoxItemInfo : public Engine::Component {
public:
    Engine::Ref<ThingPicture> picture;
    Engine::Ref<Engine::Text> titleLabel, percentageLabel;

    ENGINE_DESCRIBE(LootBoxItemInfo, (Engine::Component), picture, titleLabel, percentageLabel)
};
