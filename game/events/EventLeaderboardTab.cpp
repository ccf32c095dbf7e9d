/*
 * Labels a leaderboard tab with the player's own nation or region, shows his rank on it and turns
 * the id of everybody's board into that of the tab's type. Label and note belong to the BoardTab
 * that Find returns, so one has to be there.
 */
#include "game/events/EventLeaderboardTab.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "game/backend/BoardId.h"
#include "game/backend/CountryFlag.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Profile.h"

using namespace Engine;
using ZarvoNet::Qrux::UserData::Profile;

ENGINE_TYPE(EventLeaderboardTab)

void EventLeaderboardTab::Init() {
    const Profile& profile = UserDataManager::Get<Profile>().data;
    Text& label = *object().Find<BoardTab>()->label;
    if (type == EventLeaderboardType::National) {
        label.text = profile.nation()->localizedName();
        flag->SetNation(profile.nationKey);
    }
    if (type == EventLeaderboardType::Regional) label.text = profile.region()->TryGetNativeName();
}

void EventLeaderboardTab::SetRank(const BoardRank& rank) {
    shownRank = rank;
    object().Find<BoardTab>()->note->text = rank.hasRank() ? "#" + std::to_string(rank.rank) : "-";
}

std::string EventLeaderboardTab::BoardOf(const std::string& globalId) const {
    const Profile& profile = UserDataManager::Get<Profile>().data;
    // A regional board is made from nation and region, a national one from the nation alone, a
    // global one from neither.
    return ZarvoNet::Qrux::BoardId::Create(
        globalId, type == EventLeaderboardType::Global ? nullptr : profile.nation(),
        type == EventLeaderboardType::Regional ? profile.region() : nullptr);
}
