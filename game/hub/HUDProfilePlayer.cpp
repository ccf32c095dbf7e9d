/*
 * Downloads the statistics of one rider and writes them into the labels once they arrive. Until
 * then the labels keep their former text.
 */
#include "game/hub/HUDProfilePlayer.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Format.h"
#include "engine/data/Type.h"
#include "game/backend/UserData.h"
#include "game/backend/records/Stats.h"
#include "game/foundation/NumberUtil.h"
#include "game/foundation/TimeUtil.h"

using Utils::NumberUtil::FormatNumber;
using ZarvoNet::Qrux::UserData::Stats;

ENGINE_TYPE(HUDProfilePlayer)

void HUDProfilePlayer::Setup(const std::string& userId) {
    ZarvoNet::UserData<Stats>::Download(*this, userId).Done(*this, [this](const auto& stats) {
        totalAttempts->text = FormatNumber(stats->totalAttempts);
        backflips->text = FormatNumber(stats->backflips);
        frontflips->text = FormatNumber(stats->frontflips);
        crashes->text = FormatNumber(stats->crashes);
        timePlayed->text =
            Utils::TimeUtil::ToUIString(Engine::TimeSpan::Seconds(stats->timePlayed), -10, true);
        // The division by 1000 turns the stored distance into kilometres, and N1 keeps one
        // decimal: 3000 gives "3.0 km".
        distanceTraveled->text = Engine::Format("{0:N1} km", stats->distanceTraveled / 1000);
    });
}
