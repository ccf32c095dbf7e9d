/*
 * Counts flips of the kinds asked for and has them verified before they are final. The running
 * count moves with each flip; the stored one follows on successful verification or at the finish,
 * and a crash returns to it.
 */
#include "game/missions/challenges/FlipChallenge.h"

#include "engine/data/Type.h"
#include "game/missions/challenges/ProgressText.h"

ENGINE_TYPE(FlipChallenge)

void FlipChallenge::Hear(const MissionEvent& event) {
    using enum MissionEvent::Kind;
    if (!isOpen()) return;
    LandedTrickChallenge::Hear(event);
    switch (event.kind) {
        case BackflipCompleted:
            return Count(current.AddBackflip());
        case FrontflipCompleted:
            return Count(current.AddFrontflip());
        case AirTimeCompleted:
            // A landing adds no flip, but asks for verification again.
            return Count(true);
        case Crash:
            StopVerifying();
            // With 2 of 3 flips stored, a third one lost in a crash brings the count back to 2.
            current = stored;
            currentProgress = storedProgress;
            return;
        case CrossFinishLine:
            Commit();
            stored = current;
            return;
        default:
            return;
    }
}

void FlipChallenge::Count(bool isAsked) {
    if (!isAsked) return;
    currentProgress = current.progress();
    Verify();
}

void FlipChallenge::OnVerifySuccess() {
    LandedTrickChallenge::OnVerifySuccess();
    stored = current;
}

void FlipChallenge::OnReset() {
    stored = current = nothingDone();
}

TrackChallenge::Icon FlipChallenge::icon() const {
    // Either and Both show the backflip too.
    return state == FlipCount::State::Frontflips ? Icon::Frontflip : Icon::Backflip;
}

std::string FlipChallenge::GetProgressText(float progress) const {
    return ProgressText::OfCount(progress, nothingDone().total());
}

std::vector<std::string> FlipChallenge::parameters() const {
    return {std::to_string(amount), std::to_string(amount2)};
}
