#pragma once

#include "game/levels/LevelData.h"

#include <utility>
#include <vector>

struct PlayerSnapshot;

/// Which runs fit a track, and which of them somebody can have ridden. Whatever others send passes here: no
/// loop and no memory may depend on a number of a run or a track that was never looked at.
///
/// The limits come from what bikes and gravity can do, and leave room for better bikes than there are: it is
/// worse to refuse a run that somebody has ridden than to believe one that was made up with care.
class RunRules {
public:
    /// Raises an Engine::FormatError when nobody can ride the track at all.
    explicit RunRules(LevelData level);

    /// Raises an Engine::FormatError that says what is impossible about a run. One that tells of a finish has
    /// to come there at its time. So a server judges what it is sent.
    void RequireRidden(const Replay& run) const;
    /// Whether a run lies on the track as it is: on a player's device nobody has to prove how he rode. The
    /// log tells why it does not.
    bool Fits(const Replay& run) const;
    /// When a run crosses the finish line, in seconds, as its frames tell it: a header can claim anything. As
    /// exact as the clock of a race, and always the same for the same frames. Raises an Engine::FormatError
    /// when it does not come there.
    float FinishTimeOf(const Replay& run) const;

private:
    /// The lowest and the highest ground within so many metres of an x, which counts from the start line.
    std::pair<float, float> GroundAround(float x, float reach) const;
    void RequireFit(const Replay& run) const;
    bool IsFlying(const PlayerSnapshot& frame) const;
    void RequirePlace(const PlayerSnapshot& frame) const;
    static bool IsWay(const PlayerSnapshot& from, const PlayerSnapshot& to, float highest);
    static void RequireEngine(const std::vector<PlayerSnapshot>& frames);
    void RequireFlights(const std::vector<PlayerSnapshot>& frames) const;
    static bool IsFalling(const PlayerSnapshot& from, const PlayerSnapshot& middle, const PlayerSnapshot& to);
    void RequireFinish(const Replay& run) const;

    LevelData course;
};
