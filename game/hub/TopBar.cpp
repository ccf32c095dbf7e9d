/*
 * Runs the one bar that lies over the menus, created when it is first activated. Show fits it to
 * the current menu: the main menu gets the player's profile and his experience, other menus a
 * title with either the wallet or the ways to other screens. Gains are gathered by AddXpProgress
 * and counted up by ShowGain in the main menu. Marks for unseen things live in the preferences and
 * are read in each frame.
 */
#include "game/hub/TopBar.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/data/Type.h"
#include "engine/motion/Animation.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/Wallet.h"
#include "game/garage/GarageMenu.h"
#include "game/hub/MainMenu.h"
#include "game/menus/DownloadAssets.h"
#include "game/menus/MenuCanvas.h"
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

ENGINE_TYPE(TopBar)

namespace {

// Written by SetDailyGoalProgressFlag and read in OnFrame to show the marks on the daily goals
// button.
constexpr const char* unseenGoalsKey = "hasUnseenDailyGoalsProgress";

// Empty until SetActive(true) is first called, so whoever uses it has to check.
PerRun<Ref<TopBar>> topBar;

std::string DailyGoalsProgress() {
    int all = 0, completed = 0;
    for (const DailyGoal& goal : UserDataManager::Get<Missions>().data.dailyGoals) {
        const auto* type = DailyGoal::FindType(goal.type);
        // A goal about the other goals brings its own progress text, which replaces the count made
        // here.
        if (type && type->isAboutOtherGoals) return goal.progressText();
        ++all;
        completed += goal.isCompleted;
    }
    return std::to_string(completed) + "/" + std::to_string(all);
}

void ShowAll(const std::vector<Ref<SceneObject>>& objects, bool isShown) {
    for (SceneObject* object : objects) object->SetActive(isShown);
}

}  // namespace

TopBar* TopBar::instance() {
    return *topBar;
}

bool TopBar::isActive() {
    return *topBar && (*topBar)->object().isActiveItself();
}

void TopBar::SetActive(bool isActive) {
    // Only activation creates the bar. Deactivating it before that does nothing.
    if (isActive && !*topBar)
        *topBar = Resources::Load<Template>("Menu/Widgets/TopBar")
                      ->Instantiate(&MenuCanvas::instance().root())
                      .Find<TopBar>();
    if (*topBar) (*topBar)->object().SetActive(isActive);
}

void TopBar::SetDailyGoalProgressFlag(bool isUnseen) {
    Preferences& preferences = Application::Current().preferences;
    // While the daily goals menu is open the flag is stored as 0 even for new progress, because
    // the player is looking at it already.
    preferences.SetInt(unseenGoalsKey, isUnseen && !dynamic_cast<DailyGoalsMenu*>(Menu<>::current()));
    if (GlobalSettings::Current().isSyncingAllowed()) preferences.Save();
}

void TopBar::OnCreate() {
    PlayerProgression::onProgress().Add(*this,
                                        [this](const ProgressionResult& gain) { AddXpProgress(gain); });
    MissionManager::onDailyGoalProgress().Add(*this, [](const DailyGoal& goal) {
        // Progress that doesn't complete a goal leaves the flag as it is.
        if (goal.isCompleted) SetDailyGoalProgressFlag(true);
    });
    SetShown(false);
}

void TopBar::OnFrame() {
    const Preferences& preferences = Application::Current().preferences;
    ShowAll(garageButtonUnseenIcons, preferences.GetInt(Wallet::unseenItemsKey));
    ShowAll(dailyGoalsButtonUnseenIcons, preferences.GetInt(unseenGoalsKey));
    for (Text* label : dailyGoalsProgressLabels) label->text = DailyGoalsProgress();
}

void TopBar::Show() {
    const Menu<>* menu = Menu<>::current();
    if (!menu || !menu->showTopbar()) return;
    // An index equal to the number of children puts the bar last. This is repeated at each Show,
    // as menus added since would otherwise come after it.
    object().SetSiblingIndex(object().parent()->children().size());  // over all menus
    const bool isMainMenu = dynamic_cast<const MainMenu*>(menu);
    mainMenuRoot->SetActive(isMainMenu);
    subMenuRoot->SetActive(!isMainMenu);
    if (isMainMenu) {
        // InitProfile has to run before ShowGain, which reads its starting point from the slider.
        // During a running count both are skipped, so the slider isn't thrown back.
        if (!isShowingGain) InitProfile();
        if (xpProgress && !isShowingGain) StartRoutine(ShowGain());
    } else {
        menuTitleLabel->text = menu->localizedTitle();
        wallet->SetActive(menu->showsWallet());
        ways->SetActive(!menu->showsWallet());
        garageButton->SetActive(!dynamic_cast<const GarageMenu*>(menu));
        dailyGoalsButton->SetActive(!dynamic_cast<const DailyGoalsMenu*>(menu));
    }
    SetShown(true);
}

void TopBar::Hide() {
    SetShown(false);
}

void TopBar::SetShown(bool isShown) {
    animator->Set("Showing", isShown);
    // The object stays active while hidden, so its group must stop taking touches that are meant
    // for the menu below.
    group->isInteractable = group->blocksTouches = isShown;
}

// --- Experience

void TopBar::InitProfile() {
    const PlayerProgression& now = UserDataManager::Get<PlayerProgression>().data;
    // A waiting gain holds the display at the level before it, so that the bar has something to
    // fill.
    const int level = xpProgress ? xpProgress->levelBefore : now.level;
    const int64_t xp = xpProgress ? xpProgress->levelXpBefore : now.currentXp;
    playerProfile->Init(GlobalSettings::Current().playerUsername(), level,
                        PlayerProgression::ShareOfLevel(xp, level));
}

void TopBar::AddXpProgress(const ProgressionResult& gain) {
    if (!xpProgress) {
        xpProgress = gain;
        return;
    }
    // Only the end of the waiting gain moves; its start stays. With 100 and then 50 experience,
    // xpGained becomes 150, and levelsGained is reckoned anew from the first levelBefore.
    xpProgress->levelAfter = gain.levelAfter;
    xpProgress->levelXpAfter = gain.levelXpAfter;
    xpProgress->levelsGained = gain.levelAfter - xpProgress->levelBefore;
    xpProgress->xpGained += gain.xpGained;
}

Routine TopBar::ShowGain() {
    constexpr double delay = 0.5, duration = 0.75;  // seconds
    isShowingGain = true;
    co_await UnscaledSeconds(delay);
    // The gain is taken out after the pause, together with what was added during it. What comes
    // from here on starts a new xpProgress.
    const ProgressionResult gain = *std::exchange(xpProgress, std::nullopt);
    const float start = playerProfile->levelProgressSlider->value;
    const float end = PlayerProgression::ShareOfLevel(gain.levelXpAfter, gain.levelAfter) +
                      static_cast<float>(gain.levelsGained);
    int levels = 0;
    const auto fill = [=, this](float share) mutable {
        const float value = Lerp(start, end, share);
        // Whole numbers in value are levels passed, so only the fraction goes to the slider: 1.3
        // shows as 0.3 of the level after the first one gained.
        playerProfile->levelProgressSlider->value = value - std::floor(value);
        if (value < static_cast<float>(levels + 1)) return;
        playerProfile->playerLevelText->text = std::to_string(gain.levelBefore + ++levels);
        Animate(*this).Unscaled().Scale(*newLevel, {1.6f, 1}, 0.26, Ease::BounceOut);
    };
    co_await Animate(*this).Unscaled().Run(duration, Ease::Linear, fill);
    isShowingGain = false;
    InitProfile();
    // A gain that came during the filling gets its own round, starting from where InitProfile has
    // just put the bar.
    if (xpProgress) co_await ShowGain();
}

// --- Ways to other screens

void TopBar::OnClickDailyGoals() {
    const auto open = [] { DailyGoalsMenu::Open()->Init(); };
    if (auto* garage = dynamic_cast<GarageMenu*>(Menu<>::current()))
        garage->ShowEquipDialog(open);
    else
        open();
}

void TopBar::OnClickGarage() {
    // The garage opens from the callback, so not before a download that has been started is over.
    DownloadAssets::FinishStartedDownload(*this, AssetBundleGroup::main).Finally(*this, [] {
        GarageMenu::Open();
    });
}

void TopBar::OnClickOptions() {
    OptionsPopup::Open()->Init();
}

void TopBar::OnClickClose() {
    // Closing is left to the current menu, which can have its own way to do it. Without a menu the
    // click does nothing.
    if (Menu<>* menu = Menu<>::current()) menu->OnClickClose();
}
