#include "game/hub/HUDProfilePlayer.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Format.h"
#include "engine/data/Type.h"
#include "game/backend/UserData.h"
#include "game/backend/records/Stats.h"
#include "game/foundation/NumberUtil.h"

using Utils::NumberUtil::FormatNumber;
using ZarvoNet::Qrux::UserData::Stats;

ENGINE_TYPE(HUDProfilePlayer)

void HUDProfilePlayer::Setup(const std::string& userId) {
    ZarvoNet::UserData<Stats>::Download(*this, userId).Done(*this, [this](const auto& stats) {
        totalAttempts->text = FormatNumber(stats->totalAttempts);
        backflips->text = FormatNumber(stats->backflips);
        frontflips->text = FormatNumber(stats->frontflips);
        crashes->text = FormatNumber(stats->crashes);
        timePlayed->text = FormatTime(stats->timePlayed);
        distanceTraveled->text = Engine::Format("{0:N1} km", stats->distanceTraveled / 1000);
    });
}

std::string HUDProfilePlayer::FormatTime(double seconds) {
    const auto all = static_cast<int64_t>(seconds);
    std::string text;
    if (all >= 86400) text += std::to_string(all / 86400) + "d ";
    if (all >= 3600) text += std::to_string(all / 3600 % 24) + "h ";
    if (all >= 60) text += std::to_string(all / 60 % 60) + "m ";
    return text + std::to_string(all % 60) + "s";
}
