/*
 * Decides when a suspended sequence of waits may go on, resumes it, and frees its coroutine when
 * it finishes or is ended. Begin records the wait, isReady tests it against the clock, and Resume
 * runs the innermost coroutine up to its next wait. Resume and End both free through CleanUp,
 * which holds back while the coroutine is running, because only a suspended coroutine may be
 * destroyed.
 */
#include "engine/core/Routine.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"

namespace Engine {

void LogEscapedError(std::exception_ptr error) {
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& exception) {
        Log::Exception(exception);
    }
}

RoutineState::~RoutineState() {
    Free();
}

void RoutineState::Begin(const Wait& newWait) {
    const Clock& clock = Application::Current().clock;
    wait = newWait;
    waitFrame = clock.frame;
    if (wait.kind == Wait::Kind::Seconds) waitEnd = clock.time + wait.seconds;
    if (wait.kind == Wait::Kind::UnscaledSeconds) waitEnd = clock.unscaledTime + wait.seconds;
    isRunning = false;
}

bool RoutineState::isReady() const {
    const Clock& clock = Application::Current().clock;
    constexpr double tolerance = 1e-9;  // sums of frame times round
    if (isRunning || isOver()) return false;
    if (wait.kind == Wait::Kind::EndOfFrame) return true;
    // Apart from EndOfFrame, no wait ends in the frame in which it began: zero seconds begun in
    // frame 7 are over in frame 8 at the earliest.
    if (clock.frame == waitFrame) return false;
    switch (wait.kind) {
        case Wait::Kind::Seconds:
            return clock.time + tolerance >= waitEnd;
        case Wait::Kind::UnscaledSeconds:
            return clock.unscaledTime + tolerance >= waitEnd;
        case Wait::Kind::Condition:
            return wait.condition();
        case Wait::Kind::Promise:
            return false;
        default:
            return true;
    }
}

void RoutineState::Resume() {
    if (isOver() || endsAtNextWait) return;
    // Keeps this state alive if the resumed code drops the last other owner.
    const auto keep = shared_from_this();
    isRunning = true;
    innermost.resume();
    isRunning = false;
    CleanUp();
}

void RoutineState::End() {
    endsAtNextWait = true;
    CleanUp();
}

void RoutineState::CleanUp() {
    if (!isRunning && !isOver() && (endsAtNextWait || outermost.done())) Free();
}

void RoutineState::Free() {
    // The handle is emptied first, so isOver already holds while the coroutine's locals are
    // destroyed.
    if (const auto coroutine = std::exchange(outermost, {})) coroutine.destroy();
    wait.condition = {};
}

bool RunningRoutine::isRunning() const {
    const auto routine = state.lock();
    return routine && !routine->isOver();
}

void RunningRoutine::Stop() {
    if (const auto routine = state.lock()) routine->End();
}

}  // namespace Engine
