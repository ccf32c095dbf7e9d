/*
 * Fills one entry of the zone list from the player's saved career. Show sets the picture, texts,
 * colours and overlays anew on each call, so the same button can be given another zone. NoteOf
 * supplies the second line: a promise of later for a zone past the highest one, what opens it for
 * a closed zone, and tracks with a percentage for an open one. The saved progress counts tracks
 * from 0, the challenge lists from 1.
 */
#include "game/career/CareerZoneButton.h"

#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/CareerManager.h"
#include "game/economy/Price.h"
#include "game/economy/records/Career.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/foundation/NumberUtil.h"
#include "game/missions/MissionManager.h"

#include <algorithm>
#include <cmath>

using namespace Engine;
using ZarvoNet::Qrux::UserData::Career;
using ZarvoNet::Qrux::UserData::PlayerProgression;

ENGINE_TYPE(CareerZoneButton)

namespace {

// How much of a zone is done, from 0 to 1: the places on its tracks, and their challenges. -1 when nobody
// knows its tracks.
float GetNormalizedZoneCompletion(const Career::ZoneProgress& zone) {
    // The negative value is a mark and not a share: NoteOf tests for it and then leaves the
    // percentage out.
    if (CareerManager::GetCachedTrackIds(zone.zoneNumber).empty()) return -1;
    float sum = 0;
    for (int i = 0; i < zone.totalTracks(); ++i) {
        // A track without a list of challenges counts as having 0 of them, and its places still
        // enter the sum.
        const auto* track = MissionManager::careerChallenges().GetTrack(zone.zoneNumber, i + 1);
        sum += zone.GetNormalizedTrackCompletion(
            i, track ? static_cast<int>(track->challenges.size()) : 0,
            MissionManager::CountCompletedChallenges(zone.zoneNumber, i + 1));
    }
    // The mean over all tracks: shares of 1, 0.5 and 0 give 0.5. The lower bound of 1 turns a zone
    // without tracks into 0 instead of a division by zero.
    return sum / static_cast<float>(std::max(zone.totalTracks(), 1));
}

// What the player lacks most.
std::string TellWhatOpens(int zoneNumber) {
    // The level comes first, and the price is told only once the level is reached. If level 6 is
    // required, a player at level 4 reads about the level, one at level 6 sees the price.
    const int level = CareerManager::GetRequiredLevel(zoneNumber);
    if (UserDataManager::Get<PlayerProgression>().data.level < level)
        return Localisation::Text("Menus/Career/Level", {{"LEVEL", std::to_string(level)}});
    return Price{.soft = CareerManager::GetRequiredSoftCurrency(zoneNumber)}.ToStringWithSprites();
}

}  // namespace

void CareerZoneButton::Show(int zoneNumber, bool isCurrent, bool hasEnoughToUnlock) {
    // The saved progress is asked only for zones that exist, as the test below stops at the first
    // false.
    const bool exists = zoneNumber <= CareerManager::currentMaxZoneNumber;
    const Career& career = UserDataManager::Get<Career>().data;
    const bool isUnlocked = exists && career.GetZoneProgress(zoneNumber).isUnlocked();
    const std::string number = std::to_string(zoneNumber);
    view->texture =
        Resources::Load<Texture>("Maps/view" + std::to_string(std::min(zoneNumber, Career::lastZone)));
    nameLabel->text = exists ? Localisation::Text("Zone_" + number)
                             : Localisation::Text("Menus/Career/Zone", {{"ZONE", number}});
    noteLabel->text = NoteOf(zoneNumber, isUnlocked);
    nameLabel->colour = Style::ColourOf(isUnlocked ? "chalk" : "haze");
    sign->texture = Resources::Load<Texture>(isUnlocked ? "Icons/flag" : "Icons/lock");
    sign->colour = noteLabel->colour = Style::ColourOf(isUnlocked ? "sun" : "haze");
    edge->colour = isCurrent ? Style::ColourOf("sun") : Colour(1, 1, 1, 0.25f);
    edge->line = isCurrent ? 6 : 2;
    veil->SetActive(!isUnlocked);
    canAfford->SetActive(exists && !isUnlocked && hasEnoughToUnlock);
}

std::string CareerZoneButton::NoteOf(int zoneNumber, bool isUnlocked) {
    if (zoneNumber > CareerManager::currentMaxZoneNumber) return Localisation::Text("Menus/Career/Later");
    if (!isUnlocked) return TellWhatOpens(zoneNumber);
    const auto& progress = UserDataManager::Get<Career>().data.GetZoneProgress(zoneNumber);
    const std::string tracks =
        std::to_string(progress.completedTracks()) + "/" + std::to_string(progress.totalTracks());
    // Rounded to the nearest whole percent: a share of 0.756 gives 76.
    const float share = GetNormalizedZoneCompletion(progress);
    return share < 0 ? tracks : tracks + "  ·  " + Utils::NumberUtil::FormatPercent(std::lrint(share * 100));
}
