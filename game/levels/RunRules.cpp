#include "game/levels/RunRules.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/data/FormatError.h"
#include "game/levels/Level.h"
#include "game/levels/RaceBounds.h"
#include "game/levels/TrackRules.h"
#include "game/physics/PhysicsSystem.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/Replay.h"
#include "game/simulation/ReplayFinish.h"

#include <algorithm>
#include <cmath>

using Engine::FormatError;
using Engine::Vector2;

namespace {

// In metres and seconds.
const float gravity = -PhysicsScale::ToMetres(VerletPhysics::PhysicsSystem::defaultGravity.y);
constexpr float topSpeed = 40;      // on level ground; the best bike reaches 29
constexpr float fastestFall = 450;  // from the highest place of any track to the deepest one
constexpr float farthestBack = RaceBounds::farthestBack + 10;  // behind the start line
constexpr float runOut = RaceBounds::runOut + 10;              // behind the finish line
constexpr float widest = 3;           // from the frame to any other part of the bike or its rider
constexpr float deepest = 2.5f;       // of a wheel in the ground, for a moment after such a fall
constexpr float lyingStill = 0.1f;    // who has fallen moves no more from one frame to the next
constexpr float slack = 0.5f;         // on the way from one frame to the next
constexpr float atRest = 0.25f;       // metres per second; the gate holds the front wheel until he starts
constexpr float largestLead = 1e-3f;  // of a frame: the clock of a race is slow at first, by less than that
constexpr float largestDelay = 0.5f;  // after a quarter of an hour; each minute or two lacks a frame
constexpr float putBack = 9;  // at most so far ahead of a fall, or of the start line, he goes on after it
constexpr auto shortestFall = static_cast<size_t>(RaceBounds::secondsAsRagdoll * 15);  // frames until he does
constexpr float wall = 1;    // a wheel is pressed so far into an upright one
constexpr float nearby = 3;  // what happens between two frames is seen in the next one, a little farther on

void Require(bool isPossible, const char* why) {
    if (!isPossible) throw FormatError(why);
}

void RequireWhole(const PlayerSnapshot& frame) {
    const Vector2& place = frame.bike.frame.position;
    for (const Vector2& part : {frame.bike.rearWheel.position, frame.bike.frontWheel.position,
                                frame.rider.position, frame.centerOfMass})
        Require(glm::distance(part, place) <= widest, "the bike is torn apart");
    for (const Vector2& speed : {frame.bike.frame.velocity, frame.bike.rearWheel.velocity,
                                 frame.bike.frontWheel.velocity, frame.rider.velocity})
        Require(glm::length(speed) <= fastestFall, "something flies away");
}

}  // namespace

RunRules::RunRules(LevelData level) : course(std::move(level)) {
    BuildCourse(course.trackData, Level::vertexSpacing);
}

std::pair<float, float> RunRules::GroundAround(float x, float reach) const {
    const std::vector<float>& heights = course.trackData.cachedHeights;
    const auto sampleAt = [&](float place) {
        const float sample = (place + course.startLinePosition()) / Level::vertexSpacing;
        return heights.begin() +
               static_cast<ptrdiff_t>(std::clamp(sample, 0.0f, static_cast<float>(heights.size() - 1)));
    };
    const auto [lowest, highest] = std::minmax_element(sampleAt(x - reach), sampleAt(x + reach) + 1);
    return {*lowest, *highest};
}

bool RunRules::IsFlying(const PlayerSnapshot& frame) const {
    constexpr float clearance = 0.5f, reach = 1;  // from a wheel's centre to whatever could push him
    const auto isFree = [&](const Vector2& wheel) {
        return wheel.y > GroundAround(wheel.x, reach).second + clearance;
    };
    return !frame.isCrashing && isFree(frame.bike.rearWheel.position) &&
           isFree(frame.bike.frontWheel.position);
}

void RunRules::RequireFit(const Replay& run) const {
    const std::vector<PlayerSnapshot>& frames = run.snapshots;
    Require(!frames.empty(), "it has no frames");
    Require(frames.front().bike.frame.position.x <= 0, "it does not begin behind the start line");
    for (size_t i = 0; i < frames.size(); ++i) {
        RequireWhole(frames[i]);
        RequirePlace(frames[i]);
        const float time = frames[i].timestamp, due = static_cast<float>(i) * Replay::secondsPerFrame;
        Require(time >= due - largestLead && time <= due + largestDelay,
                "its frames do not follow each other");
    }
    // Whoever rolled where the ground has gone since seems to fly.
    const auto hovers = [&](const PlayerSnapshot& frame) {
        return (frame.hasFrontWheelContact || frame.hasRearWheelContact) && IsFlying(frame);
    };
    if (std::ranges::any_of(frames, hovers)) RequireFlights(frames);
    if (run.header.didFinish) RequireFinish(run);
}

void RunRules::RequireRidden(const Replay& run) const {
    RequireFit(run);
    const std::vector<PlayerSnapshot>& frames = run.snapshots;
    // Else whoever leaves out the first frames of another run would be faster.
    Require(frames.front().bike.frontWheel.velocity.x <= atRest, "it does not begin at the gate");

    float highest = frames.front().bike.frame.position.y, farthest = 0;
    size_t fall = 0;  // frames since he fell
    float fallX = 0;  // how far he came with it; a wall may throw him back
    for (size_t i = 0; i < frames.size(); ++i) {
        const PlayerSnapshot &frame = frames[i], &last = frames[i == 0 ? 0 : i - 1];
        highest = std::max(highest, frame.bike.frame.position.y);
        const float x = frame.bike.frame.position.x;
        farthest = std::max(farthest, x);
        if (!IsWay(last, frame, highest)) {
            Require(fall >= shortestFall && x <= fallX + putBack, "it is faster than any bike");
            fall = 0;  // he may fall again at once
        }
        Require(frame.isCrashing || fall == 0 || fall >= shortestFall, "nobody gets up so soon");
        fall = frame.isCrashing ? fall + 1 : 0;
        fallX = std::max(fall > 1 ? fallX : 0, x);
    }
    // Who never gets on from a wall can be squeezed there again and again.
    if (run.header.didFinish) RequireEngine(frames);
    RequireFlights(frames);
    Require(run.header.distanceTraveled <= farthest + nearby, "it does not come as far as it tells");
}

void RunRules::RequirePlace(const PlayerSnapshot& frame) const {
    const float x = frame.bike.frame.position.x;
    Require(x >= -farthestBack && x <= course.finishLinePosition() + runOut, "it leaves the course");
    Require(std::abs(frame.lap) <= course.trackData.laps + 5, "nobody rides so many laps");
    if (frame.isCrashing) return;  // he may have fallen into a wall
    for (const Vector2& wheel : {frame.bike.rearWheel.position, frame.bike.frontWheel.position})
        Require(wheel.y >= GroundAround(wheel.x, wall).first - deepest, "it goes through the ground");
}

// He is as fast as his engine makes him, and as all that he has come down since he was highest.
bool RunRules::IsWay(const PlayerSnapshot& from, const PlayerSnapshot& to, float highest) {
    const float way = glm::distance(to.bike.frame.position, from.bike.frame.position);
    if (from.isCrashing && to.isCrashing) return way <= lyingStill;
    const float fall = highest - to.bike.frame.position.y;
    const float speed = std::sqrt(topSpeed * topSpeed + 2 * gravity * fall);
    return way <= speed * (to.timestamp - from.timestamp) + slack;
}

// On the ground a bike gets no faster than its engine drives it, and on level ground that ends at 29 metres
// per second. What it gains in speed and height together tells how hard it was pushed on its way.
void RunRules::RequireEngine(const std::vector<PlayerSnapshot>& frames) {
    constexpr size_t stretch = 30;              // frames
    constexpr float best = 13, least = 2;       // metres per second squared; the best bike reaches 14 and 0
    constexpr float falling = 24, fallen = 32;  // metres per second between which the push grows weaker
    constexpr float spring = 2;                 // what a suspension gives back, in joules for each kilogram
    constexpr float shortest = 8;               // metres
    constexpr float mostSurplus = 6;  // frames of twice that push: a steep edge can squeeze a bike away
    std::vector<float> way{0};
    for (size_t i = 1; i < frames.size(); ++i)
        way.push_back(way.back() + glm::distance(frames[i].centerOfMass, frames[i - 1].centerOfMass));
    const auto energyAt = [&](size_t i) {
        const float speed = (way[i + 1] - way[i - 1]) / (frames[i + 1].timestamp - frames[i - 1].timestamp);
        return speed * speed / 2 + gravity * frames[i].centerOfMass.y;
    };
    float surplus = 0;
    size_t ridden = 0;  // frames since he was put onto his bike
    for (size_t i = 0; i + 1 < frames.size(); ++i) {
        ridden = frames[i].isCrashing ? 0 : ridden + 1;
        if (ridden == 0) surplus = 0;
        if (ridden < stretch + 2) continue;
        const size_t from = i - stretch;
        const float length = way[i] - way[from];
        if (length < shortest) continue;  // he trembles in a pit
        const float speed = length / (frames[i].timestamp - frames[from].timestamp);
        const float push = std::clamp(best * (fallen - speed) / (fallen - falling), least, best);
        surplus += std::max((energyAt(i) - energyAt(from)) / (push * length + spring) - 1, 0.0f);
        Require(surplus <= mostSurplus, "no engine drives it so hard");
    }
}

// A run that is played too fast falls too fast.
void RunRules::RequireFlights(const std::vector<PlayerSnapshot>& frames) const {
    constexpr size_t takeOff = 4, shortestHalf = 4, longestHalf = 30;  // frames
    constexpr size_t longestPush = 20;  // until he falls: what is left of a suspension can push him
    size_t flight = 0, pushed = 0;
    for (size_t i = 0; i < frames.size(); ++i) {
        if (frames[i].isCrashing) pushed = 0;
        flight = IsFlying(frames[i]) ? flight + 1 : 0;
        if (flight < takeOff + 2 * shortestHalf) continue;
        const size_t half = std::min((flight - takeOff) / 2, longestHalf);
        pushed += !IsFalling(frames[i - 2 * half], frames[i - half], frames[i]);
        Require(pushed <= longestPush, "it flies as nothing can");
    }
}

// In the air only gravity makes him faster or slower.
bool RunRules::IsFalling(const PlayerSnapshot& from, const PlayerSnapshot& middle, const PlayerSnapshot& to) {
    constexpr float tolerance = 0.7f;  // metres per second: whoever leans moves his weight
    const Vector2 first = (middle.centerOfMass - from.centerOfMass) / (middle.timestamp - from.timestamp);
    const Vector2 second = (to.centerOfMass - middle.centerOfMass) / (to.timestamp - middle.timestamp);
    const float time = (to.timestamp - from.timestamp) / 2;
    return glm::distance(second, first - Vector2(0, gravity * time)) <= tolerance;
}

void RunRules::RequireFinish(const Replay& run) const {
    Require(IsFinishTrue(run), "it does not reach the finish at its time");
    FinishTimeOf(run);
}

// There are two steps to a frame. Where the wheels were one step before it, their speed tells.
float RunRules::FinishTimeOf(const Replay& run) const {
    constexpr double step = Engine::Clock::fixedStep, finest = 1.0 / 32768;  // seconds
    const auto reachAt = [](const PlayerSnapshot& frame, double earlier) {
        const auto at = [&](const PlayerSnapshot::Bike::Wheel& wheel) {
            return static_cast<double>(wheel.position.x) - static_cast<double>(wheel.velocity.x) * earlier;
        };
        return std::max(at(frame.bike.rearWheel), at(frame.bike.frontWheel));
    };
    const double finish = course.finishLinePosition();
    // Who falls right there can be thrown back before the next frame.
    const auto behind = std::ranges::find_if(run.snapshots, [&](const PlayerSnapshot& frame) {
        return std::max(reachAt(frame, 0), reachAt(frame, step)) > finish;
    });
    Require(behind != run.snapshots.begin() && behind != run.snapshots.end(), "it ends before the finish");
    double time = behind->timestamp, way = step, to = reachAt(*behind, 0), from = reachAt(*behind, step);
    if (from > finish) {
        time -= step;
        way = time - static_cast<double>(std::prev(behind)->timestamp);
        to = std::exchange(from, reachAt(*std::prev(behind), 0));
    }
    // The clock of the race sees him a step later.
    time += step - way * (to - finish) / (to - from);
    return static_cast<float>(std::round(time / finest) * finest);
}

bool RunRules::Fits(const Replay& run) const {
    try {
        RequireFit(run);
        return true;
    } catch (const FormatError& error) {
        Engine::Log::Warning("A run is left out: " + std::string(error.what()));
        return false;
    }
}
