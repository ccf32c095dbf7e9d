#pragma once

#include "engine/core/Event.h"
#include "engine/core/Promise.h"
#include "game/economy/Reward.h"
#include "game/missions/CareerChallenges.h"
#include "game/missions/DailyGoalBlueprint.h"

#include <optional>

/// The player's daily goals, and the challenges of the career track that he races on. Whatever he does that
/// counts for them is told here.
namespace MissionManager {

/// Reads the goals and the challenges that there are.
Engine::Promise<> Load(Engine::Component& listener);

// --- What happens

// Outside of races, in every kind of game.
void OnWinCareerRace();
void OnWinVersusRace();
void OnJamSessionCompleted();

// In career races. Others change neither goals nor challenges, so they tell nothing.
void BeforeTrickDetection(const TrackChallenge::Frame& frame);
void AfterTrickDetection(const TrackChallenge::Frame& frame);
void OnRaceEvent(const MissionEvent& event);

// --- Daily goals

const std::vector<DailyGoalBlueprint>& dailyGoalsBlueprints();
/// The table's line for a goal; none when a later version has left it out.
const DailyGoalBlueprint* FindBlueprint(const DailyGoal& goal);
/// Whether the player knows what they are: the tutorial explains them after the first races, or he has
/// skipped it. Until then the first ones stay.
bool areGoalsExplained();
/// Takes away the goals whose day is over, and brings new ones. Nothing happens before the server's time is
/// known.
void RefreshDailyGoals();
/// When goals that came at this time end, in UTC.
Engine::DateTime GetUniversalDailyGoalExpireTime(const Engine::DateTime& receivedTime);
/// Pays for a completed goal, once. None when there is nothing to pay.
std::optional<Reward> ClaimReward(const DailyGoal::Key& key);
/// A goal has come closer or was reached.
Engine::Event<const DailyGoal&>& onDailyGoalProgress();
/// Whether a goal was completed since the player last looked at his goals.
bool hasUnseenDailyGoalProgress();
void SetDailyGoalProgressFlag(bool isUnseen);

// --- Track challenges

/// None before Load.
const CareerChallenges& careerChallenges();
bool IsCompleted(const TrackChallenge& challenge);
/// Of a track in the career.
int CountCompletedChallenges(int zone, int track);
/// The track that the player races on; without challenges when it is none of the career.
const CareerChallenges::Track& currentTrack();
/// Begins a race, or begins it again.
void InitializeCurrentCareerTrackChallenges(std::string_view trackId);
/// Enters into the record what the player has completed for the first time in the race that he has won, and
/// returns it. The caller pays for it and saves the record.
std::vector<const TrackChallenge*> CalculateCurrentCompletedCareerTrackChallenges();

}  // namespace MissionManager
