#include "game/hub/Purse.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/economy/CSVRewardManager.h"
#include "game/economy/Wallet.h"
#include "game/foundation/NumberUtil.h"
#include "game/menus/Popup.h"
#include "game/store/StoreMenu.h"

#include <array>
#include <cmath>
#include <optional>
#include <utility>

using namespace Engine;
using ZarvoNet::Qrux::Wallet;

ENGINE_TYPE(Purse)

namespace {

// What a purse of each currency has shown last. Another one goes on from there.
PerRun<std::array<std::optional<int64_t>, 2>> lastAmounts;

}  // namespace

// Its first picture may come before its first frame.
void Purse::OnShow() {
    isNew = true;
    OnLateFrame();
}

void Purse::OnLateFrame() {
    if (isNew || !Popup<>::isShowingPopup()) FollowBalance();  // it changes when the player can see it
    amountLabel->text = Utils::NumberUtil::FormatNumber(*(*lastAmounts)[isHard]);
}

// The difference fades like a damped spring that comes to rest without swinging.
void Purse::FollowBalance() {
    constexpr double speed = 4;  // most is done after half a second
    const int64_t owned = isHard ? Service<Wallet>().hardAmount() : Service<Wallet>().softAmount();
    auto& shown = (*lastAmounts)[isHard];
    if (std::exchange(isNew, false)) {
        balance = shown.value_or(owned);
        rest = change = 0;
    }
    rest += static_cast<double>(owned - std::exchange(balance, owned));
    const double time = Application::Current().clock.unscaledFrameTime;
    const double pull = (change + speed * rest) * time, fading = std::exp(-speed * time);
    rest = (rest + pull) * fading;
    change = (change - speed * pull) * fading;
    shown = balance - std::llround(rest);
}

void Purse::OnClick() {
    StoreMenu::Visit([isHard = isHard](const StoreManager::StoreOffer& offer) {
        const auto reward = CSVRewardManager::GetReward(offer.rewardKey);
        const bool isOpen =
            StoreManager::GetOfferState(offer, StoreManager::Clocks::Now()) == StoreManager::OfferState::Open;
        return isOpen && reward && reward->itemRewards.empty() && (isHard ? reward->hard : reward->soft) > 0;
    });
}
