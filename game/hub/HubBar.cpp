/*
 * Keeps the player's part of the top bar up to date: name, level, experience, daily goals and the
 * marks for unseen things. Experience gains are collected in xpProgress by AddXpProgress and
 * counted up by ShowGain once a main menu shows; until then the profile stays at the level before
 * them. The frame update refreshes the rest and runs the clock of the note about a new level.
 */
#include "game/hub/HubBar.h"

#include "engine/core/Application.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/motion/Animation.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/Wallet.h"
#include "game/garage/GarageMenu.h"
#include "game/menus/DownloadAssets.h"
#include "game/menus/Popup.h"
#include "game/menus/TopBar.h"
#include "game/missions/DailyGoalsMenu.h"
#include "game/missions/MissionManager.h"
#include "game/missions/Missions.h"
#include "game/options/OptionsPopup.h"

#include <algorithm>
#include <cmath>

using namespace Engine;
using ZarvoNet::GlobalSettings;
using ZarvoNet::Qrux::Wallet;
using ZarvoNet::Qrux::UserData::Missions;
using ZarvoNet::Qrux::UserData::PlayerProgression;

ENGINE_TYPE(HubBar)

namespace {

struct GoalCount {
    int completed = 0, all = 0;
};
// A goal about the other goals already holds the count, so its own numbers are returned at once.
// Without one the goals are counted here: three goals with one completed give 1 of 3.
GoalCount CountDailyGoals() {
    GoalCount count;
    for (const DailyGoal& goal : UserDataManager::Get<Missions>().data.dailyGoals) {
        const auto* type = DailyGoal::FindType(goal.type);
        if (type && type->isAboutOtherGoals) return {static_cast<int>(goal.stored), goal.amount};
        ++count.all;
        count.completed += goal.isCompleted;
    }
    return count;
}

void ShowAll(const std::vector<Ref<SceneObject>>& objects, bool isShown) {
    for (SceneObject* object : objects) object->SetActive(isShown);
}

}  // namespace

void HubBar::OnCreate() {
    PlayerProgression::onProgress().Add(*this,
                                        [this](const ProgressionResult& gain) { AddXpProgress(gain); });
    object().Find<TopBar>()->onShow.Add(*this, [this](const Menu<>& menu) { ShowFor(menu); });
}

void HubBar::OnFrame() {
    ShowAll(garageButtonUnseenIcons, Application::Current().preferences.GetInt(Wallet::unseenItemsKey));
    ShowAll(dailyGoalsButtonUnseenIcons, MissionManager::hasUnseenDailyGoalProgress());
    ShowDailyGoals();
    // Another device of the player can have brought him on.
    const PlayerProgression& now = UserDataManager::Get<PlayerProgression>().data;
    // A gain that waits or is being counted up must not be overwritten by the final values, so
    // both are ruled out first. shownXp keeps InitProfile from running in each frame.
    if (!xpProgress && !isShowingGain && shownXp != std::pair(now.level, now.currentXp)) InitProfile();
    ShowNewLevel();
}

void HubBar::ShowDailyGoals() const {
    const auto [completed, all] = CountDailyGoals();
    dailyGoalsProgressLabel->text = std::to_string(completed) + "/" + std::to_string(all);
    // With no goals the divisor is 1 instead of 0, and the bar stays empty.
    dailyGoalsProgressBar->value = static_cast<float>(completed) / static_cast<float>(std::max(all, 1));
}

void HubBar::ShowFor(const Menu<>& menu) {
    garageButton->SetActive(!dynamic_cast<const GarageMenu*>(&menu));
    dailyGoalsButton->SetActive(!dynamic_cast<const DailyGoalsMenu*>(&menu));
    // A running ShowGain owns the slider and picks up later gains itself, so neither a reset nor a
    // second routine may start beside it.
    if (!menu.isMainMenu() || isShowingGain) return;
    InitProfile();
    if (xpProgress) StartRoutine(ShowGain());
}

// --- Experience

void HubBar::InitProfile() {
    const PlayerProgression& now = UserDataManager::Get<PlayerProgression>().data;
    // While a gain waits, the profile shows the state before it, from which ShowGain then fills
    // the bar.
    const int level = xpProgress ? xpProgress->levelBefore : now.level;
    const int64_t xp = xpProgress ? xpProgress->levelXpBefore : now.currentXp;
    shownXp = {now.level, now.currentXp};
    playerProfile->Init(Service<GlobalSettings>().playerUsername(), level,
                        PlayerProgression::ShareOfLevel(xp, level));
}

void HubBar::AddXpProgress(const ProgressionResult& gain) {
    // What follows a race tells it there.
    if (gain.didLevelUp() && TopBar::isActive()) {
        newLevelTime = 2;
        levelUpText->text =
            Localisation::Text("Menus/EndRace/NewLevel", {{"LEVEL", std::to_string(gain.levelAfter)}});
    }
    if (!xpProgress) {
        xpProgress = gain;
        return;
    }
    // Further gains are merged into the waiting one, whose starting level and experience stay.
    // Going from 3 to 4 and then from 4 to 6 makes levelsGained 6 - 3 = 3, not the 2 of the last
    // gain.
    xpProgress->levelAfter = gain.levelAfter;
    xpProgress->levelXpAfter = gain.levelXpAfter;
    xpProgress->levelsGained = gain.levelAfter - xpProgress->levelBefore;
    xpProgress->xpGained += gain.xpGained;
}

Routine HubBar::ShowGain() {
    constexpr double delay = 0.5, duration = 0.75;  // seconds
    isShowingGain = true;
    co_await UnscaledSeconds(delay);
    // Taken only after the delay, so gains that came meanwhile are included. Emptying xpProgress
    // lets later ones gather for another round.
    const ProgressionResult gain = *std::exchange(xpProgress, std::nullopt);
    const float start = playerProfile->levelProgressSlider->value;
    // Each level gained adds a whole 1 to the end. From 0.5 in level 3 to 0.25 in level 5 the
    // value runs from 0.5 to 2.25, and the slider shows its fraction.
    const float end = PlayerProgression::ShareOfLevel(gain.levelXpAfter, gain.levelAfter) +
                      static_cast<float>(gain.levelsGained);
    int levels = 0;
    const auto fill = [=, this](float share) mutable {
        const float value = Lerp(start, end, share);
        playerProfile->levelProgressSlider->value = value - std::floor(value);
        // levels counts the borders already told, and mutable lets the lambda keep that count
        // between calls. At 1.2 with none told, the label moves to levelBefore + 1.
        if (value < static_cast<float>(levels + 1)) return;
        playerProfile->playerLevelText->text = std::to_string(gain.levelBefore + ++levels);
        Animate(*this).Unscaled().Scale(*newLevel, {1.6f, 1}, 0.26, Ease::BounceOut);
    };
    co_await Animate(*this).Unscaled().Run(duration, Ease::Linear, fill);
    isShowingGain = false;
    InitProfile();
    if (xpProgress) co_await ShowGain();
}

// Popups hide it, so it waits for their end.
void HubBar::ShowNewLevel() {
    const bool isSeen = newLevelTime > 0 && !Popup<>::isShowingPopup();
    // Must come before SetActive below: only while the note is still hidden does this start the
    // bounce, so it plays once per appearance.
    if (isSeen && !newLevelNote->isActiveItself())
        Animate(*this).Unscaled().Scale(*newLevelNote, {1.6f, 1}, 0.26, Ease::BounceOut);
    newLevelNote->SetActive(isSeen);
    // The time runs only while the note can be seen, and on the unscaled clock, so a popup doesn't
    // use it up.
    if (isSeen) newLevelTime -= Application::Current().clock.unscaledFrameTime;
}

// --- Ways to other screens

void HubBar::OnClickDailyGoals() {
    const auto open = [] { DailyGoalsMenu::Open()->Init(); };
    // From the garage the way leads through its equip dialog, which gets the opening of the goals
    // as a callback.
    if (auto* garage = dynamic_cast<GarageMenu*>(Menu<>::current()))
        garage->ShowEquipDialog(open);
    else
        open();
}

void HubBar::OnClickGarage() {
    DownloadAssets::FinishStartedDownload(*this, AssetBundleGroup::main).Finally(*this, [] {
        GarageMenu::Open();
    });
}

void HubBar::OnClickOptions() {
    OptionsPopup::Open()->Init();
}
