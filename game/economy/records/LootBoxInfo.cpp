#include "game/economy/records/LootBoxInfo.h"

#include "game/backend/UserDataManager.h"
#include "game/foundation/TimeUtil.h"

#include <algorithm>

using Engine::TimeSpan;

namespace ZarvoNet::Qrux::UserData {

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<LootBoxInfo>();

namespace {

constexpr Engine::DateTime noPeriod;
constexpr size_t maxGoneLootBoxes = 30;

}  // namespace

bool LootBoxInfo::IsGone(const LootBoxManager::LootBox& box) const {
    return std::ranges::find(goneLootBoxes, box.id) != goneLootBoxes.end();
}

void LootBoxInfo::AddGone(const std::string& id) {
    if (id.empty() || std::ranges::find(goneLootBoxes, id) != goneLootBoxes.end()) return;
    if (goneLootBoxes.size() >= maxGoneLootBoxes) goneLootBoxes.erase(goneLootBoxes.begin());
    goneLootBoxes.push_back(id);
}

void LootBoxInfo::Remove(std::optional<LootBoxManager::LootBox>& box) {
    if (box) AddGone(box->id);
    box.reset();
}

void LootBoxInfo::Join(const IUserData& other) {
    const auto& theirs = static_cast<const LootBoxInfo&>(other);
    for (const std::string& id : theirs.goneLootBoxes) AddGone(id);
    for (auto* place : {&currentLootBox, &temporaryLootBox})
        if (*place && IsGone(**place)) place->reset();
    const auto has = [this](const LootBoxManager::LootBox& box) {
        return (currentLootBox && currentLootBox->id == box.id) ||
               (temporaryLootBox && temporaryLootBox->id == box.id);
    };
    const auto canTake = [&](const auto& box) { return box && !IsGone(*box) && !has(*box); };
    if (canTake(theirs.currentLootBox)) {
        if (!currentLootBox) {
            currentLootBox = theirs.currentLootBox;
        } else if (!temporaryLootBox) {
            temporaryLootBox = theirs.currentLootBox;
            temporaryLootBox->receiveTime = Utils::TimeUtil::serverTime();
            temporaryLootBox->endTime = {};
        }
    }
    if (!temporaryLootBox && canTake(theirs.temporaryLootBox)) temporaryLootBox = theirs.temporaryLootBox;
}

TimeSpan LootBoxInfo::GetDismantleResetTimeLeft() const {
    return dismantleResetTime == noPeriod ? TimeSpan::minimum
                                          : dismantleResetTime - Utils::TimeUtil::serverTime();
}

void LootBoxInfo::UpdateDismantleCounter() {
    // The clock may have been ahead when the period began.
    if (Utils::TimeUtil::hasServerTime() && GetDismantleResetTimeLeft() > dismantlePeriod)
        dismantleResetTime = Utils::TimeUtil::serverTime() + dismantlePeriod;
    if (GetDismantleResetTimeLeft() > TimeSpan()) return;
    dismantleResetTime = noPeriod;
    currentDismantleCounter = 0;
}

void LootBoxInfo::AddDismantle() {
    UpdateDismantleCounter();
    if (dismantleResetTime == noPeriod) dismantleResetTime = Utils::TimeUtil::serverTime() + dismantlePeriod;
    ++currentDismantleCounter;
}

int LootBoxInfo::GetDismantlesLeft() {
    UpdateDismantleCounter();
    return dismantlesPerPeriod - currentDismantleCounter;
}

}  // namespace ZarvoNet::Qrux::UserData
