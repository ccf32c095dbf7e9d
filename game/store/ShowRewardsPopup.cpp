/*
 * Lets a RewardsWidget lead through the reward and closes when it reports the end.
 */
#include "game/store/ShowRewardsPopup.h"

#include "engine/data/Type.h"

ENGINE_TYPE(ShowRewardsPopup)

void ShowRewardsPopup::Init(const Reward& reward) {
    rewardsWidget->Initialize(reward, RewardsWidget::ThroughMode::Through);
    rewardsWidget->OnThrough([this] { Close(); });
}
