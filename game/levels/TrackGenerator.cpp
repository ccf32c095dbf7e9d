/*
 * Makes a lap out of obstacles laid end to end. Generate draws them at random through Choose and
 * keeps count of length and height, and Build turns the list into points by way of Line, which
 * remembers where the ground has got to. Each piece begins and ends level, so any one can follow
 * any other. Build itself uses no chance: the same obstacles give the same track.
 */
#include "game/levels/TrackGenerator.h"

#include <algorithm>
#include <cmath>

using Kind = TrackObstacle::Kind;

namespace {

// A ramp is as steep as it takes to fly over a gap at full speed and to come down on the ramp behind it.
float RampSlope(float gap) {
    constexpr float fullSpeed = 18, gravity = 9.8f, margin = 5;
    // A gap of 20 gives 25 * 9.8 / 648, about 0.38; one of 7 would give 0.18 and is raised to
    // 0.22. The lower bound also keeps ramps, whose length is divided by this slope, from growing
    // without end.
    return std::clamp((gap + margin) * gravity / (2 * fullSpeed * fullSpeed), 0.22f, 0.5f);
}

// The ground line as it grows: a list of places with the slope on either side.
class Line {
public:
    void SetMaterial(TrackMaterial newMaterial) {
        material = newMaterial;
        // A point's material counts from that point on, so the last knot, where the next piece
        // begins, has to change too.
        if (!knots.empty()) knots.back().material = material;
    }

    // Goes on by a distance and a height. Different slopes make an edge.
    void Add(float distance, float height, float slopeBefore, float slopeBehind) {
        const Knot last = knots.empty() ? Knot{} : knots.back();
        knots.push_back({last.x + distance, last.y + height, slopeBefore, slopeBehind, material});
    }
    void Add(float distance, float height, float slope = 0) { Add(distance, height, slope, slope); }

    // Ramps curve like a parabola, so they are twice as long as their edge is steep.
    void RampUp(float height, float slope, float slopeBehind) {
        // The slope grows evenly from 0, so its mean is half the final one: a height of 3 at a
        // slope of 0.4 takes 15 m. The knot before must be level behind.
        Add(2 * height / slope, height, slope, slopeBehind);
    }
    void RampDown(float height, float slope) { Add(2 * height / slope, -height); }

    TrackPoints ToPoints() const {
        TrackPoints points;
        for (size_t i = 0; i < knots.size(); ++i) {
            const Knot& knot = knots[i];
            // Handles take 0.3 of the way to the neighbour, so the two in a stretch never overlap
            // and the curve has one height at each x. The outer ends have no neighbour and use 3
            // instead.
            const float before = i > 0 ? knot.x - knots[i - 1].x : 3;
            const float behind = i + 1 < knots.size() ? knots[i + 1].x - knot.x : 3;
            points.push_back(std::make_shared<TrackPoint>(TrackPoint{{knot.x, knot.y, 0},
                                                                     Handle(-0.3f * before, knot.slopeBefore),
                                                                     Handle(0.3f * behind, knot.slopeBehind),
                                                                     knot.material}));
        }
        return points;
    }

private:
    struct Knot {
        float x = 0;
        float y = 0;
        float slopeBefore = 0;
        float slopeBehind = 0;
        TrackMaterial material = TrackMaterial::Dirt;
    };

    static Engine::Vector3 Handle(float length, float slope) {
        // A negative length times 0 would be -0, so level handles get a plain 0.
        return {length, slope == 0 ? 0 : length * slope, 0};
    }

    std::vector<Knot> knots;
    TrackMaterial material = TrackMaterial::Dirt;
};

void AddHill(Line& line, float length, float height) {
    line.Add(length / 2, height);
    line.Add(length / 2, -height);
}

void AddTable(Line& line, float length, float height) {
    const float slope = RampSlope(length);
    // The edge is steep before and level behind, the next one the other way round. With length 20
    // and height 3 each ramp takes about 16 m, so the whole piece is some 52 m long.
    line.RampUp(height, slope, 0);
    line.Add(length, 0, 0, -slope);
    line.RampDown(height, slope);
}

void AddJump(Line& line, float length, float height) {
    // Who falls short rolls through the hollow.
    const float slope = RampSlope(length), depth = std::min(height, length * 0.15f);
    line.RampUp(height, slope, -slope);
    // The depth is at most the height, so the hollow does not reach below the foot of the ramp. A
    // length of 7 and a height of 1.2 give a depth of 1.05.
    line.Add(length / 2, -depth);
    line.Add(length / 2, depth, slope, -slope);
    line.RampDown(height, slope);
}

void AddStepUp(Line& line, float length, float height) {
    const float slope = RampSlope(length), ramp = height / 2;
    line.RampUp(ramp, slope, -slope);
    line.Add(length / 2, -ramp / 2);
    // Brings the sum to the full height: for 2 the ground goes up 1, down 0.5 and up 1.5. This
    // piece ends higher than it began.
    line.Add(length / 2, height - ramp / 2, slope, 0);
}

void AddWhoops(Line& line, float length, float height) {
    // The length is shared out evenly, so it is kept whatever the rounding: 12 m become two hills
    // of 6 m. At least one hill avoids a division by 0.
    const int count = std::max(1, static_cast<int>(std::lround(length / 5)));
    for (int i = 0; i < count; ++i) AddHill(line, length / static_cast<float>(count), height);
}

}  // namespace

TrackData TrackGenerator::Build(const std::vector<TrackObstacle>& obstacles, int laps) {
    Line line;
    // The lap's first point has to lie at x = 0, as TrackData expects.
    line.Add(0, 0);
    for (const TrackObstacle& obstacle : obstacles) {
        line.SetMaterial(obstacle.material);
        switch (obstacle.kind) {
            case Kind::Straight:
                line.Add(obstacle.length, obstacle.height);
                break;
            case Kind::Hill:
                AddHill(line, obstacle.length, obstacle.height);
                break;
            case Kind::Table:
                AddTable(line, obstacle.length, obstacle.height);
                break;
            case Kind::Jump:
                AddJump(line, obstacle.length, obstacle.height);
                break;
            case Kind::StepUp:
                AddStepUp(line, obstacle.length, obstacle.height);
                break;
            case Kind::Whoops:
                AddWhoops(line, obstacle.length, obstacle.height);
                break;
        }
    }
    TrackData track;
    track.points = line.ToPoints();
    track.laps = laps;
    return track;
}

TrackObstacle TrackGenerator::Choose(Kind kind, const Settings& settings) {
    // One size sets both length and height, so long jumps are also high ones. A difficulty of 0.5
    // gives sizes from 0.3 to 0.7, and jumps of 10.9 to 16.1 m.
    const float size = std::clamp(settings.difficulty + random.Float(-0.2f, 0.2f), 0.0f, 1.0f);
    const auto between = [size](float easy, float hard) { return easy + (hard - easy) * size; };
    TrackObstacle obstacle{kind, 0, 0, TrackMaterial::Dirt};
    switch (kind) {
        case Kind::Straight:
            obstacle.length = random.Float(10, 24);
            obstacle.height = obstacle.length * random.Float(-0.08f, 0.08f);
            break;
        case Kind::Hill:
            obstacle.length = random.Float(22, 38);
            obstacle.height = obstacle.length * between(0.07f, 0.11f);
            break;
        case Kind::Table:
        case Kind::Jump:
            obstacle.length = between(7, 20);
            obstacle.height = between(1.2f, 3);
            break;
        case Kind::StepUp:
            obstacle.length = between(8, 16);
            obstacle.height = between(1.5f, 3.5f);
            break;
        case Kind::Whoops:
            // A multiple of 5 m, so that AddWhoops makes each hill 5 m long.
            obstacle.length = 5 * static_cast<float>(random.Int(4, 8));
            obstacle.height = between(0.3f, 0.7f);
            break;
    }
    // Ramps stay firm, so that a run-up decides how far one flies.
    const bool canBeLoose = kind == Kind::Straight || kind == Kind::Hill || kind == Kind::Whoops;
    if (canBeLoose && random.Float() < settings.looseGround)
        obstacle.material = random.Int(0, 3) < 2 ? TrackMaterial::Sand : TrackMaterial::Mud;
    return obstacle;
}

TrackData TrackGenerator::Generate(const Settings& settings) {
    // A lap begins and ends on level dirt, for the start and for the joint between two laps.
    const TrackObstacle level{Kind::Straight, 20, 0, TrackMaterial::Dirt};
    std::vector<TrackObstacle> obstacles{level};
    float length = 2 * level.length, height = 0;
    const auto add = [&](const TrackObstacle& obstacle) {
        // Built on its own just to be measured, since ramps make a piece longer than its
        // obstacle's length says.
        const TrackData piece = Build({obstacle}, 1);
        length += piece.lapLength();
        height += piece.points.back()->position.y;
        obstacles.push_back(obstacle);
    };

    Kind last = Kind::Straight;
    // The length is aimed at, not met exactly: the last pieces may go beyond it. At 80 or less no
    // piece is added, and the lap is the two level ones, 40 m.
    while (length + 40 < settings.length) {  // most pieces are longer than that
        Kind next;
        // Straights in between do not change last, so the same kind does not come twice in a row
        // even across one.
        do next = static_cast<Kind>(random.Int(1, 6));  // anything but a straight
        while (next == last);
        add(Choose(last = next, settings));
        // Behind small ones the next may follow at once: a rhythm to learn.
        if ((last == Kind::Whoops || last == Kind::StepUp) && random.Float() < 0.5f) continue;

        TrackObstacle straight = Choose(Kind::Straight, settings);
        // Leads back to height 0 before the lap drifts far up or down. Five extra metres for each
        // metre of height keep this slope gentler than 1 in 5.
        if (std::abs(height) > 3) {
            straight.height = -height;
            straight.length += 5 * std::abs(height);
        }
        add(straight);
    }
    // The lap must end at the height where it began, or each further lap would start higher or
    // lower than the one before. A height of 3 left over takes a straight of 25 m.
    if (height != 0) add({Kind::Straight, 10 + 5 * std::abs(height), -height, TrackMaterial::Dirt});
    obstacles.push_back(level);
    return Build(obstacles, settings.laps);
}
