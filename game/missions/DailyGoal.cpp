/*
 * Counts mission events towards a daily goal by the rules of its type. Hear passes matching events
 * to Count, which adds to current and current2. Plain events are stored at once, while tricks and
 * seconds wait for the end of the race, which either stores them or sets them back. Stored amounts
 * change through SetStored, which also marks the goal as completed, and Join uses it to merge the
 * progress of another device.
 */
#include "game/missions/DailyGoal.h"

#include "engine/data/Format.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

using enum MissionEvent::Kind;
using enum DailyGoal::Unit;
using enum DailyGoal::Span;

// Without an otherEvent of its own, a type has its event there, so it listens to one kind. "Flips
// Done" adds both flips to one amount; "Both Flips Done" has isForEachEvent and so gets a separate
// amount for each.
constexpr DailyGoal::Type types[] = {
    {.name = "Career Wins", .event = CareerRaceWon},
    {.name = "Versus Wins", .event = VersusRaceWon, .needsVersus = true},
    {.name = "Boxes Opened", .event = PartBoxOpened, .needsVersus = true},
    {.name = "Jams Played", .event = JamSessionCompleted, .needsVersus = true},
    {.name = "Complete All Goals", .event = OtherMissionCompleted, .isAboutOtherGoals = true},
    {.name = "Airtime", .event = AirTimeCompleted, .counts = Seconds},
    {.name = "Wheelie", .event = WheelieCompleted, .counts = Seconds},
    {.name = "Stoppies", .event = NosieCompleted, .counts = Seconds},
    {.name = "Backflips Done", .event = BackflipCompleted, .counts = Tricks},
    {.name = "Frontflips Done", .event = FrontflipCompleted, .counts = Tricks},
    {.name = "Flips Done", .event = BackflipCompleted, .otherEvent = FrontflipCompleted, .counts = Tricks},
    {.name = "Both Flips Done",
     .event = BackflipCompleted,
     .otherEvent = FrontflipCompleted,
     .isForEachEvent = true,
     .counts = Tricks},
    {.name = "Airtime in One Race", .event = AirTimeCompleted, .counts = Seconds, .span = Race},
    {.name = "Airtime in One Jump", .event = AirTimeCompleted, .counts = Seconds, .span = Trick},
    {.name = "Wheelie in One Race", .event = WheelieCompleted, .counts = Seconds, .span = Race},
    {.name = "Wheelie in One Go", .event = WheelieCompleted, .counts = Seconds, .span = Trick},
    {.name = "Stoppies in One Race", .event = NosieCompleted, .counts = Seconds, .span = Race},
    {.name = "Stoppie in One Go", .event = NosieCompleted, .counts = Seconds, .span = Trick},
};

// What reports call the goals that listen to an event.
constexpr std::pair<MissionEvent::Kind, std::string_view> kinds[] = {
    {CareerRaceWon, "WinCareerRacesDailyGoal"},
    {VersusRaceWon, "WinVersusRacesDailyGoal"},
    {PartBoxOpened, "OpenPartBoxesDailyGoal"},
    {JamSessionCompleted, "CompleteJamSessionsDailyGoal"},
    {OtherMissionCompleted, "CompleteAllDailyGoal"},
    {AirTimeCompleted, "AirDurationDailyGoal"},
    {WheelieCompleted, "WheelieDurationDailyGoal"},
    {NosieCompleted, "WheelieDurationDailyGoal"},
    {BackflipCompleted, "FlipDailyGoal"},
    {FrontflipCompleted, "FlipDailyGoal"},
};

}  // namespace

const DailyGoal::Type* DailyGoal::FindType(std::string_view name) {
    const auto* found = std::ranges::find(types, name, &Type::name);
    return found == std::end(types) ? nullptr : found;
}

std::string_view DailyGoal::kind() const {
    const Type* rules = FindType(type);
    const auto* found =
        std::ranges::find_if(kinds, [&](const auto& kind) { return rules && kind.first == rules->event; });
    // Without a match the result is a view into this goal's own type, so it is valid only as long
    // as that string.
    return found == std::end(kinds) ? type : found->second;
}

std::string DailyGoal::progressText() const {
    // Rounded down, so that an unfinished goal does not look full: 4.9 of 5 gives "4/5".
    return Engine::Format("{0}/{1}", static_cast<int>(std::floor(stored + stored2)), total());
}

void DailyGoal::Hear(const MissionEvent& event) {
    const Type* rules = FindType(type);
    if (isCompleted || !rules || rules->isAboutOtherGoals) return;
    const bool isRaceOver = event.kind == FinishRace || event.kind == AbortCurrentRace;
    if (event.kind == rules->event || event.kind == rules->otherEvent) {
        Count(event, *rules);
        // Stored right away, so a lost or aborted race does not take plain events back.
        if (rules->counts == Events) SetStored(current, current2);
    } else if (isRaceOver) {
        // A Day goal keeps any gain from a won race. A Race or Trick goal keeps it only if the
        // full amount is reached by then.
        const bool isEnough = rules->span == Day || currentProgress() >= 1;
        if (event.kind == FinishRace && event.didPlayerWin && isEnough) SetStored(current, current2);
        // Undoes what was not stored: with 3 stored and 5 current, a lost race goes back to 3.
        // After a successful store both are equal already.
        current = stored;
        current2 = stored2;
    }
}

void DailyGoal::Count(const MissionEvent& event, const Type& rules) {
    // The second amount is used only if the goal has one; otherwise both kinds of event add to
    // current.
    const bool isOther = amount2 > 0 && event.kind != rules.event;
    const auto wanted = static_cast<float>(isOther ? amount2 : amount);
    float& done = isOther ? current2 : current;
    if (done >= wanted) return;
    done = std::min(done + (rules.counts == Seconds ? event.seconds : 1), wanted);
    // One event must bring the whole amount: if 3 seconds are wanted, an event with 2 falls back
    // to 0 and adds nothing to the next.
    if (rules.span == Trick && done < wanted) done = 0;
}

void DailyGoal::SetStored(float done, float done2) {
    // Stored progress neither falls nor passes the amount: with 2 of 3 stored, a 1 leaves 2 and a
    // 5 gives 3. current is set along with it, which drops any gain not yet stored.
    stored = current = std::min(std::max(done, stored), static_cast<float>(amount));
    stored2 = current2 = std::min(std::max(done2, stored2), static_cast<float>(amount2));
    isCompleted |= storedProgress() >= 1;
}

void DailyGoal::Join(const DailyGoal& other) {
    ZarvoNet::Shares theirs = other.shares;
    theirs.AddWhatIsNew({other.stored, other.stored2});
    shares.Join(theirs);
    SetStored(other.stored, other.stored2);
    const Type* rules = FindType(type);
    const auto sum = shares.Sum();
    // Sums over devices count only for Day goals, since one race or trick cannot be put together
    // from two devices. The other goals keep the larger amount, taken by the call above.
    if (sum.size() == 2 && rules && rules->span == Day && !rules->isAboutOtherGoals)
        SetStored(static_cast<float>(sum[0]), static_cast<float>(sum[1]));
    isCompleted |= other.isCompleted;
    hasClaimedReward |= other.hasClaimedReward;
}

void DailyGoal::OnRead() {
    // Comes first, because SetStored limits by these amounts and storedProgress divides by their
    // total, which must not be 0.
    amount = std::max(amount, 1);
    amount2 = std::max(amount2, 0);
    // A 0 takes nothing away, as the larger amount is kept. The call limits what was read, copies
    // it to current and settles isCompleted.
    SetStored(0);
    if (shares.byDevice.empty()) shares.AddWhatIsOld({stored, stored2});
    shownCurrent = shownStored = storedProgress();
}
