#pragma once

#include "engine/core/Event.h"
#include "engine/core/Promise.h"
#include "engine/data/OrderedMap.h"
#include "game/economy/LootBox.h"
#include "game/economy/RewardResult.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// The kinds of gear bags, which one a player gets, and what happens to it then. He holds two at most: a new
/// one that waits for his decision, and one that is opening.
namespace LootBoxManager {

/// The highest tier of the bags that versus gives.
inline constexpr int maxTier = 6;
/// The lowest tier of those that the store gives away.
inline constexpr int minFreeTier = 2;

/// As the design tables write it, in any case; Common for anything else.
BoxRarity GetBoxRarityEnum(std::string_view text);

/// Reads the tables of bags and of what is in them.
Engine::Promise<> Load(Engine::Component& listener);
/// What is wrong in the tables: chances that do not add up to 100, and bags that are named but not there.
std::vector<std::string> ErrorCheck();

/// By their keys.
const Engine::OrderedMap<std::string, LootBox>& allLootBoxes();

// --- Choosing bags. These only return a copy; ReceiveTemporaryLootBox gives it to the player. None when the
// tables have no such bag, which is logged.

/// The tier of the bags that this player gets.
int GetLootboxTier();
/// Chooses the bag for a win in versus, and reports it. The first wins bring bags of their own.
std::optional<LootBox> ReceiveNewVersusLootBox(int tier);
/// Looks a bag up by its key.
std::optional<LootBox> ReceiveNewSpecificLootBox(std::string_view key);
/// Chooses one that the store gives away.
std::optional<LootBox> GetRandomFreeLootBox();

// --- The player's bags. What changes them also saves them.

/// Gives the player a bag: it becomes the new one, and one that still waits comes after it. Nothing happens
/// when he has it already.
void ReceiveTemporaryLootBox(const LootBox& box);
/// Begins to open the new bag. Nothing happens before the server's time is known.
void AssignTemporaryLootBox();
/// Takes the new bag apart, so that the other one opens sooner.
void DismantleTemporaryBox();
void DiscardTemporaryLootBox();
void DiscardCurrentLootBox();
/// Brings the bags up to date. Call it before they are shown.
void UpdateBoxes();

/// Until the bag opens: zero or less when it is ready, the longest time there is without one or without the
/// server's time.
Engine::TimeSpan GetCurrentBoxTimeLeft();
bool isCurrentBoxReadyToOpen();
/// What it costs to have the bag's contents now, in hard currency.
int GetInstantOpenLootBoxCost(const LootBox& box);

/// Pays for a bag and gives its contents to the player. None when there is no such bag, when he cannot afford
/// it, when its time is not known yet, or when nobody knows what is in it; then nothing has changed.
std::optional<RewardResult> OpenCurrentBox();
std::optional<RewardResult> OpenTemporaryBox();
/// After each bag that the player has opened.
Engine::Event<>& onPartBoxOpened();

}  // namespace LootBoxManager
