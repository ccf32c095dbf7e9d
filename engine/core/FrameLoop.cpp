#include "engine/core/FrameLoop.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/Routine.h"
#include "engine/core/SceneObject.h"

#include <algorithm>
#include <cmath>

namespace Engine {
namespace {

// A frame that took longer than this is played as if it had taken this long: the game stutters, but it does
// not spend ever more time on catching up.
constexpr double longestFrame = 1.0 / 3;
// A stutter takes no more than this away from what moves on a screen. Where all frames are long, each soon
// counts in full.
constexpr double shortFrame = 0.05;

}  // namespace

FrameLoop::~FrameLoop() = default;

void FrameLoop::Call(Component& component, void (Component::*hook)()) {
    try {
        (component.*hook)();
    } catch (const std::exception& error) {
        Log::Exception(error);
    }
}

void FrameLoop::Register(Component& component) {
    if (component.hooks == 0) return;
    components[Index(Hook::FirstFrame)].emplace_back(component);
    for (const Hook hook : {Hook::FixedStep, Hook::Frame, Hook::LateFrame})
        if (component.hooks & (1u << Index(hook))) components[Index(hook)].emplace_back(component);
}

void FrameLoop::RunFirstFrames() {
    auto& waiting = components[Index(Hook::FirstFrame)];
    for (size_t i = 0; i < waiting.size(); ++i) {  // grows when a hook makes new components
        Component* component = waiting[i];
        if (!component || !component->isShown) continue;
        component->hasHadFirstFrame = true;
        waiting[i] = nullptr;
        if (component->hooks & (1u << Index(Hook::FirstFrame))) Call(*component, &Component::OnFirstFrame);
    }
    std::erase_if(waiting, [](const auto& component) { return !component; });
}

void FrameLoop::RunHook(Hook hook, void (Component::*function)()) {
    auto& all = components[Index(hook)];
    const size_t count = all.size();
    bool hasGaps = false;
    for (size_t i = 0; i < count; ++i) {
        Component* component = all[i];
        if (!component)
            hasGaps = true;
        else if (component->isShown && component->hasHadFirstFrame)
            Call(*component, function);
    }
    if (hasGaps) std::erase_if(all, [](const auto& component) { return !component; });
}

void FrameLoop::RunWorks(Phase phase) {
    const auto& all = works[Index(phase)];
    for (size_t i = 0; i < all.size(); ++i) {
        try {
            all[i]();
        } catch (const std::exception& error) {
            Log::Exception(error);
        }
    }
}

void FrameLoop::RunFrame(double seconds) {
    Clock& clock = Application::Current().clock;
    ++clock.frame;
    clock.unscaledFrameTime = seconds;
    clock.steadyFrameTime = std::min(seconds, std::max(2 * clock.steadyFrameTime, shortFrame));
    clock.frameTime = std::min(seconds, longestFrame) * clock.timeScale;
    clock.unscaledTime += clock.unscaledFrameTime;
    clock.time += clock.frameTime;

    for (const Phase phase : {Phase::Events, Phase::Input, Phase::Interface, Phase::Network}) RunWorks(phase);

    RunFirstFrames();
    unspentTime += clock.frameTime;
    // The tolerance keeps one step for each frame of 1/60 s, whatever the sums round to.
    while (unspentTime > Clock::fixedStep * (1 - 1e-6) && clock.timeScale > 0) {
        unspentTime -= Clock::fixedStep;
        clock.stepTime += Clock::fixedStep;
        RunHook(Hook::FixedStep, &Component::OnFixedStep);
        RunWorks(Phase::Bodies);
    }
    unspentTime = std::fmod(unspentTime, Clock::fixedStep);  // more is left when a step has halted the clock
    clock.stepShare = clock.isDrivenByHand() ? 1 : unspentTime / Clock::fixedStep;

    RunFirstFrames();
    RunHook(Hook::Frame, &Component::OnFrame);
    RunRoutines(false);
    RunWorks(Phase::Animation);
    RunHook(Hook::LateFrame, &Component::OnLateFrame);
    RunWorks(Phase::Drawing);
    RunRoutines(true);
    RemoveMarked();
}

std::shared_ptr<RoutineState> FrameLoop::Begin(std::coroutine_handle<> coroutine, Component& owner,
                                               bool endsWhenHidden) {
    auto state = std::make_shared<RoutineState>();
    state->owner = owner;
    state->endsWhenHidden = endsWhenHidden;
    state->outermost = state->innermost = coroutine;
    routines.push_back(state);
    return state;
}

void FrameLoop::RunRoutines(bool isEndOfFrame) {
    const size_t count = routines.size();  // those that start now have just run up to their first wait
    for (size_t i = 0; i < count; ++i) {
        const auto routine = routines[i];
        if ((routine->wait.kind == Wait::Kind::EndOfFrame) == isEndOfFrame && routine->isReady())
            routine->Resume();
    }
    // What a routine held may start others as it goes, so nothing is taken out before all are freed.
    for (size_t i = 0; i < routines.size(); ++i) routines[i]->CleanUp();
    std::erase_if(routines, [](const auto& routine) { return routine->isOver(); });
}

void FrameLoop::EndRoutines(const Component& owner, bool onlyThoseEndingWhenHidden) {
    for (size_t i = 0; i < routines.size(); ++i) {
        const auto routine = routines[i];
        if (routine->owner == &owner && (routine->endsWhenHidden || !onlyThoseEndingWhenHidden))
            routine->End();
    }
}

void FrameLoop::RemoveMarked() {
    // Removal hooks may mark more.
    while (!objectsToRemove.empty())
        for (const auto& object : std::exchange(objectsToRemove, {}))
            if (object) object->RemoveNow();
    while (!removed.empty()) std::exchange(removed, {}).clear();
}

}  // namespace Engine
