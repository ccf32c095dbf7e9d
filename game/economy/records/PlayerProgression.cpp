/*
 * Turns experience into levels and back by a curve that is read from a table. The curve holds what
 * the first level takes and a multiplier for each range of levels, and CalculateMaxXpForLevel
 * compounds these from level 1 upwards. AddXp climbs level by level and reports to onProgress,
 * while totalXp and SetTotalXp convert between one sum and a level with its rest. The table has to
 * be loaded before the results mean anything.
 */
#include "game/economy/records/PlayerProgression.h"

#include "engine/core/PerRun.h"
#include "engine/data/FormatError.h"
#include "game/backend/UserDataManager.h"
#include "game/foundation/CSVReaderStreamingAssets.h"
#include "game/foundation/MathUtil.h"

#include <algorithm>

namespace ZarvoNet::Qrux::UserData {

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<PlayerProgression>();

namespace {

struct LevelRange {
    int first = 0;
    int last = 0;
    float multiplier = 0;  // from what one level takes to what the next one does
    int experienceTarget = 0;

    bool IsInRange(int level) const { return first <= level && level <= last; }
};

struct Curve {
    int firstLevelXp = 100;
    std::vector<LevelRange> ranges;

    const LevelRange* Find(int level) const {
        const auto found =
            std::ranges::find_if(ranges, [&](const auto& range) { return range.IsInRange(level); });
        return found == ranges.end() ? nullptr : &*found;
    }
};

Engine::PerRun<Curve> curve;

float GetMultiplier(int level) {
    if (const LevelRange* range = curve->Find(level)) return range->multiplier;
    // The last level may be absent from the table without an error, but it gets the same fallback.
    if (level != PlayerProgression::maxLevel) Engine::Log::Error("Could not find level range in csv file");
    return 1.1f;
}

}  // namespace

Engine::Promise<> PlayerProgression::LoadPlayerExperienceProgression(Engine::Component& listener) {
    CSVReaderStreamingAssets table("Player Experience Progression.csv", 3);
    // The lines go into a local curve, so a table that fails halfway leaves the shared one as it
    // was.
    Curve loaded;
    co_await table.LoadFile(listener, [&] {
        table.ReadNextLine();
        loaded.firstLevelXp = table.GetNextInt(0);
        while (table.ReadNextLine()) {
            const auto levels = table.GetNextRangeInt();
            LevelRange range{.first = levels.x, .last = levels.y};
            range.multiplier = table.GetNextFloat(0);
            range.experienceTarget = table.GetNextInt(0);
            // Both ends are looked up among the ranges read so far: after 1 to 10, a range from 10
            // to 20 is refused.
            if (loaded.Find(range.first) || loaded.Find(range.last))
                throw Engine::FormatError("There are two lines for the same level");
            loaded.ranges.push_back(range);
        }
    });
    *curve = std::move(loaded);
}

// Each step starts from the rounded result of the one before, and uses the multiplier of the level
// it enters. With 100 for the first level and 1.1 throughout, level 2 takes 110 and level 3 takes
// 120, rounded from 121.
int64_t PlayerProgression::CalculateMaxXpForLevel(int level) {
    int64_t xp = curve->firstLevelXp;
    for (int next = 2; next <= level; ++next)
        xp = Utils::MathUtil::RoundToClosestMultipleOf(GetMultiplier(next) * static_cast<float>(xp), 5);
    return xp;
}

int PlayerProgression::GetExperienceTargetForLevel(int level) {
    if (const LevelRange* range = curve->Find(level)) return range->experienceTarget;
    Engine::Log::Error("Cannot find experience target for level " + std::to_string(level));
    return 100;
}

float PlayerProgression::ShareOfLevel(int64_t xp, int level) {
    const int64_t all = CalculateMaxXpForLevel(level);
    return all > 0 ? std::clamp(static_cast<float>(xp) / static_cast<float>(all), 0.0f, 1.0f) : 0;
}

Engine::Event<const PlayerProgression::ProgressionResult&>& PlayerProgression::onProgress() {
    static Engine::PerRun<Engine::Event<const ProgressionResult&>> event;
    return *event;
}

void PlayerProgression::OnLoad() {
    level = std::clamp(level, 1, maxLevel);
    currentXp = std::max<int64_t>(currentXp, 0);
}

PlayerProgression::ProgressionResult PlayerProgression::AddXp(int64_t xp) {
    ProgressionResult result{.levelBefore = level, .levelXpBefore = currentXp};
    int64_t left = xp;
    // From level 1 with 90 of 100, a gain of 130 uses 10 to reach level 2, then 110 to reach level
    // 3, and leaves 10 there. An amount that fits exactly moves on to the next level with 0.
    while (level < maxLevel && left > 0) {
        const int64_t needed = xpLeftForNextLevel();
        if (left < needed) {
            currentXp += std::exchange(left, 0);
        } else {
            left -= needed;
            currentXp = 0;
            ++level;
        }
    }
    result.levelAfter = level;
    result.levelXpAfter = currentXp;
    result.levelsGained = result.levelAfter - result.levelBefore;
    // What is left at the last level is not counted as gained.
    result.xpGained = xp - left;
    // Listeners hear of it after the fields have changed, even when nothing was gained.
    onProgress()(result);
    return result;
}

int64_t PlayerProgression::totalXp() const {
    int64_t total = currentXp;
    for (int earlier = 1; earlier < level; ++earlier) total += CalculateMaxXpForLevel(earlier);
    return total;
}

bool PlayerProgression::SetTotalXp(int64_t xp) {
    int reached = 1;
    // Takes off the cost of each level that is passed. With costs of 100, 110 and 120, a total of
    // 220 leaves 120, then 10, and stops at level 3 with 10; totalXp adds these up to 220 again.
    for (int64_t needed = 0; reached < maxLevel; ++reached, xp -= needed)
        if ((needed = CalculateMaxXpForLevel(reached)) > xp) break;
    // The last level keeps no rest, just as AddXp arrives there with 0.
    if (reached == maxLevel) xp = 0;
    const bool isOther = level != reached || currentXp != xp;
    level = reached;
    currentXp = xp;
    return isOther;
}

}  // namespace ZarvoNet::Qrux::UserData
