/*
 * Writes a racer's state into texts and a bar. Follow sends time, lap and progress through the
 * setters, while the place comes separately through SetPosition. The setters of texts return early
 * when their values equal the cached ones.
 */
#include "game/race/HUDStrip.h"

#include "engine/data/Format.h"
#include "game/foundation/RaceTimeUtil.h"
#include "game/levels/Level.h"
#include "game/race/Player.h"

#include <algorithm>

using namespace Engine;

void HUDStrip::Follow(const Player& player) {
    const LevelData& data = player.level->levelData();
    const int laps = data.trackData.laps;
    SetTime(player.raceTime);
    // A restarted racer has -1 completed laps, which would read as lap 0, and after 3 of 3 it
    // would read 4; the clamp shows 1 and 3.
    SetLap(std::clamp(player.numCompletedLaps + 1, 1, laps), laps);
    SetProgress(player.distanceTraveled() / data.finishLinePosition());
}

void HUDStrip::SetPosition(int position, int total) {
    if (position == cachedPosition && total == cachedTotal) return;
    cachedPosition = position;
    cachedTotal = total;
    positionPlate->SetActive(total > 1);
    positionLabel->text = Format("{0}<size=46>/{1}</size>", position, total);
}

void HUDStrip::SetTime(float seconds) {
    if (seconds == cachedTime) return;
    cachedTime = seconds;
    Utils::RaceTimeUtil::FormatTimeFast(seconds, clock);
    // Drops one leading zero, so 01:23 reads 1:23.
    timeLabel->text.assign(clock, clock.starts_with('0') ? 1 : 0);
}

void HUDStrip::SetLap(int current, int amount) {
    if (current == cachedLap && amount == cachedLaps) return;
    cachedLap = current;
    cachedLaps = amount;
    lapLabel->SetParameter("LAP", std::to_string(current));
    lapLabel->SetParameter("LAPS", std::to_string(amount));
}

void HUDStrip::SetProgress(float share) {
    progress->value = share;
}
