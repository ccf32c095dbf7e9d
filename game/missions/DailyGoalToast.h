#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/data/Service.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/missions/DailyGoal.h"

#include <deque>
#include <optional>

/// Tells over menus and races how a daily goal comes closer, one goal after the other.
class DailyGoalToast : public Engine::Component {
public:
    static constexpr std::string_view templatePath = "Menu/Widgets/DailyGoalToast";

    Engine::Ref<Engine::Animator> animator;
    Engine::Ref<Engine::Rectangle> banner;
    Engine::Ref<Engine::Text> defaultTitle, completedTitle, progressText;
    Engine::Ref<Engine::SceneObject> defaultRoot, completedRoot;  ///< one of them shows
    /// With what the race under way may still take back, and without.
    Engine::Ref<Engine::ProgressBar> currentProgressSlider, storedProgressSlider;

    /// Makes it, so that it hears of the player's goals.
    static void Preload() { Engine::Service<DailyGoalToast>(); }
    /// Shows a goal as soon as the others that wait were shown.
    void ShowProgress(const DailyGoal& goal);

    void OnCreate() override;
    void OnFrame() override;

    // At the ends of its animations.
    void OnAnimationEntered() { hasAnimationEntered = true; }
    void OnAnimationShowCompleted() { ShowCompleted(true); }
    void OnAnimationComplete();
    void OnAnimationExited();

    ENGINE_DESCRIBE(DailyGoalToast, (Engine::Component), animator, banner, defaultTitle, completedTitle,
                    progressText, defaultRoot, completedRoot, currentProgressSlider, storedProgressSlider,
                    OnAnimationEntered, OnAnimationShowCompleted, OnAnimationComplete, OnAnimationExited)

private:
    /// Takes what is not worth telling as told.
    static bool CanShowToast(DailyGoal& goal);
    void TakeNext();
    void FindPlace();
    void Follow(DailyGoal& goal);
    void ShowCompleted(bool isCompleted);
    void ShowBars(const DailyGoal& goal);

    std::deque<DailyGoal::Key> displayQueue;
    std::optional<DailyGoal::Key> currentDailyGoal;  ///< none when none is shown
    bool hasAnimationEntered = false;
    bool isTransitioningOut = false;
    double timerLeave = 0;  ///< seconds since nothing moves any more
};
