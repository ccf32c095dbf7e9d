/*
 * Leads through the things of a reward by tapping, or shows a single picture for an offer. Both
 * ways of initializing end in UpdateWidget, which draws the thing at showedItemIndex.
 */
#include "game/store/RewardsWidget.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

ENGINE_TYPE(RewardsWidget)

void RewardsWidget::Initialize(const Reward& reward, ThroughMode mode) {
    rewardItems = Thing::Of(reward);
    throughMode = mode;
    showedItemIndex = 0;
    UpdateWidget();
}

void RewardsWidget::Initialize(const OfferContents& contents, const std::string& background,
                               const std::string& overlay) {
    // With no things left, taps do nothing while the picture of an offer or a bag is shown.
    rewardItems.clear();
    UpdateWidget();
    if (picture->ShowOffer(background, overlay)) return;
    if (contents.reward)
        Initialize(*contents.reward);
    else
        picture->ShowBag(contents.bag);
}

void RewardsWidget::OnTapped() {
    if (rewardItems.empty()) return;
    // Of three things the tap at index 2 ends it here, or goes on to (2 + 1) % 3 = 0 when cycling.
    // OnThrough must have set an action by then, since calling an empty std::function throws.
    if (showedItemIndex + 1 == rewardItems.size() && throughMode == ThroughMode::Through)
        return onTappedThrough();
    showedItemIndex = (showedItemIndex + 1) % rewardItems.size();
    UpdateWidget();
}

void RewardsWidget::UpdateWidget() {
    const bool isOne = rewardItems.size() < 2;
    if (pageCountText) {
        pageCountText->text = std::to_string(showedItemIndex + 1) + '/' + std::to_string(rewardItems.size());
        pageCountText->object().parent()->SetActive(!isOne);
    }
    const Thing* thing = rewardItems.empty() ? nullptr : &rewardItems[showedItemIndex];
    if (itemNameText) itemNameText->text = thing ? thing->name() : "";
    if (thing) picture->Show(*thing);
}
