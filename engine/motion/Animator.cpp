/*
 * Turns the states of each Animator into a Machine, where names have become indices, and plays it
 * frame by frame. The machine is built at its first use and keeps references into the states, so
 * these must not change afterwards. An update moves time on, writes the values, makes the calls
 * that are due and only then looks for a transition to take. Play, Reset and transitions all end
 * in Go, which raises a counter so that a loop of calls learns that its run was replaced. During a
 * fade two runs play side by side.
 */
#include "engine/motion/Animator.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/data/FormatError.h"
#include "engine/data/Service.h"
#include "engine/data/TemplatePlan.h"
#include "engine/draw/ModelInstance.h"
#include "engine/motion/Movement.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Engine {

ENGINE_TYPE(Animator)

namespace {

constexpr double tolerance = 1e-6;  // sums of frame times round, and so do the times of the states

/// All animators, in the order in which they were made.
struct Animators : Component {
    Animators() {
        Application::Current().loop.AddWork(FrameLoop::Phase::Animation, [this] { Update(); });
    }

    void Update() {
        const Clock& clock = Application::Current().clock;
        const size_t count = all.size();  // a call may make others
        for (size_t i = 0; i < count; ++i) {
            Animator* animator = all[i];
            // An entry can have become empty during this very loop, when a handler removed its
            // component.
            if (!animator || !animator->isActive()) continue;
            // Errors are caught one by one, so that a handler that throws ends only the update of
            // its own animator.
            try {
                animator->Update(animator->isUnscaled ? clock.steadyFrameTime : clock.frameTime);
            } catch (const std::exception& error) {
                Log::Exception(error);
            }
        }
        // Empty entries go after the loop, because erasing inside it would shift the indices and
        // carry the count past the end.
        std::erase_if(all, [](const auto& animator) { return !animator; });
    }

    std::vector<Ref<Animator>> all;
};

}  // namespace

/// What the texts of the states stand for, and what is playing.
struct Animator::Machine {
    struct Parameter {
        std::string name;
        double value = 0;
        bool isTrigger = false;
    };
    struct Condition {
        // An index and not a pointer, since the list of parameters still grows while conditions
        // are read.
        size_t parameter;
        // One of '<', '>' and '=', or '!' for a value that must not be 0.
        char relation;
        double value;
    };
    struct Way {
        size_t to;
        std::vector<Condition> conditions;
        double after;
        double fade;
    };
    struct Stage {
        const State& state;
        std::vector<Movement> movements;
        std::vector<const Call*> calls;  ///< by their time
        std::vector<Way> ways;
        double seconds;
    };
    /// A run through a stage.
    struct Run {
        Stage* stage = nullptr;
        double time = 0;      ///< normalised
        size_t nextCall = 0;  ///< counts on when the state begins again
        bool hasBegun = false;
        bool isDone = false;  ///< everything has reached its end and is free again
    };

    SceneObject& object;
    std::vector<Parameter> parameters;
    std::vector<Stage> stages;
    std::vector<Way> waysFromAnywhere;
    Run current;
    Run next;  ///< what the current one is passing into
    double fade = 0;
    double faded = 0;  ///< seconds of the fade that have passed
    int changes = 0;   ///< counts what was begun

    explicit Machine(const Animator& animator) : object(animator.object()) {
        if (animator.states.empty()) throw FormatError("An Animator has no states");
        // Stages stand in the same order as the states, so an index found among the states also
        // fits the stages. Runs point into this list, which must not grow later.
        for (const State& state : animator.states) stages.push_back(ReadState(state));
        for (size_t i = 0; i < stages.size(); ++i)
            stages[i].ways = ReadWays(animator, animator.states[i].transitions);
        waysFromAnywhere = ReadWays(animator, animator.transitions);
        current.stage = &stages.front();
    }

    // --- Reading

    Stage ReadState(const State& state) const {
        Stage stage{state, {}, {}, {}, state.seconds};
        // The length is the longest of what is given and what is needed: 0.5 seconds with a last
        // key at 0.8 and a call at 1 make 1. A negative call time changes nothing.
        const auto hold = [&](double seconds) { stage.seconds = std::max(stage.seconds, seconds); };
        for (const Move& move : state.moves) {
            stage.movements.emplace_back(move.what, move.keys);
            hold(stage.movements.back().seconds());
        }
        if (!state.clip.empty()) {
            const auto* instance = object.Find<ModelInstance>();
            const Model::Clip* clip =
                instance && instance->model ? instance->model->FindClip(state.clip) : nullptr;
            if (!clip)
                throw FormatError("There is no model with a clip \"" + state.clip + "\" beside the Animator");
            for (const auto& [path, frames] : clip->moves) {
                stage.movements.emplace_back(path, frames);
                hold(stage.movements.back().seconds());
            }
        }
        for (const Call& call : state.calls) {
            stage.calls.push_back(&call);
            hold(call.at);
        }
        // Sorting has to wait for the final length, by which MomentOf divides. Calls of the same
        // moment keep the order in which they were written.
        std::ranges::stable_sort(stage.calls, {}, [&](const Call* call) { return MomentOf(*call, stage); });
        return stage;
    }

    std::vector<Way> ReadWays(const Animator& animator, const std::vector<Transition>& transitions) {
        std::vector<Way> ways;
        for (const Transition& transition : transitions) {
            Way way{FindState(animator, transition.to), {}, transition.after, transition.fade};
            for (const std::string_view text : SplitList(transition.when))
                way.conditions.push_back(ReadCondition(text));
            if (way.after < 0) way.after = way.conditions.empty() ? 1 : 0;
            ways.push_back(std::move(way));
        }
        return ways;
    }

    static size_t FindState(const Animator& animator, std::string_view name) {
        const auto found = std::ranges::find(animator.states, name, &State::name);
        if (found == animator.states.end())
            throw FormatError("An Animator has no state \"" + std::string(name) + "\"");
        return static_cast<size_t>(found - animator.states.begin());
    }

    Condition ReadCondition(std::string_view text) {
        // "Shown" keeps this '!', "!Shown" becomes '=' with the value 0, and "Stars > 2" becomes
        // '>' with 2 and the name "Stars".
        Condition condition{0, '!', 0};
        const size_t sign = text.find_first_of("<>=");
        if (sign != text.npos) {
            condition.relation = text[sign];
            const std::string_view number =
                text.substr(std::min(text.find_first_not_of(' ', sign + 1), text.size()));
            // from_chars does not skip leading spaces, so they were cut off before.
            const auto read = std::from_chars(number.data(), number.data() + number.size(), condition.value);
            if (read.ec != std::errc())
                throw FormatError("\"" + std::string(text) + "\" compares with no number");
            text = text.substr(0, text.find_last_not_of(' ', sign - 1) + 1);
        } else if (text.starts_with('!')) {
            condition.relation = '=';
            text.remove_prefix(1);
        }
        // A parameter exists only because some condition names it, and it begins at 0. Conditions
        // with the same name share one.
        if (!FindParameter(text)) parameters.push_back({std::string(text)});
        condition.parameter = static_cast<size_t>(FindParameter(text) - parameters.data());
        return condition;
    }

    Parameter* FindParameter(std::string_view name) {
        const auto found = std::ranges::find(parameters, name, &Parameter::name);
        return found == parameters.end() ? nullptr : &*found;
    }

    /// Finds all that the states move, so that a wrong name does not wait for its state.
    void Check() {
        for (Stage& stage : stages)
            for (Movement& movement : stage.movements)
                // The parts of a model come later.
                if (!movement.Begin(object) && !object.FindInChildren<ModelInstance>(true))
                    throw FormatError("State \"" + stage.state.name + "\" moves \"" + movement.path +
                                      "\", which leads nowhere");
    }

    // --- Playing

    static double MomentOf(const Call& call, const Stage& stage) {
        // A call at 0.5 in a state of 2 seconds is due at 0.25. One without a time, or in a state
        // without length, is due at 1.
        return call.at < 0 || stage.seconds <= 0 ? 1 : call.at / stage.seconds;
    }

    /// When the next call of a run is due, in normalised time; never when there is none left.
    static double NextMoment(const Run& run) {
        // With calls at 0.25 and 1 in a looping state, a nextCall of 3 means the second call of
        // the second pass: 3 / 2 gives 1, plus 1 is 2. Without looping, infinity ends every loop
        // that waits for a call.
        const size_t count = run.stage->calls.size();
        if (count == 0 || (run.nextCall >= count && !isLooping(*run.stage))) return INFINITY;
        return static_cast<double>(run.nextCall / count) +
               MomentOf(*run.stage->calls[run.nextCall % count], *run.stage);
    }

    // A state without length cannot loop, as its time could not be divided into passes.
    static bool isLooping(const Stage& stage) { return stage.state.isLooping && stage.seconds > 0; }

    void Go(size_t stage, double time, double seconds) {
        ++changes;
        const Run run{&stages[stage], time};
        if (seconds > 0) {
            // What was half way to another state stays where it is and passes into the new one from there.
            if (next.stage) {
                // The run that was fading in becomes the one that is left. Marked as done it is
                // not written any more, though its time and its calls go on until the new fade
                // ends.
                current = next;
                current.isDone = true;
            }
            next = run;
        } else {
            // Without a fade the new run replaces both, so an unfinished fade is dropped too.
            current = run;
            next = {};
        }
        fade = seconds;
        faded = 0;
    }

    void Advance(double seconds) {
        Advance(current, seconds);
        if (next.stage) Advance(next, seconds);
        faded += seconds;
        Write();

        // The count is kept from before the calls. If a handler comes to Go, the remaining calls
        // and the end of the fade below are left out, since they belong to runs that are gone.
        const int change = changes;
        CallPassed(current, change);
        if (next.stage) CallPassed(next, change);
        // Only here does the incoming run become the current one, and it keeps its time and its
        // count of calls.
        if (next.stage && changes == change && faded + tolerance >= fade) current = std::exchange(next, {});
    }

    void Advance(Run& run, double seconds) {
        // A run begins with its first step and not in Go. Calls before its starting time are
        // skipped: from 0.5, one at 0.25 is left out and one at 0.5 still comes.
        if (!run.hasBegun) {
            run.hasBegun = true;
            for (Movement& movement : run.stage->movements) movement.Begin(object);
            while (NextMoment(run) < run.time - tolerance) ++run.nextCall;
        }
        // In a state of 0.5 seconds with speed 2, a step of 0.1 adds 0.4. A state without length
        // is at its end at once.
        const double length = run.stage->seconds;
        run.time =
            length > 0 ? run.time + seconds * run.stage->state.speed / length : std::max(run.time, 1.0);
        // Rounding must not leave the time just below 1, because Write compares it with 1 exactly
        // to see whether the run is done.
        if (std::abs(run.time - 1) < tolerance) run.time = 1;
    }

    void Write() {
        if (next.stage)
            for (const Movement& movement : next.stage->movements) movement.Return();
        // A finished run was written once at its end and is then left alone, so that other code
        // can move the same objects. The next run is written after it, 0.1 seconds into a fade of
        // 0.4 with a share of 0.25. The fade is not 0 there, as Go sets a next run only for a
        // positive one.
        if (!current.isDone) Write(current, 1);
        if (next.stage)
            Write(next, static_cast<float>(std::min(faded / fade, 1.0)));
        else
            current.isDone = current.time >= 1 && !isLooping(*current.stage);
    }

    static void Write(const Run& run, float share) {
        // A looping run at 2.25 shows 0.25, any other stays at its end.
        const double time = isLooping(*run.stage) ? run.time - std::floor(run.time) : std::min(run.time, 1.0);
        for (Movement& movement : run.stage->movements)
            movement.Write(static_cast<float>(time * run.stage->seconds), share);
    }

    /// Calls what is due. A call may begin something else, which is the end of this run, or remove
    /// everything.
    void CallPassed(Run& run, int change) {
        // A long step makes up for all calls it has passed, even over several passes. The counter
        // goes up before the handler runs, so one that throws is not called again for the same
        // moment. The change is tested first, because Go may have overwritten this run.
        while (changes == change && NextMoment(run) <= run.time + tolerance)
            run.stage->calls[run.nextCall++ % run.stage->calls.size()]->handler();
    }

    bool TakeWay() {
        // During a fade no way is taken. A trigger keeps its value and can still be used
        // afterwards.
        if (next.stage) return false;
        // The ways of the state itself come before those from anywhere, and the first open one in
        // the order of the list wins.
        for (const std::vector<Way>* ways : {&current.stage->ways, &waysFromAnywhere})
            for (const Way& way : *ways) {
                if (!isOpen(way) || (ways == &waysFromAnywhere && !CanBegin(way))) continue;
                // Taking a way uses up the triggers it names. Values from Set stay.
                for (const Condition& condition : way.conditions) {
                    Parameter& parameter = parameters[condition.parameter];
                    if (std::exchange(parameter.isTrigger, false)) parameter.value = 0;
                }
                Go(way.to, 0, way.fade);
                return true;
            }
        return false;
    }

    bool isOpen(const Way& way) const {
        // Time runs on past 1 in looping states as well, so a way that opens at 1 stays open after
        // the first pass. Without conditions the time alone decides.
        return current.time + tolerance >= way.after &&
               std::ranges::all_of(way.conditions, [&](const auto& condition) {
                   const double value = parameters[condition.parameter].value;
                   switch (condition.relation) {
                       case '<':
                           return value < condition.value;
                       case '>':
                           return value > condition.value;
                       case '=':
                           return value == condition.value;
                       default:
                           return value != 0;
                   }
               });
    }

    /// Only a trigger begins the state anew that is playing.
    bool CanBegin(const Way& way) const {
        // Otherwise a way to "Open" when "IsShown" would begin that state again in every update
        // while the value holds.
        return &stages[way.to] != current.stage ||
               std::ranges::any_of(way.conditions, [&](const auto& condition) {
                   return parameters[condition.parameter].isTrigger;
               });
    }
};

// Both are defined here because the unique_ptr needs the complete Machine to destroy it.
Animator::Animator() = default;
Animator::~Animator() = default;

Animator::Machine& Animator::machine() const {
    // If reading raises an error nothing is stored, and the next use tries again.
    if (!ownMachine) ownMachine = std::make_unique<Machine>(*this);
    return *ownMachine;
}

void Animator::OnRead() {
    machine().Check();
}

void Animator::OnCreate() {
    Service<Animators>().all.emplace_back(*this);
}

void Animator::Trigger(std::string_view name) {
    if (!object().isActive()) return;
    // Set clears the mark of a trigger, so the mark has to come after it. Set also gives the
    // warning for an unknown name.
    Set(name, 1);
    if (Machine::Parameter* parameter = machine().FindParameter(name)) parameter->isTrigger = true;
}

void Animator::Set(std::string_view name, double value) {
    Machine::Parameter* parameter = machine().FindParameter(name);
    if (!parameter)
        return Log::Warning("No transition of \"" + object().name + "\" asks for \"" + std::string(name) +
                            "\"");
    parameter->value = value;
    // A plain value replaces a waiting trigger and then lasts until it is set again.
    parameter->isTrigger = false;
}

double Animator::Get(std::string_view name) const {
    const Machine::Parameter* parameter = machine().FindParameter(name);
    return parameter ? parameter->value : 0;
}

const std::string& Animator::currentState() const {
    // During a fade this is still the state that is being left, and normalisedTime belongs to it
    // too.
    return machine().current.stage->state.name;
}

double Animator::normalisedTime() const {
    return machine().current.time;
}

void Animator::Play(std::string_view state, double normalisedTime, double fade) {
    // An unknown name raises a FormatError before anything has changed.
    machine().Go(Machine::FindState(*this, state), normalisedTime, fade);
}

void Animator::Reset() {
    // Names and places stay, since the conditions hold indices into this list.
    for (Machine::Parameter& parameter : machine().parameters) parameter = {parameter.name};
    machine().Go(0, 0, 0);
}

void Animator::Update(double seconds) {
    // This speed also shortens or stretches fades, while the speed of a state changes only its own
    // run.
    machine().Advance(seconds * speed);
    // The step of 0 begins the new state and writes it in the same frame, with calls due at its
    // start. At most one way is taken in an update.
    if (machine().TakeWay()) machine().Advance(0);
}

}  // namespace Engine
