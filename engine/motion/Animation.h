#pragma once

#include "engine/core/Promise.h"
#include "engine/core/SceneObject.h"
#include "engine/math/Ease.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Scalar.h"

#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>

namespace Engine {

/// Where a value goes: `1`, from what it is when its turn comes; or `{0, 1}`, from 0 whatever it was.
template <class T>
struct FromTo {
    FromTo(const T& end) : to(end) {}
    FromTo(const T& start, const T& end) : from(start), to(end) {}

    std::optional<T> from;
    T to;
};

/// Moves values and calls functions at their time. It begins when it is made and ends with the component that
/// it belongs to, shown or hidden:
///
///     Animate(*this).Unscaled().Scale(panel, {0.86f, 1}, 0.22, Ease::BackOut).Call([this] { OnOpened(); });
///
/// Each part begins when all before it have ended, unless With, Wait or At say otherwise. A value with a
/// given start takes it at once when its part is the first, also before a Wait. Parts whose object or
/// component is removed are left out. Letting go of this does not stop it.
///
/// A routine can wait for the end:
///
///     co_await Animate(*this).Change(*picture, &Picture::colour, Colour::transparent, 0.25);
class Animation {
public:
    // --- What happens

    /// Moves a field of a component, such as `*picture, &Picture::colour`.
    template <std::derived_from<Component> Target, class Owner, class T>
    Animation& Change(Target& component, T Owner::*field, FromTo<std::type_identity_t<T>> values,
                      double seconds, Ease ease = Ease::Linear) {
        return AddChange(
            component, component.object(), values, seconds, ease,
            [field](Target& target) { return target.*field; },
            [field](Target& target, const T& value) { target.*field = value; });
    }
    /// Moves an object on its parent. Controls stand where their Rectangle says: change its `shift`.
    Animation& Move(SceneObject& object, FromTo<Vector3> positions, double seconds, Ease ease = Ease::Linear);
    /// Scales an object alike in all directions.
    Animation& Scale(SceneObject& object, FromTo<float> scales, double seconds, Ease ease = Ease::Linear);
    /// Turns an object by angles in degrees, on top of how it stands.
    Animation& Turn(SceneObject& object, const Vector3& degrees, double seconds, Ease ease = Ease::Linear);
    /// Shakes a field of a component, ever less, and leaves it as it was.
    template <std::derived_from<Component> Target, class Owner, class T>
    Animation& Shake(Target& component, T Owner::*field, std::type_identity_t<T> strength, double seconds,
                     int vibrations = 10) {
        return Add(&component.object(), seconds, Ease::Linear,
                   [target = Ref(component), field, strength, vibrations,
                    rest = std::optional<T>()](float share) mutable {
                       if (!target) return;
                       if (!rest) rest = (*target).*field;
                       (*target).*field = *rest + strength * ShakeAt(share, vibrations);
                   });
    }
    /// Shakes an object's size; a strength of 0.1 makes it up to a tenth larger and smaller.
    Animation& ShakeScale(SceneObject& object, float strength, double seconds, int vibrations = 10);
    /// Calls a function in every frame with the share that is done, from 0 to 1; some eases go beyond.
    Animation& Run(double seconds, Ease ease, std::function<void(float share)> function);
    /// Calls a function once. It also runs when a swinging animation comes by on its way back.
    Animation& Call(std::function<void()> function);

    // --- When it happens

    /// The next part begins together with the last one.
    Animation& With();
    /// The next part begins some seconds later.
    Animation& Wait(double seconds);
    /// The next part begins at a time in seconds from the beginning.
    Animation& At(double seconds);
    /// Plays everything again from the beginning: so many times altogether, or for ever.
    Animation& Repeat(int times = forever);
    /// Plays forwards and backwards in turn: so many ways altogether, or for ever.
    Animation& Swing(int times = forever);
    /// Goes on while the game is paused.
    Animation& Unscaled();

    // --- Its end

    bool isRunning() const;
    /// Ends it where it is. What was to come is not called, and those who wait for its end do not go on.
    void Stop();
    /// Resolves when everything has happened.
    Promise<> end() const;
    auto operator co_await() const { return end().operator co_await(); }

private:
    friend Animation Animate(Component& owner);
    friend void StopAnimations(const SceneObject& target);
    friend struct Animations;

    static constexpr int forever = 0;
    struct State;

    explicit Animation(std::shared_ptr<State> newState) : state(std::move(newState)) {}

    /// How far a shake is from rest, -1 to 1.
    static float ShakeAt(float share, int vibrations);
    Animation& Add(const SceneObject* target, double seconds, Ease ease,
                   std::function<void(float share)> run);
    /// Whether a part that is added now is one of those that happen first.
    bool isFirst() const;

    template <class Target, class T, class Get, class Set>
    Animation& AddChange(Target& changed, SceneObject& object, const FromTo<T>& values, double seconds,
                         Ease ease, Get get, Set set) {
        if (values.from && isFirst()) set(changed, *values.from);
        return Add(
            &object, seconds, ease,
            [target = Ref(changed), from = values.from, to = values.to, get, set](float share) mutable {
                if (!target) return;
                if (!from) from = get(*target);
                set(*target, LerpUnclamped(*from, to, share));
            });
    }

    std::shared_ptr<State> state;
};

/// Begins an animation that belongs to a component.
Animation Animate(Component& owner);

/// Stops all animations that move an object or something on it.
void StopAnimations(const SceneObject& target);

}  // namespace Engine
