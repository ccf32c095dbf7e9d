#pragma once

#include "engine/core/Log.h"
#include "engine/core/Routine.h"

#include <any>
#include <concepts>
#include <optional>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <vector>

namespace Engine {

/// Why something did not work: a text, and where the caller wants to tell failures apart a typed value.
class Failure {
public:
    Failure(std::string message = {}) : message(std::move(message)) {}
    Failure(const char* message) : message(message) {}
    /// A typed failure; its text is the value's `errorMessage` where it has one.
    template <class T>
    requires(!std::convertible_to<T, std::string> && !std::same_as<std::decay_t<T>, Failure>)
        Failure(T typedValue) {
        if constexpr (requires { std::string(typedValue.errorMessage); }) message = typedValue.errorMessage;
        value = std::move(typedValue);
    }

    std::string message;

    template <class T>
    const T* As() const {
        return std::any_cast<T>(&value);
    }

    /// The failure that an exception stands for.
    static Failure From(std::exception_ptr error);

private:
    std::any value;
};

/// What a rejected promise raises in the routine that waits for it.
struct Rejection : std::runtime_error {
    explicit Rejection(Failure reason) : runtime_error(reason.message), failure(std::move(reason)) {}
    Failure failure;
};

/// What a promise of nothing holds.
struct Nothing {};

template <class T = void>
class Promise;
template <class T>
struct PromiseAwaiter;

namespace Detail {

template <class T>
using Stored = std::conditional_t<std::is_void_v<T>, Nothing, T>;

template <class T>
struct PromiseState {
    std::optional<Stored<T>> value;
    std::optional<Failure> failure;
    std::vector<std::function<void()>> continuations;
    std::vector<std::function<void(double)>> progressListeners;
    bool isPending() const { return !value && !failure; }

    void RunContinuations() {
        progressListeners.clear();
        for (auto& continuation : std::exchange(continuations, {})) continuation();
    }
};

/// Calls a continuation with the value, or without it when it takes none.
template <class T, class Function>
decltype(auto) Call(Function& function, const Stored<T>& value) {
    if constexpr (std::is_void_v<T>)
        return function();
    else if constexpr (std::invocable<Function&, const T&>)
        return function(value);
    else
        return function();
}

template <class T, class Function>
using ResultOf = decltype(Call<T>(std::declval<Function&>(), std::declval<const Stored<T>&>()));

template <class T>
struct Unwrap {
    using Type = T;
};
template <class T>
struct Unwrap<Promise<T>> {
    using Type = T;
};

template <class T>
struct PromiseCoroutine;

}  // namespace Detail

/// The side that settles a promise. Letting go of it unsettled leaves the promise pending for ever, and what
/// its continuations held is freed.
template <class T = void>
class Deferred {
public:
    Deferred() : state(std::make_shared<Detail::PromiseState<T>>()) {}

    Promise<T> promise() const;
    bool isPending() const { return state->isPending(); }

    /// Settles the promise; its continuations run before this returns. Only the first call has an effect.
    void Resolve(Detail::Stored<T> value = {}) const {
        if (!isPending()) return;
        const auto keep = state;
        keep->value = std::move(value);
        keep->RunContinuations();
    }
    void Reject(Failure failure) const {
        if (!isPending()) return;
        const auto keep = state;
        keep->failure = std::move(failure);
        keep->RunContinuations();
    }
    /// Tells those who wait how far the work is, from 0 to 1.
    void Notify(double progress) const {
        if (!isPending()) return;
        for (auto listeners = state->progressListeners; auto& listener : listeners) listener(progress);
    }

private:
    std::shared_ptr<Detail::PromiseState<T>> state;
};

/// The outcome of work that takes a while. It settles once, on the main thread, with a value or a failure.
/// Continuations run synchronously when it settles, in the order added, or at once when it already has.
///
/// A continuation that touches a component names it as its owner; it is dropped when the owner is removed:
///     LoadFile(path).Done(*this, [this](const Bytes& bytes) { Show(bytes); });
///
/// A function that returns a promise can also be a coroutine. It runs at once up to its first wait. It
/// belongs to the component that it is a member of, else to the first that it takes; when that is removed,
/// its promise stays silent:
///     Promise<Level> Loader::Load(std::string id) {
///         const Bytes bytes = co_await LoadFile(PathOf(id));  // a rejection leaves the function
///         co_return Read(bytes);
///     }
template <class T>
class Promise {
public:
    using promise_type = Detail::PromiseCoroutine<T>;
    using Value = Detail::Stored<T>;

    static Promise Resolved(Value value = {}) {
        Deferred<T> deferred;
        deferred.Resolve(std::move(value));
        return deferred.promise();
    }
    static Promise Rejected(Failure failure) {
        Deferred<T> deferred;
        deferred.Reject(std::move(failure));
        return deferred.promise();
    }

    bool isPending() const { return state->isPending(); }
    bool isResolved() const { return state->value.has_value(); }
    bool isRejected() const { return state->failure.has_value(); }
    const Value& value() const { return state->value.value(); }
    const Failure& failure() const { return state->failure.value(); }

    /// Calls a function with the value (or without, if it takes none) when the promise is resolved.
    template <class Function>
    const Promise& Done(Function function) const {
        return Done(Always(), std::move(function));
    }
    template <class Owner, class Function>
    const Promise& Done(Owner&& owner, Function function) const {
        return Add(GuardOf(owner), [function = std::move(function)](State& settled) mutable {
            if (settled.value) Detail::Call<T>(function, *settled.value);
        });
    }

    /// Calls a function with the Failure when the promise is rejected.
    template <class Function>
    const Promise& Fail(Function function) const {
        return Fail(Always(), std::move(function));
    }
    template <class Owner, class Function>
    const Promise& Fail(Owner&& owner, Function function) const {
        return Add(GuardOf(owner), [function = std::move(function)](State& settled) mutable {
            if (settled.failure) function(*settled.failure);
        });
    }

    /// Calls a function without arguments when the promise is settled either way.
    template <class Function>
    const Promise& Finally(Function function) const {
        return Finally(Always(), std::move(function));
    }
    template <class Owner, class Function>
    const Promise& Finally(Owner&& owner, Function function) const {
        return Add(GuardOf(owner), [function = std::move(function)](State&) mutable { function(); });
    }

    /// Calls a function with the share done, 0 to 1, while the work goes on.
    const Promise& Progress(std::function<void(double)> function) const {
        if (isPending()) state->progressListeners.push_back(std::move(function));
        return *this;
    }

    /// Goes on with a function when the promise is resolved, and gives a promise of what that returns; when
    /// it returns a promise itself, of that one's value. A rejection, or an exception in the function,
    /// rejects it.
    template <class Function>
    auto Then(Function function) const {
        return Then(Always(), std::move(function));
    }
    template <class Owner, class Function>
    auto Then(Owner&& owner, Function function) const {
        using Result = Detail::ResultOf<T, Function>;
        using Next = typename Detail::Unwrap<std::decay_t<Result>>::Type;
        Deferred<Next> next;
        Add(GuardOf(owner), [function = std::move(function), next](State& settled) mutable {
            if (settled.failure) return next.Reject(*settled.failure);
            try {
                if constexpr (!std::is_same_v<Next, std::decay_t<Result>>)
                    Detail::Call<T>(function, *settled.value).Settle(next);
                else if constexpr (std::is_void_v<Result>)
                    Detail::Call<T>(function, *settled.value), next.Resolve();
                else
                    next.Resolve(Detail::Call<T>(function, *settled.value));
            } catch (...) {
                next.Reject(Failure::From(std::current_exception()));
            }
        });
        return next.promise();
    }

    /// Settles another promise with this one's outcome.
    void Settle(const Deferred<T>& other) const {
        Add(Always(), [other](State& settled) {
            settled.value ? other.Resolve(*settled.value) : other.Reject(*settled.failure);
        });
    }

    /// Waits in a routine: gives the value or raises a Rejection.
    PromiseAwaiter<T> operator co_await() const;

private:
    friend class Deferred<T>;
    using State = Detail::PromiseState<T>;
    /// An owner who is never removed.
    struct Always {
        explicit operator bool() const { return true; }
    };

    explicit Promise(std::shared_ptr<State> shared) : state(std::move(shared)) {}

    static Always GuardOf(Always) { return {}; }
    template <class Owner>
    static Ref<std::decay_t<Owner>> GuardOf(Owner& owner) {
        return owner;
    }

    template <class Guard, class Function>
    const Promise& Add(Guard guard, Function function) const {
        // The state owns its continuations, so they must not own it.
        State* settled = state.get();
        auto continuation = [guard, settled, function = std::move(function)]() mutable {
            if (!guard) return;
            try {
                function(*settled);
            } catch (const std::exception& error) {
                Log::Exception(error);
            }
        };
        const auto keep = state;
        isPending() ? state->continuations.push_back(std::move(continuation)) : continuation();
        return *this;
    }

    std::shared_ptr<State> state;
};

template <class T>
Promise<T> Deferred<T>::promise() const {
    return Promise<T>(state);
}

/// Resolves when all have, rejects at the first rejection; nothing to wait for resolves at once.
template <class T>
Promise<> All(const std::vector<Promise<T>>& promises) {
    Deferred<> all;
    auto left = std::make_shared<size_t>(promises.size());
    if (promises.empty()) all.Resolve();
    for (const auto& promise : promises) {
        promise.Done([all, left] {
            if (--*left == 0) all.Resolve();
        });
        promise.Fail([all](const Failure& failure) { all.Reject(failure); });
    }
    return all.promise();
}

/// Resolves when all have settled, either way.
template <class T>
Promise<> AllSettled(const std::vector<Promise<T>>& promises) {
    Deferred<> all;
    auto left = std::make_shared<size_t>(promises.size());
    if (promises.empty()) all.Resolve();
    for (const auto& promise : promises)
        promise.Finally([all, left] {
            if (--*left == 0) all.Resolve();
        });
    return all.promise();
}

// --- Waiting for promises, and functions that return them

template <class T>
struct PromiseAwaiter {
    Promise<T> promise;

    bool await_ready() const { return !promise.isPending(); }
    template <class PromiseType>
    void await_suspend(std::coroutine_handle<PromiseType> handle) {
        RoutineState& routine = *handle.promise().state;
        routine.Begin({Wait::Kind::Promise});
        promise.Finally([waiting = routine.weak_from_this()] {
            if (const auto state = waiting.lock()) state->Resume();
        });
    }
    T await_resume() const {
        if (promise.isRejected()) throw Rejection(promise.failure());
        if constexpr (!std::is_void_v<T>) return promise.value();
    }
};

template <class T>
PromiseAwaiter<T> Promise<T>::operator co_await() const {
    return {*this};
}

namespace Detail {

/// Enters a sequence that belongs to a component into the frame loop; without one it belongs to the program.
std::shared_ptr<RoutineState> BeginSequence(std::coroutine_handle<> coroutine, Component* owner);

template <class T>
struct PromiseCoroutineBase {
    Component* owner = nullptr;
    std::shared_ptr<RoutineState> state;
    Deferred<T> deferred;
    std::optional<Stored<T>> result;
    std::optional<Failure> failure;

    PromiseCoroutineBase() = default;
    /// Gets the object that the function is a member of, then its arguments.
    template <class... Arguments>
    explicit PromiseCoroutineBase(Arguments&... arguments) {
        (TakeOwner(&arguments), ...);
    }
    void TakeOwner(Component* candidate) {
        if (!owner) owner = candidate;
    }
    void TakeOwner(const void* /*anything else*/) {}

    std::suspend_never initial_suspend() { return {}; }
    auto final_suspend() noexcept {
        struct Settle {
            bool await_ready() noexcept { return false; }
            void await_suspend(std::coroutine_handle<PromiseCoroutine<T>> handle) noexcept {
                auto& self = handle.promise();
                const Deferred<T> outcome = self.deferred;
                const auto keep = self.state;
                keep->Begin({Wait::Kind::Promise});
                if (self.failure)
                    outcome.Reject(std::move(*self.failure));
                else
                    outcome.Resolve(std::move(*self.result));
            }
            void await_resume() noexcept {}
        };
        return Settle{};
    }
    void unhandled_exception() { failure = Failure::From(std::current_exception()); }
};

template <class T>
struct PromiseCoroutine : PromiseCoroutineBase<T> {
    using PromiseCoroutineBase<T>::PromiseCoroutineBase;
    Promise<T> get_return_object() {
        this->state =
            BeginSequence(std::coroutine_handle<PromiseCoroutine>::from_promise(*this), this->owner);
        return this->deferred.promise();
    }
    void return_value(T value) { this->result = std::move(value); }
};

template <>
struct PromiseCoroutine<void> : PromiseCoroutineBase<void> {
    using PromiseCoroutineBase::PromiseCoroutineBase;
    Promise<> get_return_object() {
        state = BeginSequence(std::coroutine_handle<PromiseCoroutine>::from_promise(*this), owner);
        return deferred.promise();
    }
    void return_void() { result.emplace(); }
};

}  // namespace Detail
}  // namespace Engine
