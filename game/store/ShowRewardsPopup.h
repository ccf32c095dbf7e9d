#pragma once

#include "game/menus/Popup.h"
#include "game/store/RewardsWidget.h"

/// Shows a reward, one thing after the other. The tap on the last one closes it.
class ShowRewardsPopup : public Popup<ShowRewardsPopup> {
public:
    Engine::Ref<RewardsWidget> rewardsWidget;

    void Init(const Reward& reward);

    ENGINE_DESCRIBE(ShowRewardsPopup, (Popup), rewardsWidget)
};
