/*
 * Shows a daily goal with its progress, its rewards and what the player can do next. Init picks
 * grounds, colours and buttons by whether the goal is completed, claimed or about the other goals,
 * and keeps the goal's key and deeplink for the clicks. A claim goes to MissionManager by that
 * key, after which the parent menu updates its content; the action button sends the deeplink out
 * as news.
 */
#include "game/missions/DailyGoalEntry.h"

#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "game/economy/CSVRewardManager.h"
#include "game/foundation/News.h"
#include "game/foundation/NumberUtil.h"
#include "game/missions/DailyGoalsMenu.h"
#include "game/missions/MissionManager.h"
#include "game/services/Analytics.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(DailyGoalEntry)

void DailyGoalEntry::Init(const DailyGoal& goal) {
    shownGoal = goal.key();
    type = goal.type;
    const DailyGoalBlueprint* blueprint = MissionManager::FindBlueprint(goal);
    // A goal whose blueprint is not found still shows, but with empty texts, no rewards and no
    // deeplink, and so without an action button.
    const auto reward = blueprint ? CSVRewardManager::GetReward(blueprint->rewardId) : std::nullopt;
    deeplink = blueprint ? blueprint->deeplink : "";
    goalName->text = blueprint ? blueprint->localizedName() : "";
    goalDescription->text = blueprint ? blueprint->localizedDescription() : "";
    for (const auto& [label, amount] : {std::pair(&*xpRewardText, &Reward::xp),
                                        {&*softCurrencyRewardText, &Reward::soft},
                                        {&*hardCurrencyRewardText, &Reward::hard}}) {
        const int paid = reward ? (*reward).*amount : 0;
        label->text = Utils::NumberUtil::FormatNumber(paid);
        label->object().parent()->SetActive(paid > 0);
    }

    const auto* type = DailyGoal::FindType(goal.type);
    const bool isAboutOthers = type && type->isAboutOtherGoals;
    const bool isClaimed = goal.isCompleted && goal.hasClaimedReward;
    // Exactly one of the three grounds shows. Being claimed comes first, even for the goal about
    // the others.
    openGround->SetEnabled(!isAboutOthers && !isClaimed);
    claimedGround->SetEnabled(isClaimed);
    allGround->SetActive(isAboutOthers && !isClaimed);
    const Colour ink = isClaimed       ? Style::ColourOf("dust")
                       : isAboutOthers ? Style::ColourOf("chalk")
                                       : Brush::ink;
    for (Text* text : {&*goalDescription, &*xpRewardText, &*softCurrencyRewardText, &*hardCurrencyRewardText})
        text->colour = ink;
    goalName->colour = Style::ColourOf(isAboutOthers && !isClaimed ? "haze" : "dust");

    progressPlate->colour = Style::ColourOf(goal.isCompleted ? "lagoon" : isAboutOthers ? "orange" : "sand");
    check->SetActive(goal.isCompleted);
    progressText->object().SetActive(!goal.isCompleted);
    const std::string progress = goal.progressText();
    // "2/3" is split so that "2" keeps its size and "/3" gets the size tag. The second substr
    // needs the slash to be there, which progressText sees to.
    const size_t slash = progress.find('/');
    progressText->text = progress.substr(0, slash) + "<size=-14>" + progress.substr(slash) + "</size>";
    progressSlider->value = std::clamp(goal.storedProgress(), 0.f, 1.f);
    progressSlider->back = isAboutOthers ? std::optional(Style::ColourOf("lineOnInk")) : std::nullopt;

    // A completed goal shows claimRoot or claimedRoot. An open one shows the cup if it is about
    // the others, else the action button, provided it has a deeplink.
    claimRoot->SetActive(goal.isCompleted && !isClaimed);
    claimedRoot->SetActive(isClaimed);
    actionButton->SetActive(!goal.isCompleted && !isAboutOthers && !deeplink.empty());
    cup->SetActive(!goal.isCompleted && isAboutOthers);
}

void DailyGoalEntry::OnClickClaim() {
    MissionManager::ClaimReward(shownGoal);
    object().FindInParents<DailyGoalsMenu>()->UpdateContent();
}

void DailyGoalEntry::OnClickActionButton() {
    Analytics::EventWithoutParameters("daily_goal_action_button");
    // The news carries a view of deeplink, so a listener that wants to keep it must copy the text.
    News<DailyGoalFollowed>()({deeplink});
}
