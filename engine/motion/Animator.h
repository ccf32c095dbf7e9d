#pragma once

#include "engine/core/Event.h"
#include "engine/data/Describe.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// Plays the states of an object, of which there is always one: a popup that opens and closes, a toast that
/// comes and goes, a rider on his bike. It moves its own object and what is below it:
///
///     <Animator isUnscaled="true">
///         <states name="Closed"/>
///         <states name="Open">
///             <moves what="Panel/scale" keys="0 0.86, $popupOpen 1 BackOut"/>
///             <calls handler="OnOpened"/>
///             <transitions to="Closed" when="!IsShown" fade="0.1"/>
///         </states>
///         <transitions to="Open" when="IsShown"/>
///     </Animator>
///
/// It begins with the first state. While its object is inactive it stands still and keeps its state. What a
/// state does not move stays as it was, and a state that has ended no longer holds what it moved.
class Animator : public Component {
public:
    /// A value that runs through keys, as Movement.h explains them. Before its first key it is on its way
    /// there from where it was when the state began.
    struct Move {
        std::string what;
        std::string keys;
        ENGINE_DESCRIBE(Move, (), what, keys)
    };
    /// An operation of a component that is called when the state comes by.
    struct Call {
        Event<> handler;
        float at = -1;  ///< seconds from the beginning; at the end when negative
        ENGINE_DESCRIBE(Call, (), handler, at)
    };
    /// The way to another state.
    struct Transition {
        std::string to;
        /// What must hold, with commas between: "Shown", "!Shown", "Stars > 2", also with "<" and "=".
        std::string when;
        /// The normalised time from which on it is open. When negative: at the end without conditions, else
        /// at once.
        float after = -1;
        float fade = 0;  ///< seconds in which one state passes into the other
        ENGINE_DESCRIBE(Transition, (), to, when, after, fade)
    };
    struct State {
        std::string name;
        std::string clip;   ///< one of the model beside the animator, if any
        float seconds = 0;  ///< its length, unless its last key, its last call or its clip needs more
        float speed = 1;
        bool isLooping = false;
        std::vector<Move> moves;
        std::vector<Call> calls;
        std::vector<Transition> transitions;
        ENGINE_DESCRIBE(State, (), name, clip, seconds, speed, isLooping, moves, calls, transitions)
    };

    std::vector<State> states;  ///< set before its first use, like the transitions
    /// From any state. One leads to the state that is playing only by a trigger.
    std::vector<Transition> transitions;
    float speed = 1;          ///< 0 stands still
    bool isUnscaled = false;  ///< goes on while the game is paused

    // --- Parameters: those that conditions name

    /// Holds until a transition has used it. An inactive object does not hear it.
    void Trigger(std::string_view parameter);
    /// A number, or true and false.
    void Set(std::string_view parameter, double value);
    double Get(std::string_view parameter) const;

    // --- What is playing

    const std::string& currentState() const;
    /// How much of the current state has passed: 1 at its end, and on from there.
    double normalisedTime() const;

    /// Goes to a state, within the seconds of a fade. It begins at a normalised time, without the calls
    /// before that, and shows with the next update.
    void Play(std::string_view state, double normalisedTime = 0, double fade = 0);
    /// Goes back to the first state and sets all parameters to 0.
    void Reset();
    /// Plays on by a time in seconds, now. With 0 the object looks as the state says. Every frame does it by
    /// itself.
    void Update(double seconds);

    Animator();
    ~Animator() override;
    void OnCreate() override;
    /// Raises a FormatError for what leads nowhere.
    void OnRead();

    ENGINE_DESCRIBE(Animator, (Component), states, transitions, speed, isUnscaled)

private:
    struct Machine;
    Machine& machine() const;

    mutable std::unique_ptr<Machine> ownMachine;  ///< made from the states at their first use
};

}  // namespace Engine
