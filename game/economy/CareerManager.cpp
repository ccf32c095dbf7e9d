/*
 * Holds the zones of the career: what opens them, which tracks they have and what their races pay.
 * Load fills the shared `zones` from the requirement table and zones.json, and a downloaded level
 * pack may later replace the tracks of a zone. InitZoneProgress fits the saved progress to the
 * track list, so it has to run again whenever that list changes. Rewards come from
 * CSVRewardManager under keys made of zone and track number and are then split by placement.
 */
#include "game/economy/CareerManager.h"

#include "engine/core/PerRun.h"
#include "engine/data/Format.h"
#include "engine/data/Json.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Tracks.h"
#include "game/economy/CSVRewardManager.h"
#include "game/economy/DesignTable.h"
#include "game/economy/records/Career.h"
#include "game/foundation/FileUtil.h"
#include "game/services/GameABTests.h"

#include <algorithm>

using Engine::Format;
using ZarvoNet::API::Qrux::GetLevelPack;
using ZarvoNet::Qrux::UserData::Career;

namespace CareerManager {
namespace {

struct Requirement {
    int level = 1;
    int soft = 0;
};

struct Zones {
    std::vector<Requirement> requirements{{}};  ///< the first zone is open
    Engine::OrderedMap<std::string, std::vector<std::string>> tracks;
};
Engine::PerRun<Zones> zones;

// The key in zones.json and the id of the level pack to download, so both must keep to this form.
std::string PackOf(int zoneNumber) {
    return "zone" + std::to_string(zoneNumber);
}

}  // namespace

Engine::Promise<> Load(Engine::Component& listener) {
    Zones all;
    // Requested before the table is awaited, so that the two can load side by side.
    const auto packs = Utils::FileUtil::LoadStreamingAsset(listener, "zones.json");
    std::vector<DesignTable> tables{
        {"Zone Unlock Requirement.csv", 2, 0, [&](CSVReaderStreamingAssets& line) {
             // Zone 1 is in the list from the start, so the first line read is for zone 2. The
             // cells are the level and then the soft currency.
             const int level = line.GetNextInt(0);
             all.requirements.push_back({level, line.GetNextInt(0)});
         }}};
    co_await DesignTable::Read(listener, std::move(tables));
    const std::string json = co_await packs;
    try {
        Engine::Json::Read(json, all.tracks);
    } catch (const std::exception& error) {
        throw Engine::FormatError(std::string("zones.json: ") + error.what());
    }
    *zones = std::move(all);
}

DebugSettings& debug() {
    static Engine::PerRun<DebugSettings> settings;
    return *settings;
}

// Zones count from 1. For a zone beyond the table at() throws std::out_of_range, and so it does
// for zone 0, whose index wraps round to a huge number.
int GetRequiredLevel(int zoneNumber) {
    return zones->requirements.at(static_cast<size_t>(zoneNumber - 1)).level;
}

int GetRequiredSoftCurrency(int zoneNumber) {
    return zones->requirements.at(static_cast<size_t>(zoneNumber - 1)).soft;
}

// --- Tracks

const std::vector<std::string>& GetCachedTrackIds(int zoneNumber) {
    // Gives callers something to refer to when the zone is unknown.
    static const std::vector<std::string> none;
    const auto pack = zones->tracks.find(PackOf(zoneNumber));
    return pack == zones->tracks.end() ? none : pack->second;
}

Engine::Promise<std::vector<std::string>> DownloadLevelPackAndInitializeZoneProgress(
    Engine::Component& listener, int zoneNumber) {
    const std::string pack = PackOf(zoneNumber);
    try {
        const auto request = GetLevelPack::SendRequest(listener, {.packId = pack});
        const auto answer = co_await request;
        // An empty answer must not wipe out the tracks that are already known.
        if (!answer.levelIds.empty()) zones->tracks[pack] = answer.levelIds;
    } catch (const Engine::Rejection&) {
        // The known ones stay.
    }
    // A failed or empty download matters only if zones.json had no tracks for the zone either.
    if (GetCachedTrackIds(zoneNumber).empty())
        throw Engine::Rejection("Response did not contain any levelIds for packId " + pack);
    InitZoneProgress(zoneNumber);
    co_return GetCachedTrackIds(zoneNumber);
}

Engine::Promise<> InitZones(Engine::Component& listener) {
    std::vector<Engine::Promise<std::vector<std::string>>> packs;
    // Zones that are still locked are not asked for.
    const int last = UserDataManager::Get<Career>().data.lastUnlockedZone();
    for (int zone = 1; zone <= last; ++zone)
        packs.push_back(DownloadLevelPackAndInitializeZoneProgress(listener, zone));
    return Engine::AllSettled(packs);
}

std::string GetCachedTrackId(int zoneNumber, int trackNumber) {
    const auto& tracks = GetCachedTrackIds(zoneNumber);
    const auto index = static_cast<size_t>(trackNumber - 1);
    // Track 0 wraps round to the largest index and so gives an empty id, like a track past the
    // end.
    return index < tracks.size() ? tracks[index] : "";
}

int GetZoneNumber(std::string_view trackId) {
    for (int zone = 1; zone <= currentMaxZoneNumber; ++zone)
        if (const auto& tracks = GetCachedTrackIds(zone); std::ranges::find(tracks, trackId) != tracks.end())
            return zone;
    return -1;
}

int GetTrackNumber(std::string_view trackId) {
    // For an unknown track the zone is -1, which has no pack; the list is then empty and the
    // result is -1 as well.
    const auto& tracks = GetCachedTrackIds(GetZoneNumber(trackId));
    const auto found = std::ranges::find(tracks, trackId);
    return found == tracks.end() ? -1 : static_cast<int>(found - tracks.begin()) + 1;
}

Analytics::CareerTrack DescribeTrack(const std::string& trackId) {
    const int zone = GetZoneNumber(trackId), track = GetTrackNumber(trackId);
    // Progress is indexed from 0, while track numbers begin at 1. Without progress the track
    // counts as not won, with a best placement of -1.
    const auto* progress =
        zone > 0 ? UserDataManager::Get<Career>().data.GetTrackProgress(zone, track - 1) : nullptr;
    return {trackId, zone, track, progress ? progress->bestPlacement : -1, progress && progress->won};
}

bool isVersusUnlocked() {
    if (GameABTests::onboarding.version() == OnboardingVersion::NoOnboarding) return true;
    // Index 2 is the third track of zone 1. Placements count from 0, so 0 to 2 means one of the
    // first three places, and -1 that there is no result yet.
    const auto* track = UserDataManager::Get<Career>().data.GetTrackProgress(1, 2);
    return track && track->bestPlacement >= 0 && track->bestPlacement <= 2;
}

void InitZoneProgress(int zoneNumber) {
    auto& career = UserDataManager::Get<Career>();
    Career::ZoneProgress& progress = career.data.GetZoneProgress(zoneNumber);
    bool wasLastWon = true;  // the first track is open
    // Goes only as far as both lists reach. Progress saved under a track id moves to the position
    // of that track and is erased from the map, so it is taken over just once.
    for (size_t i = 0; i < GetCachedTrackIds(zoneNumber).size() && i < progress.trackProgressByIndex.size();
         ++i) {
        auto& track = progress.trackProgressByIndex[i];
        const auto old = progress.trackProgresses.find(GetCachedTrackIds(zoneNumber)[i]);
        if (old != progress.trackProgresses.end()) {
            track = old->second;
            progress.trackProgresses.erase(old);
        }
        // Only ever opens tracks: the first, those that are won and those right after a won one.
        // If only track 1 is won, track 2 opens and track 3 stays as it was.
        track.isUnlocked |= wasLastWon || track.won;
        wasLastWon = track.won;
    }
    career.Save();
}

void InitAllZoneProgress() {
    // Stops at the first zone without tracks, even if later ones have some.
    for (int zone = 1; zone <= currentMaxZoneNumber && !GetCachedTrackIds(zone).empty(); ++zone)
        InitZoneProgress(zone);
}

// --- Rewards

std::optional<Reward> GetReward(int zoneNumber, int trackNumber) {
    auto reward = CSVRewardManager::GetReward(IsBossTrack(trackNumber)
                                                  ? Format("rwd_zone{0}_boss", zoneNumber)
                                                  : Format("rwd_zone{0}_track{1}", zoneNumber, trackNumber));
    if (reward) reward->xp *= 2;  // the tables hold half of it
    return reward;
}

std::array<Reward, 3> GetBigMediumSmallRewards(int zoneNumber, int trackNumber) {
    const auto reward = GetReward(zoneNumber, trackNumber);
    if (!reward) {
        Engine::Log::Error(
            Format("Cannot find reward for zone: {0}, trackNumber:{1}", zoneNumber, trackNumber));
        return {};
    }
    // Items are left out, so they stay whole with the first place. Of 1000 soft currency the third
    // place gets 100, the second 300 and the first the remaining 600. As the first is what is left
    // over, rounding loses nothing.
    const Reward money(reward->soft, reward->hard, reward->xp);
    const Reward third = money * 0.1f, second = money * 0.3f;
    return {*reward - second - third, second, third};
}

std::vector<std::pair<int, Reward>> GetRewards(int zoneNumber, int trackNumber, int previousBestPlacement,
                                               int currentPlacement) {
    const bool isBoss = IsBossTrack(trackNumber);
    // A negative previous placement means that there is none yet, so any result is better.
    const bool isBetter = previousBestPlacement < 0 || currentPlacement < previousBestPlacement;
    if (!isBetter || (isBoss && currentPlacement != 0)) return {};
    // Pays the places from the current one up to the previous best, which was paid before. Going
    // from 2 to 0 pays places 0 and 1; a first result of 1 pays 1 and 2, and one of 4 pays
    // nothing. A boss pays only for a win, so earlier placements gave nothing and all three parts
    // are due.
    const int end = previousBestPlacement < 0 || isBoss ? 3 : std::min(previousBestPlacement, 3);
    const auto places = GetBigMediumSmallRewards(zoneNumber, trackNumber);
    std::vector<std::pair<int, Reward>> rewards;
    for (int place = currentPlacement; place < end; ++place)
        rewards.emplace_back(place, places[static_cast<size_t>(place)]);
    return rewards;
}

// Rolls the reward anew, so its items can differ from those of a separate call to GetRewards.
Reward GetReward(int zoneNumber, int trackNumber, int previousBestPlacement, int currentPlacement) {
    Reward sum;
    for (const auto& [place, reward] :
         GetRewards(zoneNumber, trackNumber, previousBestPlacement, currentPlacement))
        sum = sum + reward;
    return sum;
}

std::optional<Reward> GetChallengeReward(int zoneNumber) {
    return CSVRewardManager::GetReward(Format("rwd_zone{0}_challenges", zoneNumber));
}

}  // namespace CareerManager
