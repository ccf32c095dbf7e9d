/*
 * Keeps the player's career record: the best place and the win of each track, grouped by zone.
 * OnLoad gives the vectors their full size, and the lookups by number rely on that. A race result
 * goes through UpdateProgress, which decides whether it is worth keeping, and
 * SetBestTrackPlacement, which writes it. Which zones are open is not stored here but asked of the
 * Wallet.
 */
#include "game/economy/records/Career.h"

#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/Wallet.h"
#include "game/services/GameABTests.h"

#include <algorithm>
#include <numeric>

namespace ZarvoNet::Qrux::UserData {

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<Career>();
[[maybe_unused]] static const bool isTold =
    Engine::Localisation::AddParameter("PLACES", [] { return std::to_string(Career::placesThatWin()); });

// --- A zone

bool Career::ZoneProgress::isUnlocked() const {
    return Engine::Service<Wallet>().OwnsZone(zoneNumber);
}

int Career::ZoneProgress::completedTracks() const {
    return static_cast<int>(std::ranges::count(trackProgressByIndex, true, &TrackProgress::won));
}

// The index is checked against the constant, not against the vector, so before OnLoad has filled
// the zone a valid index raises std::out_of_range. The pointer ends with the next resize of the
// vector.
const Career::TrackProgress* Career::ZoneProgress::GetTrackProgress(int trackIndex) const {
    return trackIndex >= 0 && trackIndex < tracksPerZone
               ? &trackProgressByIndex.at(static_cast<size_t>(trackIndex))
               : nullptr;
}

Career::TrackProgress* Career::ZoneProgress::GetTrackProgress(int trackIndex) {
    // Without as_const this overload would call itself for ever.
    return const_cast<TrackProgress*>(std::as_const(*this).GetTrackProgress(trackIndex));
}

float Career::ZoneProgress::GetNormalizedTrackCompletion(int trackIndex, int challenges,
                                                         int completedChallenges) const {
    constexpr int podium = 3;
    const TrackProgress* track = GetTrackProgress(trackIndex);
    // First place gives 3 points, second 2, third 1, anything else 0. Second place with 2 of 3
    // challenges is (2 + 2) / (3 + 3), about 0.67.
    const int points = track && track->bestPlacement >= 0 ? std::max(podium - track->bestPlacement, 0) : 0;
    return static_cast<float>(points + completedChallenges) / static_cast<float>(podium + challenges);
}

// --- All zones

void Career::OnLoad() {
    // One more than there are, so that the last one has a next.
    zones.resize(std::max<size_t>(zones.size(), lastZone + 1));
    for (int zone = 1; zone <= lastZone + 1; ++zone) {
        ZoneProgress& progress = GetZoneProgress(zone);
        progress.zoneNumber = zone;
        auto& tracks = progress.trackProgressByIndex;
        // Only ever grows, so a longer list from a file keeps its tracks.
        tracks.resize(std::max<size_t>(tracks.size(), tracksPerZone));
    }
}

void Career::Join(const Career& one, const Career& other) {
    const auto join = [](TrackProgress& track, const TrackProgress& their) {
        // -1 has to be tested apart, since as a number it would beat every real place: -1 and 5
        // give 5, 4 and 2 give 2.
        if (their.bestPlacement >= 0 &&
            (track.bestPlacement < 0 || their.bestPlacement < track.bestPlacement))
            track.bestPlacement = their.bestPlacement;
        track.isUnlocked |= their.isUnlocked;
        track.won |= their.won;
    };
    for (const Career* side : {&one, &other})
        for (size_t zone = 0; zone < std::min(zones.size(), side->zones.size()); ++zone) {
            auto& tracks = zones[zone].trackProgressByIndex;
            const auto& theirs = side->zones[zone].trackProgressByIndex;
            for (size_t i = 0; i < std::min(tracks.size(), theirs.size()); ++i) join(tracks[i], theirs[i]);
        }
}

int Career::GetTrackPlacement(int zoneNumber, int trackIndex) const {
    const TrackProgress* track = GetTrackProgress(zoneNumber, trackIndex);
    return track ? track->bestPlacement : -1;
}

void Career::SetBestTrackPlacement(int zoneNumber, int trackIndex, int placement, bool won) {
    TrackProgress* track = GetZoneProgress(zoneNumber).GetTrackProgress(trackIndex);
    // Overwrites even a better place; the comparison is up to UpdateProgress. An earlier win is
    // carried over.
    if (track) *track = {.bestPlacement = placement, .isUnlocked = true, .won = won || track->won};
}

int Career::placesThatWin() {
    // At least 1, so that first place wins whatever the test sets.
    return std::max(GameABTests::career.unlockNextTrackPlacementRequirement.Get(), 1);
}

bool Career::DidWinByPlacement(int placement, bool isBoss) {
    return placement >= 0 && placement < (isBoss ? 1 : placesThatWin());
}

void Career::UpdateProgress(int trackIndex, int zoneNumber, int placement, bool didPlayerWin) {
    const TrackProgress* track = GetTrackProgress(zoneNumber, trackIndex);
    if (!track) return;
    const bool isFirstWin = didPlayerWin && !track->won;
    // With second place (1) stored but not won, a winning third place (2) is still written, or the
    // win would be lost.
    if (track->bestPlacement == -1 || placement < track->bestPlacement || isFirstWin)
        SetBestTrackPlacement(zoneNumber, trackIndex, placement, didPlayerWin);
}

int Career::lastUnlockedZone() const {
    const auto locked = std::ranges::find_if_not(zones, &ZoneProgress::isUnlocked);
    // The index of the first locked zone equals the number of the zone before it: with zones 1 and
    // 2 owned it is 2. The clamp gives 1 when none is owned and leaves out the extra zone at the
    // end.
    return std::clamp(static_cast<int>(locked - zones.begin()), 1, lastZone);
}

int Career::numCompletedTracks() const {
    return std::accumulate(zones.begin(), zones.end(), 0,
                           [](int sum, const ZoneProgress& zone) { return sum + zone.completedTracks(); });
}

}  // namespace ZarvoNet::Qrux::UserData
