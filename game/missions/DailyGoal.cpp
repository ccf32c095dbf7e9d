#include "game/missions/DailyGoal.h"

#include "engine/data/Format.h"

#include <algorithm>
#include <cmath>

namespace {

using enum MissionEvent::Kind;

constexpr DailyGoal::Type types[] = {
    {.name = "Career Wins", .event = CareerRaceWon},
    {.name = "Versus Wins", .event = VersusRaceWon, .needsVersus = true},
    {.name = "Boxes Opened", .event = PartBoxOpened, .needsVersus = true},
    {.name = "Jams Played", .event = JamSessionCompleted, .needsVersus = true},
    {.name = "Complete All Goals", .event = OtherMissionCompleted, .isAboutOtherGoals = true},
    {.name = "Airtime", .event = AirTimeCompleted, .isDuration = true, .isKeptByWinning = true},
    {.name = "Wheelie", .event = WheelieCompleted, .isDuration = true, .isKeptByWinning = true},
    {.name = "Stoppies", .event = NosieCompleted, .isDuration = true, .isKeptByWinning = true},
    {.name = "Backflips Done", .event = BackflipCompleted, .isKeptByWinning = true},
    {.name = "Frontflips Done", .event = FrontflipCompleted, .isKeptByWinning = true},
};

}  // namespace

const DailyGoal::Type* DailyGoal::FindType(std::string_view name) {
    const auto* found = std::ranges::find(types, name, &Type::name);
    return found == std::end(types) ? nullptr : found;
}

std::string DailyGoal::progressText() const {
    return Engine::Format("{0}/{1}", static_cast<int>(std::floor(stored)), amount);
}

void DailyGoal::Hear(const MissionEvent& event) {
    const Type* rules = FindType(type);
    if (isCompleted || !rules || rules->isAboutOtherGoals) return;
    if (event.kind == rules->event) {
        current = std::min(current + (rules->isDuration ? event.seconds : 1), static_cast<float>(amount));
        if (!rules->isKeptByWinning) SetStored(current);
    } else if (event.kind == FinishRace && event.didPlayerWin) {
        SetStored(current);
    } else if (event.kind == FinishRace || event.kind == AbortCurrentRace) {
        current = stored;
    }
}

void DailyGoal::SetStored(float done) {
    stored = current = std::min(std::max(done, stored), static_cast<float>(amount));
    isCompleted |= stored >= static_cast<float>(amount);
}

void DailyGoal::OnRead() {
    amount = std::max(amount, 1);
    SetStored(0);
    shownCurrent = shownStored = storedProgress();
}
