/*
 * Fills a row of the prize list with its places, its reward and whether the player's rank reaches
 * it; a picture shows for items alone.
 */
#include "game/events/EventPrizeUI.h"

#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "game/economy/Reward.h"

using namespace Engine;

ENGINE_TYPE(EventPrizeUI)

void EventPrizeUI::Init(const ZarvoNet::API::Qrux::EventPrize& prize, int64_t playerRank) {
    rankLabel->text = std::to_string(prize.positionMin);
    if (prize.positionMax != prize.positionMin) rankLabel->text += "-" + std::to_string(prize.positionMax);
    // The better end does not matter: a prize for places 4-10 is also reached with rank 2, but not
    // with 11 or 0.
    const bool isReached = playerRank >= 1 && playerRank <= prize.positionMax;
    rankLabel->colour = Style::ColourOf(isReached ? "secondInk" : "ink");
    completedBackground->SetActive(isReached);
    notCompletedBackground->SetActive(!isReached);

    const auto things = Thing::Of(CreateReward(prize));
    rewardLabel->text = things.empty() ? "" : things.front().name();
    const bool isItem = !things.empty() && things.front().isItem();
    picture->object().SetActive(isItem);
    if (isItem) picture->Show(things.front());
}
