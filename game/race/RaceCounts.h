#pragma once

class Player;
struct LevelData;

/// What races add to the player's statistics, and to the attempts that a track's builder sees.
namespace RaceCounts {

/// The player goes back to the gate. What he has ridden counts, wherever he was.
void OnRestart(const Player& player);
void OnFinish(const Player& player);
/// Nobody races on the level any more. What the player has ridden without reaching the finish counts; none
/// when he only looked on.
void OnLeave(const Player* player, const LevelData& level);
/// Keeps the attempts that are not kept yet.
void Save();

}  // namespace RaceCounts
