#include "game/missions/DailyGoalToast.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "game/backend/UserDataManager.h"
#include "game/menus/Menu.h"
#include "game/menus/MenuTransition.h"
#include "game/missions/MissionManager.h"
#include "game/missions/Missions.h"
#include "game/missions/challenges/ProgressText.h"
#include "game/race/HUD.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace Engine;
using ZarvoNet::Qrux::UserData::Missions;

ENGINE_TYPE(DailyGoalToast)

namespace {

constexpr float smallestChange = 0.1f;  // all else is too little to tell
constexpr float step = 1 / 3.f;         // and only every third is told
constexpr float barSpeed = 1.94f;       // in a second
constexpr double timeToExit = 1;        // seconds

bool isNewStep(float before, float now) {
    return std::floor(before / step) != std::floor(now / step);
}

DailyGoal* FindGoal(const DailyGoal::Key& goal) {
    return UserDataManager::Get<Missions>().data.Find(goal);
}

// In this race or for good, and the player does not know yet.
bool isReached(const DailyGoal& goal) {
    return goal.isCompleted || (goal.shownCurrent < 1 && goal.currentProgress() >= 1);
}

// As a restart takes back what the race has brought: once made again, it is told again.
bool hasFallen(const DailyGoal& goal) {
    return goal.currentProgress() < goal.shownCurrent || goal.storedProgress() < goal.shownStored;
}

void Forget(DailyGoal& goal) {
    goal.shownCurrent = goal.currentProgress();
    goal.shownStored = goal.storedProgress();
}

}  // namespace

void DailyGoalToast::OnCreate() {
    MissionManager::onDailyGoalProgress().Add(*this, [this](const DailyGoal& goal) {
        const float change = std::max(std::abs(goal.currentProgress() - goal.shownCurrent),
                                      std::abs(goal.storedProgress() - goal.shownStored));
        if (change > smallestChange || isReached(goal) || hasFallen(goal)) ShowProgress(goal);
    });
    object().SetActive(false);
}

void DailyGoalToast::ShowProgress(const DailyGoal& goal) {
    object().SetActive(true);
    if (goal.key() == currentDailyGoal && !isTransitioningOut)
        timerLeave = 0;
    else if (std::ranges::find(displayQueue, goal.key()) == displayQueue.end())
        displayQueue.push_back(goal.key());
}

bool DailyGoalToast::CanShowToast(DailyGoal& goal) {
    if (hasFallen(goal) || (!MissionManager::areGoalsExplained() && !goal.isCompleted)) {
        Forget(goal);
        return false;
    }
    return isReached(goal) || isNewStep(goal.shownCurrent, goal.currentProgress()) ||
           isNewStep(goal.shownStored, goal.storedProgress());
}

void DailyGoalToast::OnFrame() {
    if (!currentDailyGoal) {
        if (MenuTransition::isTransitioning()) return;
        TakeNext();
        if (!currentDailyGoal) return object().SetActive(false);
    }
    FindPlace();
    DailyGoal* goal = FindGoal(*currentDailyGoal);
    if (goal && hasAnimationEntered && !isTransitioningOut) Follow(*goal);
    if (!goal) animator->Set("Showing", false);
}

// Below the bar of menus, and the buttons over a run that he watches. In a race beside its buttons, and after
// one it leaves the riders and the board free, also when it began before the finish.
void DailyGoalToast::FindPlace() {
    const Menu<>* menu = Menu<>::current();
    const bool isInRace = !menu || menu->isMenuStash();
    const bool isBelowButtons = HUD::isShowingSpectator() || !(isInRace || menu->endsRace());
    banner->SetPosition({isInRace ? -136 : -40, isBelowButtons ? -128 : -4});
}

void DailyGoalToast::TakeNext() {
    while (!currentDailyGoal && !displayQueue.empty()) {
        DailyGoal* goal = FindGoal(displayQueue.front());
        displayQueue.pop_front();
        if (!goal || !CanShowToast(*goal)) continue;
        currentDailyGoal = goal->key();
        const DailyGoalBlueprint* blueprint = MissionManager::FindBlueprint(*goal);
        defaultTitle->text = completedTitle->text = blueprint ? blueprint->localizedDescription() : "";
        ShowBars(*goal);
    }
    if (!currentDailyGoal) return;
    timerLeave = 0;
    hasAnimationEntered = isTransitioningOut = false;
    ShowCompleted(false);
    animator->Set("Showing", true);
}

void DailyGoalToast::ShowCompleted(bool isCompleted) {
    defaultRoot->SetActive(!isCompleted);
    completedRoot->SetActive(isCompleted);
}

void DailyGoalToast::ShowBars(const DailyGoal& goal) {
    currentProgressSlider->value = goal.shownCurrent;
    storedProgressSlider->value = goal.shownStored;
    progressText->text = ProgressText::OfCount(goal.shownCurrent, goal.total());
}

// What is lost is not shown: it goes at once, as a restart shows the challenges there.
void DailyGoalToast::Follow(DailyGoal& goal) {
    const double time = Application::Current().clock.unscaledFrameTime;
    const float most = barSpeed * static_cast<float>(time);
    if (goal.shownCurrent < goal.currentProgress())
        goal.shownCurrent = MoveTowards(goal.shownCurrent, goal.currentProgress(), most);
    else if (goal.shownStored < goal.storedProgress())
        goal.shownStored = MoveTowards(goal.shownStored, goal.storedProgress(), most);
    else
        timerLeave += hasFallen(goal) ? timeToExit : time;
    ShowBars(goal);
    if (timerLeave < timeToExit) return;
    isTransitioningOut = true;
    if (goal.storedProgress() >= 1)
        animator->Trigger("Complete");
    else
        animator->Set("Showing", false);
}

void DailyGoalToast::OnAnimationComplete() {
    animator->Set("Showing", false);
}

void DailyGoalToast::OnAnimationExited() {
    const auto shown = std::exchange(currentDailyGoal, {});
    if (DailyGoal* goal = shown ? FindGoal(*shown) : nullptr) Forget(*goal);
}
