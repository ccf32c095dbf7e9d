/*
 * Plays timelines of parts that change objects or call functions. Animate puts a new State into
 * the list of the Animations service, and the chained calls on the returned handle fill that same
 * State, so no call is needed to start it. Once a frame Update advances each running State, which
 * runs the parts touched by that step. A State leaves the list once it is played, stopped or
 * without its owner; only the first of these resolves its end.
 */
#include "engine/motion/Animation.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"

#include <algorithm>
#include <cmath>
#include <list>
#include <numbers>

namespace Engine {

struct Animation::State {
    struct Part {
        Ref<const SceneObject> target;  ///< none for a function
        double start;
        double seconds;
        Ease ease;
        std::function<void(float share)> run;
    };

    // Once it is gone no part runs any more, and Update drops the animation.
    Ref<Component> owner;
    // A list, because an insertion leaves the iterators of Play and PlayBack valid.
    std::list<Part> parts;  ///< by their start; a function of one may add others
    double length = 0;
    double lastStart = 0;  ///< of the part that was added last
    double nextStart = 0;
    // The rounds count up from 1 and are compared for equality, so 0 or less goes on until
    // something stops it.
    int times = 1;
    bool isSwinging = false;
    bool isUnscaled = false;

    // Below 0, so that a part without duration at time 0 still ends after it and runs in Play.
    static constexpr double notBegun = -1;
    double position = notBegun;  ///< up to where everything has happened
    int timesPlayed = 0;
    uint64_t firstFrame = Application::Current().clock.frame;
    bool isOver = false;
    Deferred<> end;

    // Spends the time of a frame, carrying what a round leaves over into the next. With length 1,
    // position 0.9 and 0.3 seconds, a repeat plays to 1 and then to 0.2, a swing to 1 and then
    // back to 0.8.
    void Advance(double seconds) {
        constexpr double tolerance = 1e-9;  // sums of frame times round
        while (!isOver) {
            const bool isBackwards = isSwinging && timesPlayed % 2 == 1;
            const double from = std::max(position, 0.0);
            const double left = isBackwards ? from : length - from;
            const bool isPlayed = seconds + tolerance >= left;
            if (isBackwards)
                PlayBack(isPlayed ? 0 : from - seconds);
            else
                Play(isPlayed ? length : from + seconds);
            if (!isPlayed) return;
            seconds = std::max(seconds - left, 0.0);
            if (++timesPlayed == times) return Finish();
            // A swing keeps its position, as the next round sets out from where this one ended.
            if (!isSwinging) position = notBegun;
            // Without a length no time is used up, so an endless animation would never leave this
            // loop.
            if (length <= 0) return;  // once a frame is enough
        }
    }

    // Runs the parts that have begun by `to` and had not ended at `from`. A part from 0 to 1 still
    // runs in a step from 0.9 to 1.3, with its share clamped to 1, so it reaches its final value;
    // the next step skips it.
    void Play(double to) {
        const double from = std::exchange(position, to);
        for (auto part = parts.begin(); part != parts.end() && part->start <= to; ++part)
            if (part->start + part->seconds > from) Run(*part);
    }

    // Goes from the last part to the first, so the earlier of two parts on one value has the final
    // say. A call right at the turning point ran on the way there and is left out here, as its
    // start is not below `from`.
    void PlayBack(double to) {
        const double from = std::exchange(position, to);
        for (auto part = parts.rbegin(); part != parts.rend(); ++part)
            if (part->start < from && part->start + part->seconds >= to) Run(*part);
    }

    void Run(const Part& part) {
        // Checked before every part, since the one before may have stopped the animation or
        // removed the owner.
        if (isOver || !owner) return;
        const double share = part.seconds > 0 ? (position - part.start) / part.seconds : 1;
        try {
            part.run(Apply(part.ease, static_cast<float>(std::clamp(share, 0.0, 1.0))));
        } catch (const std::exception& error) {
            // A part that fails does not keep the others from running.
            Log::Exception(error);
        }
    }

    void Finish() {
        if (isOver || !owner) return;
        // Set before resolving, so whoever hears of the end finds isRunning false.
        isOver = true;
        end.Resolve();
    }
};

/// All that run, in the order in which they were made.
struct Animations : Component {
    Animations() {
        Application::Current().loop.AddWork(FrameLoop::Phase::Animation, [this] { Update(); });
    }

    void Update() {
        const Clock& clock = Application::Current().clock;
        const size_t count = running.size();  // those that begin now have their turn in the next frame
        for (size_t i = 0; i < count; ++i) {
            // A copy, because a part may start an animation and the growing vector would move its
            // elements.
            const auto animation = running[i];
            const double seconds = animation->isUnscaled ? clock.steadyFrameTime : clock.frameTime;
            // One made earlier in this frame gets no time yet and only runs what starts at 0.
            animation->Advance(animation->firstFrame == clock.frame ? 0 : seconds);
            if (!animation->owner) animation->isOver = true;
        }
        // What an animation held may begin others as it goes, so it is freed when the list is in order.
        for (const auto& animation : running)
            if (animation->isOver) ended.push_back(animation);
        std::erase_if(running, [](const auto& animation) { return animation->isOver; });
        ended.clear();
    }

    std::vector<std::shared_ptr<Animation::State>> running;
    std::vector<std::shared_ptr<Animation::State>> ended;
};

Animation Animate(Component& owner) {
    const auto state = std::make_shared<Animation::State>();
    state->owner = owner;
    Service<Animations>().running.push_back(state);
    return Animation(state);
}

// One part with this target ends the whole animation, its other parts included. Parts from Run and
// Call have no target and are not found. The list itself stays as it is until Update, so a part
// may call this.
void StopAnimations(const SceneObject& target) {
    for (const auto& animation : Service<Animations>().running)
        for (const auto& part : animation->parts)
            if (part.target == &target) animation->isOver = true;
}

Animation& Animation::Add(const SceneObject* target, double seconds, Ease ease,
                          std::function<void(float)> run) {
    const double start = state->nextStart;
    // Behind parts with the same start, so those added first run first on the way forwards.
    const auto later =
        std::ranges::find_if(state->parts, [&](const auto& part) { return part.start > start; });
    state->parts.insert(later, {target, start, seconds, ease, std::move(run)});
    state->lastStart = start;
    // The next part follows the end of everything so far, not of this part: after 3 seconds in
    // all, a short one added through With still leaves the next at 3.
    state->nextStart = state->length = std::max(state->length, start + seconds);
    return *this;
}

bool Animation::isFirst() const {
    return state->parts.empty() || state->nextStart <= state->parts.front().start;
}

Animation& Animation::Move(SceneObject& object, FromTo<Vector3> positions, double seconds, Ease ease) {
    return AddChange(
        object, object, positions, seconds, ease,
        [](const SceneObject& target) { return target.transform.localPosition(); },
        [](SceneObject& target, const Vector3& position) { target.transform.SetLocalPosition(position); });
}

Animation& Animation::Scale(SceneObject& object, FromTo<float> scales, double seconds, Ease ease) {
    // Reads x for all three axes and writes them alike, so an uneven scale becomes even.
    return AddChange(
        object, object, scales, seconds, ease,
        [](const SceneObject& target) { return target.transform.localScale().x; },
        [](SceneObject& target, float scale) { target.transform.SetLocalScale(Vector3(scale)); });
}

Animation& Animation::Turn(SceneObject& object, const Vector3& degrees, double seconds, Ease ease) {
    return Add(&object, seconds, ease,
               [target = Ref(object), degrees, start = std::optional<Quaternion>()](float share) mutable {
                   if (!target) return;
                   // Read when the part first runs, not when it is added, so it builds on what
                   // earlier parts did. It is then kept, and repeats begin from the same rotation.
                   if (!start) start = target->transform.localRotation();
                   // The angles are scaled before they become a rotation, so 720 degrees makes two
                   // full turns.
                   target->transform.SetLocalRotation(*start * FromEulerAngles(degrees * share));
               });
}

Animation& Animation::ShakeScale(SceneObject& object, float strength, double seconds, int vibrations) {
    return Add(
        &object, seconds, Ease::Linear,
        [target = Ref(object), strength, vibrations, rest = std::optional<Vector3>()](float share) mutable {
            if (!target) return;
            if (!rest) rest = target->transform.localScale();
            target->transform.SetLocalScale(*rest * (1 + strength * ShakeAt(share, vibrations)));
        });
}

float Animation::ShakeAt(float share, int vibrations) {
    const float turns = share * static_cast<float>(vibrations);
    // The fading factor brings the shake to rest at share 1. With 4 vibrations, share 1/16 is a
    // quarter turn and gives 1 * 0.9375.
    return std::sin(turns * 2 * std::numbers::pi_v<float>) * (1 - share);
}

Animation& Animation::Run(double seconds, Ease ease, std::function<void(float)> function) {
    return Add(nullptr, seconds, ease, std::move(function));
}

Animation& Animation::Call(std::function<void()> function) {
    return Add(nullptr, 0, Ease::Linear, [function = std::move(function)](float) { function(); });
}

Animation& Animation::With() {
    state->nextStart = state->lastStart;
    return *this;
}

Animation& Animation::Wait(double seconds) {
    state->nextStart += seconds;
    // A wait at the end also counts, so it delays the next round and the end.
    state->length = std::max(state->length, state->nextStart);
    return *this;
}

Animation& Animation::At(double seconds) {
    // The length stays as it is until a part or a wait reaches beyond it.
    state->nextStart = seconds;
    return *this;
}

Animation& Animation::Repeat(int times) {
    state->times = times;
    return *this;
}

Animation& Animation::Swing(int times) {
    // Each way counts as one: 2 goes there and back once.
    state->times = times;
    state->isSwinging = true;
    return *this;
}

Animation& Animation::Unscaled() {
    state->isUnscaled = true;
    return *this;
}

bool Animation::isRunning() const {
    return !state->isOver && state->owner;
}

void Animation::Stop() {
    // Leaves objects as they are and does not resolve the end; the next Update removes the
    // animation.
    state->isOver = true;
}

Promise<> Animation::end() const {
    return state->end.promise();
}

}  // namespace Engine
