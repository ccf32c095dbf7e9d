/*
 * Keeps the player's daily goals and the challenges of the track he races on, and passes on to
 * them what he does. Load fills the state; NotifyDailyGoals then takes events to the goals in the
 * record, saves what must last and tells the listeners of onDailyGoalProgress. RefreshDailyGoals
 * changes the list when a day ends, and ClaimReward pays through the wallet. Challenges go another
 * way: they are reset when a race begins, hear frames and events through ForEachOpenChallenge, and
 * enter the record only in CalculateCurrentCompletedCareerTrackChallenges.
 */
#include "game/missions/MissionManager.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "engine/data/Service.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Onboarding.h"
#include "game/economy/CSVRewardManager.h"
#include "game/economy/CareerManager.h"
#include "game/economy/DesignTable.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/foundation/FileUtil.h"
#include "game/foundation/TimeUtil.h"
#include "game/missions/Missions.h"
#include "game/services/Analytics.h"
#include "game/services/GameABTests.h"

#include <algorithm>

using Engine::DateTime;
using ZarvoNet::Qrux::Wallet;
using ZarvoNet::Qrux::UserData::Missions;
using ZarvoNet::Qrux::UserData::Onboarding;
using ZarvoNet::Qrux::UserData::PlayerProgression;

namespace MissionManager {
namespace {

constexpr const char* unseenGoalsKey = "hasUnseenDailyGoalsProgress";

struct State {
    std::vector<DailyGoalBlueprint> blueprints;
    CareerChallenges challenges;
    // Points into challenges above, so the two must be replaced together, as Load does: its new
    // state comes with null here.
    const CareerChallenges::Track* currentTrack = nullptr;
    float timeSinceRespawn = 0;  ///< of the racer, seconds
    bool isCrashing = false;
};
Engine::PerRun<State> state;
Engine::PerRun<Engine::Event<const DailyGoal&>> onProgress;

Missions& record() {
    return UserDataManager::Get<Missions>().data;
}

void Save() {
    UserDataManager::Get<Missions>().Save();
}

DailyGoalBlueprint ReadGoal(CSVReaderStreamingAssets& line) {
    DailyGoalBlueprint goal;
    // A range gives both bounds, a single number is taken for both. A bad line throws, which ends
    // Load before it has touched the state in use.
    if (line.At("Levels").IsRangeInt()) {
        const glm::ivec2 levels = line.GetNextRangeInt();
        goal.minLevel = levels.x;
        goal.maxLevel = levels.y;
    } else {
        goal.minLevel = goal.maxLevel = line.GetNextInt(0);
    }
    goal.triggerType = line.At("Type").GetNextString();
    if (!DailyGoal::FindType(goal.triggerType))
        throw Engine::FormatError("Unknown Daily Goal type \"" + goal.triggerType + '"');
    goal.triggerAmount = line.At("Amount").GetNextInt(0);
    if (goal.triggerAmount < 1) throw Engine::FormatError("A goal wants an amount");
    goal.rewardId = line.At("Reward").GetNextString();
    goal.nameLocalizationKey = line.At("Name").GetNextLocalizationKey();
    goal.descriptionLocalizationKey = line.At("Description").GetNextLocalizationKey();
    goal.deeplink = line.At("Leads to").GetNextString();
    return goal;
}

// --- Daily goals

// How many goals came on the day of one, and how many of them are done, without itself.
std::pair<int, int> CountOthers(const DailyGoal& goal) {
    int all = 0, done = 0;
    for (const DailyGoal& other : record().dailyGoals) {
        // The goal is told from the others by its address, so it must be the element in the
        // record; a copy would count itself.
        if (&other == &goal || other.receivedTime.ToUtc().date() != goal.receivedTime.ToUtc().date())
            continue;
        ++all;
        done += other.isCompleted;
    }
    return {all, done};
}

void CountGoals() {
    for (DailyGoal& goal : record().dailyGoals) {
        const auto* type = DailyGoal::FindType(goal.type);
        if (!type || !type->isAboutOtherGoals || goal.isCompleted) continue;
        const auto [all, done] = CountOthers(goal);
        // A day of four goals, one of them about the others, gives it an amount of 3, and 2 stored
        // once two are done. Alone on its day it still gets an amount of 1, with 0 done. Completed
        // ones were skipped above, so their amount stays as it was.
        goal.amount = std::max(all, 1);
        goal.SetStored(static_cast<float>(done));
    }
}

// Also when the clock was ahead.
bool IsOutdated(const DateTime& receivedTime, const DateTime& now) {
    const Engine::TimeSpan left = GetUniversalDailyGoalExpireTime(receivedTime) - now;
    // With a reset at 08:00, goals received on Monday at 09:00 end on Tuesday at 08:00. On Tuesday
    // at 09:00 an hour less than nothing is left, so they are outdated. If the time now is Sunday
    // 07:00, 49 hours are left, more than a day can hold, so the goals were received by a clock
    // that was ahead.
    return left < Engine::TimeSpan() || left > Engine::TimeSpan::Days(1);
}

// Who rides on past the hour of the reset, or comes back to a game that ran overnight, works on the new
// goals.
void RenewDailyGoals() {
    if (Utils::TimeUtil::hasServerTime() &&
        IsOutdated(record().receivedDailyMissionsTime, Utils::TimeUtil::serverTime()))
        RefreshDailyGoals();
}

void NotifyDailyGoals(const MissionEvent& event) {
    // Has to come before the snapshot, as a refresh may add and remove goals, and what follows
    // matches before and after by index.
    RenewDailyGoals();
    struct Before {
        float stored, current;  // progress
        bool isCompleted;
    };
    std::vector<Before> before;
    for (const DailyGoal& goal : record().dailyGoals)
        before.push_back({goal.storedProgress(), goal.currentProgress(), goal.isCompleted});

    for (DailyGoal& goal : record().dailyGoals) goal.Hear(event);
    // After all goals have heard the event, so that one completed by it counts at once for the
    // goals about other goals.
    CountGoals();

    bool hasToSave = false;
    for (size_t i = 0; i < before.size(); ++i) {
        const DailyGoal& goal = record().dailyGoals[i];
        // Progress that only the race under way holds does not count here; otherwise a trick, told
        // in every frame, would save in every frame.
        hasToSave |= goal.storedProgress() != before[i].stored || goal.isCompleted != before[i].isCompleted;
        // Unequal, not greater: listeners also hear when a goal falls back. They must not add or
        // remove goals, as the loop goes on with its index and its reference into the list.
        if (goal.currentProgress() != before[i].current || goal.isCompleted != before[i].isCompleted)
            (*onProgress)(goal);
        // Only the step from open to completed passes, so the flag and the analytics get each
        // completion once.
        if (!goal.isCompleted || before[i].isCompleted) continue;
        SetDailyGoalProgressFlag(true);
        Analytics::DailyGoalComplete(goal.kind(), goal.amount, static_cast<int>(i) + 1);
    }
    if (hasToSave) Save();
}

bool IsDisabled(std::string_view typeName) {
    // A type that this game does not know counts as disabled, so such goals are neither given nor
    // kept.
    const auto* type = DailyGoal::FindType(typeName);
    return !type || (type->needsVersus && !CareerManager::isVersusUnlocked());
}

// Another device may have claimed it.
std::string ClaimOf(const DailyGoal& goal) {
    // Made from the end of the goal's day and not from the time it was received. With a reset at
    // 08:00, one device may get the goal at 09:00 and another at 15:00, and both make the same
    // claim. The same goal on the next day makes a new one. Another format would no longer match
    // claims that were already made.
    return "daily_goal_" + goal.id + '_' +
           GetUniversalDailyGoalExpireTime(goal.receivedTime).ToText("yyyyMMdd");
}

void RemoveExpiredDailyGoals(const DateTime& now) {
    // Before anything is removed, as a goal claimed elsewhere must not go on waiting for its claim
    // below.
    for (DailyGoal& goal : record().dailyGoals)
        goal.hasClaimedReward |= Engine::Service<Wallet>().WasDone(ClaimOf(goal));
    if (!areGoalsExplained()) return;
    std::erase_if(record().dailyGoals, [&](const DailyGoal& goal) {
        // A completed goal outlives its day until it is paid, but not the loss of its line in the
        // table or of its type.
        const bool waitsForClaim = goal.isCompleted && !goal.hasClaimedReward;
        return !FindBlueprint(goal) || IsDisabled(goal.type) ||
               (IsOutdated(goal.receivedTime, now) && !waitsForClaim);
    });
}

void AddDailyGoals(const DateTime& now) {
    auto& goals = record().dailyGoals;
    const bool isNewPlayer = !areGoalsExplained();
    const int level = UserDataManager::Get<PlayerProgression>().data.level;
    // A newcomer who has his first goals keeps just these; only the time below moves on.
    if (!isNewPlayer || goals.empty())
        for (const DailyGoalBlueprint& blueprint : dailyGoalsBlueprints()) {
            const bool isForPlayer = isNewPlayer ? blueprint.isTutorialGoal()
                                                 : blueprint.minLevel <= level && level <= blueprint.maxLevel;
            if (isForPlayer && !IsDisabled(blueprint.triggerType)) goals.push_back(blueprint.Create(now));
        }
    record().receivedDailyMissionsTime = now;
}

// --- Track challenges

template <class Function>
void ForEachOpenChallenge(Function function) {
    // Slots may be empty. Open means not yet in the record: a challenge fulfilled in this race
    // still takes part until the race is evaluated.
    for (const auto& challenge : currentTrack().challenges)
        if (challenge && !IsCompleted(*challenge)) function(*challenge);
}

}  // namespace

Engine::Promise<> Load(Engine::Component& listener) {
    // Filled apart and moved in at the very end, so a load that fails or still waits leaves the
    // former state whole.
    State all;
    const auto json = Utils::FileUtil::LoadStreamingAsset(listener, "Challenges.json");
    std::vector<DesignTable> tables{
        {"Daily Goals Import Sheet - Goals.csv", 10, 1,
         [&](CSVReaderStreamingAssets& line) { all.blueprints.push_back(ReadGoal(line)); }}};
    co_await DesignTable::Read(listener, std::move(tables));
    const std::string text = co_await json;
    try {
        all.challenges = CareerChallenges::Parse(text);
    } catch (const std::exception& error) {
        throw Engine::FormatError(std::string("Challenges.json: ") + error.what());
    }
    // Load may run again, and a second handler would count each box twice.
    static Engine::Once isFirstTime;
    if (isFirstTime())
        LootBoxManager::onPartBoxOpened().Add(
            [] { NotifyDailyGoals({.kind = MissionEvent::Kind::PartBoxOpened}); });
    *state = std::move(all);
}

// --- What happens

void OnWinCareerRace() {
    NotifyDailyGoals({.kind = MissionEvent::Kind::CareerRaceWon});
}

void OnWinVersusRace() {
    NotifyDailyGoals({.kind = MissionEvent::Kind::VersusRaceWon});
}

void OnJamSessionCompleted() {
    NotifyDailyGoals({.kind = MissionEvent::Kind::JamSessionCompleted});
}

void BeforeTrickDetection(const TrackChallenge::Frame& frame) {
    // Kept for OnRaceEvent, which judges jumps by it; so this has to run before the events of the
    // same frame are told.
    state->isCrashing = frame.isCrashing;
    state->timeSinceRespawn = frame.timeSinceRespawn;
    ForEachOpenChallenge([&](TrackChallenge& challenge) { challenge.BeforeTrickDetection(frame); });
}

void AfterTrickDetection(const TrackChallenge::Frame& frame) {
    ForEachOpenChallenge([&](TrackChallenge& challenge) { challenge.AfterTrickDetection(frame); });
}

void OnRaceEvent(const MissionEvent& event) {
    // A jump into a crash, or from where the bike was put down, is no feat.
    constexpr float respawnDuration = 0.5f;  // seconds
    // Time since the respawn less the time in the air tells when the jump began. 2.3 s after a
    // respawn, a jump of 2 s began at 0.3 s and is left out; at 2.6 s it began at 0.6 s and
    // counts, unless he is crashing. Only the daily goals are spared it: the challenges hear the
    // event in any case.
    const bool isNoJump = event.kind == MissionEvent::Kind::AirTimeCompleted &&
                          (state->isCrashing || state->timeSinceRespawn - event.seconds < respawnDuration);
    if (!isNoJump) NotifyDailyGoals(event);
    ForEachOpenChallenge([&](TrackChallenge& challenge) { challenge.Hear(event); });
}

// --- Daily goals

const std::vector<DailyGoalBlueprint>& dailyGoalsBlueprints() {
    return state->blueprints;
}

bool areGoalsExplained() {
    return GameABTests::onboarding.version() == OnboardingVersion::NoOnboarding ||
           UserDataManager::Get<Onboarding>().data.career.hasExplainedDailyGoalsMainMenuRace;
}

const DailyGoalBlueprint* FindBlueprint(const DailyGoal& goal) {
    // The result points into the state, so it must not be kept over another Load.
    const auto found = std::ranges::find(state->blueprints, goal.id, &DailyGoalBlueprint::missionId);
    return found == state->blueprints.end() ? nullptr : &*found;
}

DateTime GetUniversalDailyGoalExpireTime(const DateTime& receivedTime) {
    const DateTime time = receivedTime.ToUtc();
    const DateTime reset = time.date() + GameABTests::dailyGoals.resetTimeOfDay.Get();
    // With a reset at 08:00, what came at 07:30 ends half an hour later, and what came at 08:00
    // sharp ends on the next day. So the end always lies after the receipt and at most a day off,
    // which IsOutdated relies on.
    return reset > time ? reset : reset + Engine::TimeSpan::Days(1);
}

void RefreshDailyGoals() {
    const bool hasTime = Utils::TimeUtil::hasServerTime();
    // A newcomer's first goals stay until they are explained, so the device's clock will do for them.
    if ((!hasTime && areGoalsExplained()) || state->blueprints.empty()) return;
    const DateTime now =
        hasTime ? Utils::TimeUtil::serverTime() : Engine::Application::Current().clock.utcNow();
    // The order matters: removing may empty the list, which calls for new goals even within the
    // same day, and counting needs the final list.
    RemoveExpiredDailyGoals(now);
    if (record().dailyGoals.empty() || IsOutdated(record().receivedDailyMissionsTime, now))
        AddDailyGoals(now);
    CountGoals();
    // Takes the present progress as told. DailyGoalToast compares with these two values, and would
    // otherwise fill its bars from an older state.
    for (DailyGoal& goal : record().dailyGoals) {
        goal.shownStored = goal.storedProgress();
        goal.shownCurrent = std::max(goal.currentProgress(), goal.shownStored);
    }
    Save();
}

std::optional<Reward> ClaimReward(const DailyGoal::Key& key) {
    DailyGoal* const goal = record().Find(key);
    if (!goal || !goal->isCompleted || goal->hasClaimedReward) return std::nullopt;
    const DailyGoalBlueprint* blueprint = FindBlueprint(*goal);
    const auto reward = blueprint ? CSVRewardManager::GetReward(blueprint->rewardId) : std::nullopt;
    // Leaves before the goal is marked, so that it can still be claimed when the reward is known.
    if (!reward) {
        Engine::Log::Error("Nobody knows the reward of daily goal " + goal->id);
        return std::nullopt;
    }
    goal->hasClaimedReward = true;
    Analytics::DailyGoalClaimed(goal->kind(), goal->amount,
                                static_cast<int>(goal - record().dailyGoals.data()) + 1);
    Wallet& wallet = Engine::Service<Wallet>();
    // The wallet pays only if this claim was not made before. If it was, the goal still ends up
    // marked as claimed, but the caller gets none and has nothing to show.
    const bool isFirst =
        wallet.Once(ClaimOf(*goal), [&] { wallet.EarnReward(*reward, blueprint->rewardId); });
    // The wallet goes first: a record that says claimed, without the payment on disk, would cost
    // the player his reward.
    wallet.Save();
    Save();
    wallet.Synchronize();
    return isFirst ? reward : std::nullopt;
}

Engine::Event<const DailyGoal&>& onDailyGoalProgress() {
    return *onProgress;
}

bool hasUnseenDailyGoalProgress() {
    return Engine::Application::Current().preferences.GetInt(unseenGoalsKey);
}

// A race does not wait for the disk.
void SetDailyGoalProgressFlag(bool isUnseen) {
    Engine::Preferences& preferences = Engine::Application::Current().preferences;
    preferences.SetInt(unseenGoalsKey, isUnseen);
    if (Engine::Service<ZarvoNet::GlobalSettings>().isSyncingAllowed()) preferences.Save();
}

// --- Track challenges

const CareerChallenges& careerChallenges() {
    return state->challenges;
}

bool IsCompleted(const TrackChallenge& challenge) {
    // Asks the record, which holds for good, and not the isCompleted of the challenge, which
    // belongs to the race.
    const auto& completed = record().completedTrackChallenges;
    return std::ranges::find(completed, challenge.id) != completed.end();
}

int CountCompletedChallenges(int zone, int track) {
    const auto* found = state->challenges.GetTrack(zone, track);
    if (!found) return 0;
    return static_cast<int>(std::ranges::count_if(
        found->challenges, [](const auto& challenge) { return challenge && IsCompleted(*challenge); }));
}

const CareerChallenges::Track& currentTrack() {
    // Stands in for a missing track, so that callers can loop over its challenges without asking
    // for null.
    static const CareerChallenges::Track none;
    return state->currentTrack ? *state->currentTrack : none;
}

void InitializeCurrentCareerTrackChallenges(std::string_view trackId) {
    state->currentTrack = state->challenges.GetTrack(CareerManager::GetZoneNumber(trackId),
                                                     CareerManager::GetTrackNumber(trackId));
    // The challenges live on in the state from race to race, so what they counted before has to
    // go, also on a restart.
    for (const auto& challenge : currentTrack().challenges)
        if (challenge) challenge->Reset();
}

std::vector<const TrackChallenge*> CalculateCurrentCompletedCareerTrackChallenges() {
    std::vector<const TrackChallenge*> completed;
    ForEachOpenChallenge([&](const TrackChallenge& challenge) {
        if (!challenge.isCompleted) return;
        // Once entered, a challenge is no longer open, so a second call returns nothing more and
        // it is not paid twice.
        record().completedTrackChallenges.push_back(challenge.id);
        completed.push_back(&challenge);
        Analytics::CareerCompleteChallenge(challenge.id);
    });
    return completed;
}

}  // namespace MissionManager
