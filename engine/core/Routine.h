#pragma once

#include "engine/core/Component.h"

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

namespace Engine {

/// What a routine waits for before it goes on.
struct Wait {
    enum class Kind { NextFrame, Seconds, UnscaledSeconds, EndOfFrame, Condition, Promise };
    Kind kind = Kind::NextFrame;
    double seconds = 0;
    std::function<bool()> condition = {};
};

/// A sequence of waits in progress: a routine, or a function that returns a promise.
struct RoutineState : std::enable_shared_from_this<RoutineState> {
    Ref<Component> owner;
    bool endsWhenHidden = true;  ///< routines do; sequences that return a promise go on until removal
    std::coroutine_handle<> outermost;
    std::coroutine_handle<> innermost;  ///< the one to resume
    Wait wait;
    double waitEnd = 0;      ///< on the clock that the wait names
    uint64_t waitFrame = 0;  ///< the frame in which the wait began

    ~RoutineState();
    void Begin(const Wait& newWait);
    bool isReady() const;
    bool isOver() const { return !outermost; }
    /// Frees a sequence that came to its end or was told to.
    void CleanUp();
    void Resume();
    /// Frees what the sequence holds, at once or, when it is just running, at its next wait.
    void End();

private:
    void Free();
    bool isRunning = true;  ///< from its creation up to the first wait, and whenever it is resumed
    bool endsAtNextWait = false;
};

/// Awaiting one of these inside a routine waits: `co_await Seconds(0.5);`
struct WaitAwaiter {
    Wait wait;
    bool await_ready() const { return wait.kind == Wait::Kind::Condition && wait.condition(); }
    template <class PromiseType>
    void await_suspend(std::coroutine_handle<PromiseType> handle) {
        handle.promise().state->Begin(wait);
    }
    void await_resume() const {}
};

inline WaitAwaiter NextFrame() {
    return {{Wait::Kind::NextFrame}};
}
/// Scaled seconds: they stand still while the game is paused.
inline WaitAwaiter Seconds(double seconds) {
    return {{Wait::Kind::Seconds, seconds}};
}
inline WaitAwaiter UnscaledSeconds(double seconds) {
    return {{Wait::Kind::UnscaledSeconds, seconds}};
}
/// After drawing.
inline WaitAwaiter EndOfFrame() {
    return {{Wait::Kind::EndOfFrame}};
}
/// Tests the condition at once, then once a frame.
inline WaitAwaiter Until(std::function<bool()> condition) {
    return {{Wait::Kind::Condition, 0, std::move(condition)}};
}

void LogEscapedError(std::exception_ptr error);

/// Work that takes several frames, written from top to bottom. Return it from a function that uses co_await
/// and start it with Component::StartRoutine; a routine can also co_await another one.
/// Pass arguments by value: references may be gone when it goes on.
class [[nodiscard]] Routine {
public:
    struct promise_type {
        RoutineState* state = nullptr;
        std::coroutine_handle<> caller;  ///< the routine that waits for this one
        std::exception_ptr error;

        Routine get_return_object() {
            return Routine(std::coroutine_handle<promise_type>::from_promise(*this));
        }
        std::suspend_always initial_suspend() { return {}; }
        auto final_suspend() noexcept {
            struct ToCaller {
                bool await_ready() noexcept { return false; }
                std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> self) noexcept {
                    promise_type& promise = self.promise();
                    if (!promise.caller) {
                        if (promise.error) LogEscapedError(promise.error);
                        return std::noop_coroutine();
                    }
                    promise.state->innermost = promise.caller;
                    return promise.caller;
                }
                void await_resume() noexcept {}
            };
            return ToCaller{};
        }
        void return_void() {}
        void unhandled_exception() { error = std::current_exception(); }
    };

    /// Runs a routine inside another one.
    struct Nested {
        std::coroutine_handle<promise_type> inner;
        bool await_ready() const { return false; }
        template <class PromiseType>
        std::coroutine_handle<> await_suspend(std::coroutine_handle<PromiseType> outer) {
            inner.promise().state = &*outer.promise().state;
            inner.promise().caller = outer;
            inner.promise().state->innermost = inner;
            return inner;
        }
        void await_resume() const {
            if (inner.promise().error) std::rethrow_exception(inner.promise().error);
        }
    };

    Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, {})) {}
    Routine& operator=(Routine&&) = delete;
    ~Routine() {
        if (handle) handle.destroy();
    }

    auto operator co_await() && { return Nested{handle}; }

private:
    friend class Component;
    explicit Routine(std::coroutine_handle<promise_type> coroutine) : handle(coroutine) {}
    std::coroutine_handle<promise_type> handle;
};

/// A started routine; letting go of this does not stop it.
class RunningRoutine {
public:
    RunningRoutine() = default;
    bool isRunning() const;
    void Stop();

private:
    friend class Component;
    explicit RunningRoutine(std::weak_ptr<RoutineState> routine) : state(std::move(routine)) {}
    std::weak_ptr<RoutineState> state;
};

}  // namespace Engine
