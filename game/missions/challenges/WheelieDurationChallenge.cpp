/*
 * Feeds the events of the chosen wheel into Hold and LetGo, and passes the remaining ones, crash
 * and finish included, to HeldTrickChallenge.
 */
#include "game/missions/challenges/WheelieDurationChallenge.h"

#include "engine/data/Type.h"

ENGINE_TYPE(WheelieDurationChallenge)

void WheelieDurationChallenge::Hear(const MissionEvent& event) {
    using enum MissionEvent::Kind;
    if (event.kind == (state == State::Rear ? Wheelie : Nosie)) return Hold(event.seconds);
    if (event.kind == (state == State::Rear ? WheelieCompleted : NosieCompleted)) return LetGo();
    HeldTrickChallenge::Hear(event);
}
