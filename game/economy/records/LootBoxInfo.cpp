#include "game/economy/records/LootBoxInfo.h"

#include "game/backend/UserDataManager.h"
#include "game/foundation/TimeUtil.h"

using Engine::TimeSpan;

namespace ZarvoNet::Qrux::UserData {

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<LootBoxInfo>();

namespace {

constexpr Engine::DateTime noPeriod;

}  // namespace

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
