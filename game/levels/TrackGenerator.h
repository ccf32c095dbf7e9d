#pragma once

#include "engine/core/Random.h"
#include "game/levels/TrackData.h"

/// A piece of track. Lengths and heights are in metres; ramps are as long as their height needs.
struct TrackObstacle {
    enum class Kind {
        Straight,  ///< a flat piece, or with a height a smooth way up or down to another level
        Hill,      ///< a round one to roll over or, with speed, to fly from
        Table,     ///< a ramp up, a flat top of this length, a ramp down to land on
        Jump,      ///< two ramps with a hollow of this length between them
        StepUp,    ///< a ramp in front of a higher level, this length away
        Whoops,    ///< a row of small bumps over this length
    };

    Kind kind = Kind::Straight;
    float length = 0;
    float height = 0;
    TrackMaterial material = TrackMaterial::Dirt;
};

/// Makes tracks that can be ridden at any speed and are fun at full speed. The same seed gives the same
/// track.
class TrackGenerator {
public:
    struct Settings {
        float length = 400;  ///< of a lap in metres, give or take an obstacle
        int laps = 2;
        float difficulty = 0.5f;   ///< 0 for short and low obstacles to 1 for long and high ones
        float looseGround = 0.3f;  ///< the share of obstacles on sand or mud
    };

    explicit TrackGenerator(uint64_t seed) : random(seed) {}

    TrackData Generate(const Settings& settings);

    /// Lines up obstacles. A lap should end at the height at which it began, or each lap lies higher than the
    /// last.
    static TrackData Build(const std::vector<TrackObstacle>& obstacles, int laps);

private:
    TrackObstacle Choose(TrackObstacle::Kind kind, const Settings& settings);

    Engine::Random random;
};
