/*
 * Checks flips against a list of jumps, each entry with its kind and number. Count takes a flip at
 * a time and Land closes the jump, deciding whether the row goes on; both end in CheckProgress,
 * which asks for verification once all flips are done. A crash starts the whole list again.
 */
#include "game/missions/challenges/FlipsInARowChallenge.h"

#include "engine/data/Type.h"
#include "game/missions/challenges/ProgressText.h"

#include <algorithm>
#include <numeric>

ENGINE_TYPE(FlipsInARowChallenge)

int FlipsInARowChallenge::totalFlipsRequired() const {
    return std::accumulate(flips.begin(), flips.end(), 0,
                           [](int sum, const FlipInfo& flip) { return sum + flip.flipsRequiredInOneJump; });
}

const FlipsInARowChallenge::FlipInfo& FlipsInARowChallenge::currentFlip() const {
    // The index can run past the end after the last jump, so it is held at the last entry. The
    // list must not be empty.
    return flips[std::min(flipIndex, flips.size() - 1)];
}

void FlipsInARowChallenge::Hear(const MissionEvent& event) {
    using enum MissionEvent::Kind;
    if (!isOpen()) return;
    LandedTrickChallenge::Hear(event);
    switch (event.kind) {
        case AirTimeCompleted:
            return Land(event.seconds);
        case BackflipCompleted:
            return Count(FlipType::Back);
        case FrontflipCompleted:
            return Count(FlipType::Front);
        case Crash:
            return Reset();
        case CrossFinishLine:
            return Commit();
        default:
            return;
    }
}

void FlipsInARowChallenge::Count(FlipType type) {
    if (finishedAllFlips()) return;
    if (currentRequiredFlipsThisJump == 0)
        currentRequiredFlipsThisJump = currentFlip().flipsRequiredInOneJump;
    if (currentFlip().flipType != type && currentFlip().flipType != FlipType::Any) {
        // Nothing has been counted yet, so there is no row to break. This also ends the recursion
        // below when the flip does not fit the first entry either.
        if (totalFlipsCompleted == 0) return;
        Reset();
        return Count(type);  // it may be the first one of a new row
    }
    if (currentFlipCountThisJump == currentRequiredFlipsThisJump) {
        ++flipIndex;
        // Flips beyond one entry count towards the next within the same jump, so the requirement
        // is cumulative: after entries of 2 and 3 backflips it goes from 2 to 5, and the third
        // flip is counted under the second entry.
        currentRequiredFlipsThisJump = currentFlipCountThisJump + currentFlip().flipsRequiredInOneJump;
        return Count(type);  // against the next jump's flips
    }
    ++currentFlipCountThisJump;
    ++totalFlipsCompleted;
    CheckProgress();
}

void FlipsInARowChallenge::Land(float airTime) {
    constexpr float realJump = 0.5f;  // seconds
    // Jumps before the first counted flip cannot break the row.
    if (totalFlipsCompleted > 0) {
        const bool isJumpDone =
            currentFlipCountThisJump > 0 && currentFlipCountThisJump == currentRequiredFlipsThisJump;
        if (finishedAllFlips() || airTime <= realJump || isJumpDone)
            ++flipIndex;
        else
            Reset();
    }
    // Zero makes the next flip read its requirement from the entry that is current by then.
    currentFlipCountThisJump = currentRequiredFlipsThisJump = 0;
    CheckProgress();
}

void FlipsInARowChallenge::CheckProgress() {
    const int total = totalFlipsRequired();
    currentProgress = static_cast<float>(std::min(totalFlipsCompleted, total)) / static_cast<float>(total);
    // Reached at the last flip and again on landing, so verification can be asked for more than
    // once.
    if (finishedAllFlips()) Verify();
}

void FlipsInARowChallenge::OnReset() {
    totalFlipsCompleted = 0;
    flipIndex = 0;
    currentFlipCountThisJump = currentRequiredFlipsThisJump = 0;
}

TrackChallenge::Icon FlipsInARowChallenge::icon() const {
    const bool hasBackflip = std::ranges::find(flips, FlipType::Back, &FlipInfo::flipType) != flips.end();
    // A list with no backflip entry, even one of Any alone, shows the frontflip.
    return hasBackflip ? Icon::Backflip : Icon::Frontflip;
}

std::string FlipsInARowChallenge::GetProgressText(float progress) const {
    return ProgressText::OfCount(progress, totalFlipsRequired());
}
