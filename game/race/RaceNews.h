#pragma once

class GameMode;

/// What happens in a race, for those who stand above it: lessons, goals, the menus. Nothing is told while the
/// player only watches a run.
struct RaceNews {
    enum class Moment {
        Ready,    ///< everybody stands behind the gate, at first and after each restart
        Start,    ///< the gate drops
        Crash,    ///< the player was thrown off
        Restart,  ///< he goes back to the gate
        Finish,   ///< he is through the finish
        Leave     ///< the race is about to go
    };
    GameMode& mode;
    Moment moment;
};
