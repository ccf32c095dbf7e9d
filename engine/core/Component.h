#pragma once

#include "engine/core/Ref.h"

namespace Engine {

class SceneObject;
class Routine;
class RunningRoutine;

/// A piece of behaviour on a scene object. Derive from it and override the hooks that you need; only those
/// that a class overrides are ever called. Hooks must be public. An exception that leaves a hook is logged.
class Component : public Removable {
public:
    /// Runs inside the call that creates the component when its object is active, else when the object
    /// first becomes active. Fields that a template sets are set by then.
    virtual void OnCreate() {}
    /// The component became active: its object is active in the scene and the component is enabled.
    virtual void OnShow() {}
    virtual void OnHide() {}
    /// Once, before any of the four below, when the creating code has long set the fields.
    virtual void OnFirstFrame() {}
    /// Every 1/60 s of scaled time; not at all while the time scale is 0.
    virtual void OnFixedStep() {}
    /// Once per frame, in creation order, also at time scale 0.
    virtual void OnFrame() {}
    /// Once per frame, after all OnFrame, routines and animations.
    virtual void OnLateFrame() {}
    /// The component is being removed. Always runs, also when it was never active.
    virtual void OnRemove() {}
    /// The program was paused (minimised, about to quit) or goes on.
    virtual void OnPause(bool /*isPaused*/) {}
    virtual void OnQuit() {}

    /// The object that the component is on.
    SceneObject& object() const { return *owner; }

    /// The component's own switch: a disabled one gets no frames and steps.
    bool isEnabled() const { return enabled; }
    void SetEnabled(bool isEnabled);
    /// Enabled, and its object active in the scene.
    bool isActive() const;

    /// Runs a routine on this component: at once up to its first wait, then once a frame. It ends with the
    /// component or when the object becomes inactive.
    RunningRoutine StartRoutine(Routine routine);
    void StopRoutines();

    /// Removes the component now; its memory stays valid until the end of the frame.
    void RemoveNow();

private:
    friend class SceneObject;
    friend class FrameLoop;

    void Create();
    void UpdateShown();
    void RunRemovalHooks();

    SceneObject* owner = nullptr;
    bool enabled = true;
    bool isCreated = false;
    bool isShown = false;
    bool hasHadFirstFrame = false;
    bool isBeingRemoved = false;
    uint8_t hooks = 0;  ///< which per-frame hooks the class overrides (FrameLoop::Hook)
};

}  // namespace Engine
