#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/PerRun.h"
#include "engine/ui/Control.h"
#include "engine/ui/Text.h"

/// A gear bag for watching an advertisement. There are some in a few hours, which begin with the first one.
class MainMenuRewardedAdButton : public Engine::Component {
public:
    static inline Engine::PerRun<bool> debugShowsText;  ///< what is left, in numbers

    Engine::Ref<Engine::Button> button;                 ///< is there as long as there is a bag
    Engine::Ref<Engine::Text> amountLabel, timerLabel;  ///< for developers

    void OnFrame() override;
    void OnClickWatchVideo();
    /// All bags are there again, for developers.
    static void Reset();

    ENGINE_DESCRIBE(MainMenuRewardedAdButton, (Engine::Component), button, amountLabel, timerLabel,
                    OnClickWatchVideo)

private:
    /// How many more there are until then.
    static int rewardedLeft();
    static void Count();
    /// Gives the player what he has earned by watching, and shows it.
    static void GetReward();
};
