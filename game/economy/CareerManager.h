#pragma once

#include "engine/core/Promise.h"
#include "game/economy/Reward.h"
#include "game/services/Analytics.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// The zones of the career: their tracks, what opens them and what they pay. Zones and tracks count from 1,
/// places from 0.
namespace CareerManager {

/// The zones that can be played.
inline constexpr int currentMaxZoneNumber = 6;
inline constexpr int numTracksPerZone = 13;
/// The race against the zone's boss.
inline constexpr int bossTrackNumber = 13;

Engine::Promise<> Load(Engine::Component& listener);

/// What developers change for the whole run.
struct DebugSettings {
    bool unlockAllTracks = false;
    bool unlockAllZones = false;
};
DebugSettings& debug();

// What a player needs before he can buy a zone, and its price. These raise std::out_of_range for a zone that
// there is not.
int GetRequiredLevel(int zoneNumber);
int GetRequiredSoftCurrency(int zoneNumber);

/// The ids of a zone's tracks; empty when nobody knows them.
const std::vector<std::string>& GetCachedTrackIds(int zoneNumber);
/// Asks the server for the tracks of a zone and fits the player's progress to them. Without an answer those
/// that the game knows stay; rejected when there are none.
Engine::Promise<std::vector<std::string>> DownloadLevelPackAndInitializeZoneProgress(
    Engine::Component& listener, int zoneNumber);
/// The same for all zones that the player has unlocked. Resolves when all have settled.
Engine::Promise<> InitZones(Engine::Component& listener);
/// Empty when there is no such track.
std::string GetCachedTrackId(int zoneNumber, int trackNumber);
/// Where a track stands; -1 when it stands nowhere.
int GetZoneNumber(std::string_view trackId);
int GetTrackNumber(std::string_view trackId);
/// What reports say of a track.
Analytics::CareerTrack DescribeTrack(const std::string& trackId);
inline bool IsBossTrack(int trackNumber) {
    return trackNumber == bossTrackNumber;
}

/// Versus opens with a place on the podium of the third track.
bool isVersusUnlocked();

/// Moves the player's progress to the places that the zone's tracks have now, and unlocks what he has
/// reached. Saves the record.
void InitZoneProgress(int zoneNumber);
void InitAllZoneProgress();

// Every call draws anew: who shows a reward and pays it later keeps it.
/// What a track pays in all.
std::optional<Reward> GetReward(int zoneNumber, int trackNumber);
/// What the first, the second and the third place pay on top of those below them. Things come with the first.
std::array<Reward, 3> GetBigMediumSmallRewards(int zoneNumber, int trackNumber);
/// What a race pays to a player whose best place so far was `previousBestPlacement`, -1 for none: each place
/// that pays and its reward. No place pays twice.
std::vector<std::pair<int, Reward>> GetRewards(int zoneNumber, int trackNumber, int previousBestPlacement,
                                               int currentPlacement);
/// The same in all.
Reward GetReward(int zoneNumber, int trackNumber, int previousBestPlacement, int currentPlacement);
/// For completing a challenge of a zone's track.
std::optional<Reward> GetChallengeReward(int zoneNumber);

}  // namespace CareerManager
