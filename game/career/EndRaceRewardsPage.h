#pragma once

#include "engine/data/Template.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/career/CareerMode.h"

/// The middle page after a race of the career: what it paid. Experience and money count up, and the player
/// can put a part that he has won on his bike at once.
class EndRaceRewardsPage : public Engine::Component {
public:
    Engine::Ref<Engine::Text> newLevelLabel;  ///< "REACHED LEVEL 7", when he did
    Engine::Ref<Engine::Rectangle> panel;
    Engine::Ref<Engine::Rectangle> amounts;                  ///< on the panel, beside its pictures
    std::vector<Engine::Ref<Engine::SceneObject>> pictures;  ///< make room when there is much to show
    Engine::Ref<Engine::SceneObject> xpRoot, softRoot;
    Engine::Ref<Engine::Text> levelLabel, xpAwardedLabel, softCurrencyAwardedLabel, softCurrencyTotalLabel;
    Engine::Ref<Engine::ProgressBar> xpSlider;
    Engine::Ref<Engine::SceneObject> rewardParent;  ///< of the cards with the parts
    std::shared_ptr<Engine::Template> rewardBlueprint;
    Engine::Ref<Engine::SceneObject> continueButton;

    void Initialize(const CareerMode::Payment& payment);
    /// There is more than amounts, which the result tells as well: a new level, or a part to put on.
    bool hasRewards() const { return xpProgress.didLevelUp() || hasParts; }
    /// Of the first part that can still be put on; none without one.
    Engine::SceneObject* equipButton() const;
    /// Begins to count.
    void Show();

    ENGINE_DESCRIBE(EndRaceRewardsPage, (Engine::Component), newLevelLabel, panel, amounts, pictures, xpRoot,
                    softRoot, levelLabel, xpAwardedLabel, softCurrencyAwardedLabel, softCurrencyTotalLabel,
                    xpSlider, rewardParent, rewardBlueprint, continueButton)

private:
    void MakeRoom(int parts) const;
    Engine::Routine CountUp();
    void ShowLevel(int level) const;

    CareerMode::ProgressionResult xpProgress;
    int softCurrency = 0;
    bool hasParts = false;
};
