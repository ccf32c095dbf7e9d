#pragma once

#include "engine/ui/GridScroller.h"
#include "engine/ui/Text.h"
#include "game/backend/EventPrize.h"
#include "game/showroom/ThingPicture.h"

/// A prize of a race event: for which places it is, and what one gets.
class EventPrizeUI : public Engine::CellView {
public:
    Engine::Ref<Engine::Text> rankLabel, rewardLabel;
    Engine::Ref<ThingPicture> picture;                                             ///< of an item
    Engine::Ref<Engine::SceneObject> completedBackground, notCompletedBackground;  ///< one of them shows

    /// A rank of 0 reaches no prize.
    void Init(const ZarvoNet::API::Qrux::EventPrize& prize, int64_t playerRank);

    ENGINE_DESCRIBE(EventPrizeUI, (Component), rankLabel, rewardLabel, picture, completedBackground,
                    notCompletedBackground)
};
