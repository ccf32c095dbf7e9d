#pragma once

#include "engine/core/DateTime.h"
#include "engine/ui/Control.h"

/// A gear bag for watching an advertisement. There are some in a few hours, which begin with the first one.
class MainMenuRewardedAdButton : public Engine::Component {
public:
    Engine::Ref<Engine::Button> button;  ///< is there as long as there is a bag

    void OnFrame() override;
    void OnClickWatchVideo();

    ENGINE_DESCRIBE(MainMenuRewardedAdButton, (Engine::Component), button, OnClickWatchVideo)

private:
    /// How many more there are until then.
    static int rewardedLeft();
    static void Count();
    static void GetReward();
};
