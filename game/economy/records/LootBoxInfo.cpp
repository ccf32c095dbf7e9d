/*
 * Sorts a player's loot boxes into one current place, one temporary place and a list of further
 * ones, and counts dismantles within a period of 24 hours. Join pools the boxes of two records by
 * id in the further list, empties both places and leaves it to Arrange to fill them again. Arrange
 * drops the boxes whose end the wallet knows. The dismantle methods share a counter and a reset
 * time; adding and asking both run UpdateDismantleCounter first, so that a period that is over no
 * longer counts.
 */
#include "game/economy/records/LootBoxInfo.h"

#include "engine/data/Service.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/Wallet.h"
#include "game/foundation/TimeUtil.h"

#include <algorithm>
#include <functional>
#include <tuple>

using Engine::TimeSpan;

namespace ZarvoNet::Qrux::UserData {

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<LootBoxInfo>();

namespace {

constexpr Engine::DateTime noPeriod;

}  // namespace

bool LootBoxInfo::Arrange() {
    // The two places decide the group of their box without a look at isAssigned; only further
    // boxes are asked. After Join all boxes are further ones, so each is asked.
    std::vector<LootBox> opening, waiting;
    if (currentLootBox) opening.push_back(*currentLootBox);
    if (temporaryLootBox) waiting.push_back(*temporaryLootBox);
    for (const LootBox& box : furtherLootBoxes) (box.isAssigned() ? opening : waiting).push_back(box);
    const Wallet& wallet = Engine::Service<Wallet>();
    const auto isGone = [&](const LootBox& box) { return wallet.WasDone(EndOf(box)); };
    const size_t gone = std::erase_if(opening, isGone) + std::erase_if(waiting, isGone);
    // Soonest end first. The id breaks ties, so the same boxes get the same order on each device.
    std::ranges::sort(opening, {}, [](const LootBox& box) { return std::tie(box.endTime, box.id); });
    std::ranges::sort(waiting, std::greater(),
                      [](const LootBox& box) { return std::tie(box.receiveTime, box.id); });

    const auto takeFirst = [](std::vector<LootBox>& boxes) {
        std::optional<LootBox> first;
        if (boxes.empty()) return first;
        first = boxes.front();
        boxes.erase(boxes.begin());
        return first;
    };
    const auto idOf = [](const std::optional<LootBox>& box) { return box ? box->id : ""; };
    // The ids are noted before the places are filled again, for the comparison at the end.
    const auto before = std::pair(idOf(currentLootBox), idOf(temporaryLootBox));
    currentLootBox = takeFirst(opening);
    temporaryLootBox = takeFirst(waiting);
    furtherLootBoxes = std::move(opening);
    furtherLootBoxes.insert(furtherLootBoxes.end(), waiting.begin(), waiting.end());
    // A new order among the further boxes alone does not count as a change.
    return gone > 0 || before != std::pair(idOf(currentLootBox), idOf(temporaryLootBox));
}

void LootBoxInfo::Join(const LootBoxInfo& one, const LootBoxInfo& other) {
    std::vector<LootBox> all;
    const auto add = [&](const LootBox& box) {
        const auto same = std::ranges::find(all, box.id, &LootBox::id);
        if (same == all.end()) return all.push_back(box);
        // It has begun to open on one of them, or opens sooner there.
        const auto isBetter = [](const LootBox& a, const LootBox& b) {
            // A box that has begun beats one that has not. Otherwise the smaller times and then
            // the name decide, so that swapping the two sides gives the same box.
            if (a.isAssigned() != b.isAssigned()) return a.isAssigned();
            return std::tie(a.endTime, a.receiveTime, a.internalNameKey) <
                   std::tie(b.endTime, b.receiveTime, b.internalNameKey);
        };
        if (isBetter(box, *same)) *same = box;
    };
    dismantleResetTime = std::max(one.dismantleResetTime, other.dismantleResetTime);
    currentDismantleCounter = 0;
    for (const LootBoxInfo* side : {&one, &other}) {
        for (const auto* place : {&side->currentLootBox, &side->temporaryLootBox})
            if (*place) add(**place);
        for (const LootBox& box : side->furtherLootBoxes) add(box);
        // A side counts only if its period overlaps the later one. With resets at hour 50 and hour
        // 30, 30 > 50 - 24, so the higher of both counters stays; a reset at hour 20 would leave
        // that side out.
        if (side->dismantleResetTime > dismantleResetTime - dismantlePeriod || dismantleResetTime == noPeriod)
            currentDismantleCounter = std::max(currentDismantleCounter, side->currentDismantleCounter);
    }
    currentLootBox.reset();
    temporaryLootBox.reset();
    furtherLootBoxes = std::move(all);
    Arrange();
}

TimeSpan LootBoxInfo::GetDismantleResetTimeLeft() const {
    return dismantleResetTime == noPeriod ? TimeSpan::minimum
                                          : dismantleResetTime - Utils::TimeUtil::serverTime();
}

void LootBoxInfo::UpdateDismantleCounter() {
    // The clock may have been ahead when the period began.
    if (Utils::TimeUtil::hasServerTime() && GetDismantleResetTimeLeft() > dismantlePeriod)
        dismantleResetTime = Utils::TimeUtil::serverTime() + dismantlePeriod;
    // Without a period the time left is the minimum, so this goes on and clears the counter then
    // too.
    if (GetDismantleResetTimeLeft() > TimeSpan()) return;
    dismantleResetTime = noPeriod;
    currentDismantleCounter = 0;
}

void LootBoxInfo::AddDismantle() {
    // This must come before the check below: a reset time that has passed is not yet noPeriod, and
    // no new period would begin.
    UpdateDismantleCounter();
    if (dismantleResetTime == noPeriod) dismantleResetTime = Utils::TimeUtil::serverTime() + dismantlePeriod;
    ++currentDismantleCounter;
}

int LootBoxInfo::GetDismantlesLeft() {
    UpdateDismantleCounter();
    return dismantlesPerPeriod - currentDismantleCounter;
}

}  // namespace ZarvoNet::Qrux::UserData
