#pragma once

#include "engine/core/Component.h"

#include <array>
#include <coroutine>
#include <deque>
#include <functional>
#include <memory>
#include <vector>

namespace Engine {

struct RoutineState;

/// Runs the frames of the program, always in this order:
/// 1. Phase::Events, Input, Interface and Network
/// 2. fixed steps of 1/60 s, none while the time scale is 0: OnFixedStep in creation order, then
///    Phase::Bodies
/// 3. OnFrame in creation order
/// 4. routines, then Phase::Animation
/// 5. OnLateFrame
/// 6. Phase::Drawing, then routines that wait for the end of the frame
/// 7. removals
///
/// OnFirstFrame of new components runs before steps 2 and 3. A component that is made during a frame joins
/// from the next of these points on.
class FrameLoop {
public:
    enum class Hook { FirstFrame, FixedStep, Frame, LateFrame };
    /// Where the other parts of the engine do their work of a frame.
    enum class Phase {
        Events,     ///< the window tells what the player did
        Input,      ///< keys, fingers and controllers stand as they do in this frame from here on
        Interface,  ///< canvases hand them to their controls
        Network,    ///< answers come in
        Bodies,     ///< once in every fixed step
        Animation,
        Drawing
    };

    ~FrameLoop();

    void AddWork(Phase phase, std::function<void()> work) { works[Index(phase)].push_back(std::move(work)); }

    /// Enters a coroutine as a sequence of waits that belongs to a component.
    std::shared_ptr<RoutineState> Begin(std::coroutine_handle<> coroutine, Component& owner,
                                        bool endsWhenHidden);

    /// One frame that lasts the given time in seconds.
    void RunFrame(double seconds);

private:
    friend class Component;
    friend class SceneObject;
    friend class Scene;
    friend class RunningRoutine;
    friend class Application;
    friend struct RoutineState;

    static size_t Index(auto value) { return static_cast<size_t>(value); }

    static void Call(Component& component, void (Component::*hook)());
    void Register(Component& component);
    void RunFirstFrames();
    void RunHook(Hook hook, void (Component::*function)());
    void RunWorks(Phase phase);
    void RunRoutines(bool isEndOfFrame);
    void EndRoutines(const Component& owner, bool onlyThoseEndingWhenHidden);
    void RemoveMarked();

    std::array<std::vector<Ref<Component>>, 4> components;   ///< by hook, in creation order
    std::array<std::deque<std::function<void()>>, 7> works;  ///< stay in place while they add more
    std::vector<std::shared_ptr<RoutineState>> routines;
    std::vector<Ref<SceneObject>> objectsToRemove;
    std::vector<std::unique_ptr<Removable>> removed;  ///< gone for all references; freed when the frame ends
    double unspentTime = 0;                           ///< scaled seconds not yet covered by fixed steps
};

}  // namespace Engine
