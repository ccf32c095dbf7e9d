/*
 * Keeps the best test rides and shows them in a fixed number of rows. Row i shows ride i, so
 * AddReplay, RemoveEntry and Clear each change the list first and then call Show to fill or hide
 * every row. A row only asks its list to remove it and does not touch the rides itself.
 */
#include "game/editor/HUDReplayList.h"

#include "engine/data/Type.h"
#include "game/editor/HUDEditor.h"
#include "game/foundation/RaceTimeUtil.h"

#include <algorithm>
#include <tuple>

ENGINE_TYPE(HUDReplayList, HUDReplayListEntry)

namespace {

bool IsBetter(const HUDReplayList::Ride& a, const HUDReplayList::Ride& b) {
    // The lesser tuple is better, and false comes before true, hence the negations. The last value
    // is a time or a negated distance, but the two never meet, since didFinish is compared before:
    // 31 s beats 33 s, and 80 m (-80) beats 50 m.
    const auto rank = [](const HUDReplayList::Ride& ride) {
        const Replay::Header& run = ride->replay.header;
        return std::tuple(!ride->isValidForPublishing, !ride->isWhole, !run.didFinish,
                          run.didFinish ? run.finishTime : -run.distanceTraveled);
    };
    return rank(a) < rank(b);
}

}  // namespace

void HUDReplayListEntry::SetReplay(const LevelEditor::TestRide* ride) {
    using namespace Utils::RaceTimeUtil;
    object().SetActive(ride);
    if (!ride) return;
    const Replay::Header& run = ride->replay.header;
    timeText->text =
        run.didFinish ? FormatTime(run.finishTime, defaultInvalidScoreText, defaultTimeFormat) : "DNF";
}

void HUDReplayListEntry::OnClickDelete() {
    if (object().FindInParents<HUDEditor>()->inputEnabled())
        object().FindInParents<HUDReplayList>()->RemoveEntry(*this);
}

void HUDReplayList::AddReplay(Ride ride) {
    kept.insert(std::ranges::upper_bound(kept, ride, IsBetter), std::move(ride));
    // One ride too many at most, as each call adds one. It may be the new one that goes.
    if (kept.size() > replayEntries.size()) kept.pop_back();
    Show();
}

void HUDReplayList::RemoveEntry(const HUDReplayListEntry& entry) {
    // The index of the row is that of its ride, so the entry has to be a row that shows one.
    const auto row = std::ranges::find(replayEntries, &entry, [](const auto& each) { return each.get(); });
    kept.erase(kept.begin() + (row - replayEntries.begin()));
    Show();
}

void HUDReplayList::InvalidateReplays() {
    for (const Ride& ride : kept) ride->isValidForPublishing = false;
}

void HUDReplayList::Clear() {
    kept.clear();
    Show();
}

void HUDReplayList::Show() const {
    for (size_t i = 0; i < replayEntries.size(); ++i) replayEntries[i]->SetReplay(GetReplay(i).get());
}
