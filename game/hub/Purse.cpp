#include "game/hub/Purse.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/economy/Wallet.h"
#include "game/foundation/NumberUtil.h"
#include "game/store/StoreMenu.h"

#include <cmath>
#include <utility>

using namespace Engine;
using ZarvoNet::Qrux::Wallet;

ENGINE_TYPE(Purse)

// The difference fades like a damped spring that comes to rest without swinging.
void Purse::OnFrame() {
    constexpr double speed = 4;  // most is done after half a second
    const int64_t owned = isHard ? Service<Wallet>().hardAmount() : Service<Wallet>().softAmount();
    rest += static_cast<double>(owned - std::exchange(balance, owned));
    const double time = Application::Current().clock.unscaledFrameTime;
    const double pull = (change + speed * rest) * time, fading = std::exp(-speed * time);
    rest = (rest + pull) * fading;
    change = (change - speed * pull) * fading;
    amountLabel->text = Utils::NumberUtil::FormatNumber(balance - std::llround(rest));
}

void Purse::OnClick() {
    StoreMenu::Visit();
}
