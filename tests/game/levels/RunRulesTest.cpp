/*
 * Checks which recorded runs the rules of a level accept. Shipped runs and runs ridden here by
 * computer drivers have to pass RequireRidden, while copies that were sped up, moved or cut have
 * to end in a FormatError. A LevelData is read or built first, RunRules is made from it, and the
 * runs are then put to it one by one. Each altered run starts from one that passes, so that a
 * refusal can be put down to the change.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/data/FormatError.h"
#include "engine/math/Scalar.h"
#include "game/levels/Level.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/RivalRuns.h"
#include "game/levels/RunRules.h"
#include "game/race/DriverRace.h"
#include "game/race/GameMode.h"
#include "game/race/PlayerAI.h"
#include "game/simulation/Bike.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerPhysics.h"
#include "server/GameData.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include <gtest/gtest.h>

using namespace Engine;
using BackEnd::GameData::File;
using BackEnd::GameData::ReadLevel;

namespace {

// All parts of the bike and its rider.
void Move(PlayerSnapshot& frame, const Vector2& way) {
    // If one of these places stayed behind, a moved run would be refused for a torn bike and no
    // longer for where it rides.
    for (Vector2* place : {&frame.bike.frame.position, &frame.bike.rearWheel.position,
                           &frame.bike.frontWheel.position, &frame.rider.position, &frame.centerOfMass})
        *place += way;
}

// Falls again and again, and gets on with full throttle.
class ClumsyRider : public PlayerAI {
public:
    // Steps are counted only once the gate is open, so the first fall comes 390 steps after that.
    // He compares the angle of his frame with the slope 5 m ahead: with a level frame and a rise
    // of 20 degrees, turn is 20 and he leans left; within 10 degrees he does not lean.
    PhysicsInput HandleInput() override {
        constexpr int stepsBetweenFalls = 390;
        constexpr float ahead = 5, tolerance = 10;  // metres, degrees
        if (!player->isStartGateOpen()) return {};
        PlayerPhysics& physics = *player->physics;
        if (++steps % stepsBetweenFalls == 0) physics.bike->Crash();
        const float x = PhysicsScale::ToMetres(physics.bike->centerOfMass).x;
        const Vector3 slope = player->level->levelData().trackData.GetTangent(x + ahead);
        const float turn = DeltaAngle(physics.frameAngle(), glm::degrees(std::atan2(slope.y, slope.x)));
        return {.throttle = true, .leanLeft = turn > tolerance, .leanRight = turn < -tolerance};
    }

private:
    int steps = 0;
};

}  // namespace

// They have to stay such that the server takes them and others race against them.
TEST(RunRules, TakeAllRunsOfTheGame) {
    size_t count = 0;
    const auto check = [&](const std::filesystem::path& file, const RivalRuns::Runs& rivals) {
        const LevelData level = LevelDataFormat::ReadShipped(nullptr, ReadFile(file));
        const RunRules rules(level);
        for (const auto& runs : {level.replays, rivals})
            for (const auto& run : runs) {
                EXPECT_NO_THROW(rules.RequireRidden(*run)) << file << " " << run->header.finishTime;
                EXPECT_NEAR(rules.FinishTimeOf(*run), run->header.finishTime, 0.0001f) << file;
                ++count;
                // Without every second frame it is twice as fast, whatever it tells of jumps.
                Replay fast = *run;
                // Frame i gets what frame 2i shows but keeps its own time. Of 7 frames, 0, 2, 4
                // and 6 remain, at the times of 0 to 3; of 8 the same ones remain and 7 is
                // dropped.
                for (size_t i = 1; 2 * i < run->snapshots.size(); ++i) {
                    const float time = fast.snapshots[i].timestamp;
                    fast.snapshots[i] = run->snapshots[2 * i];
                    fast.snapshots[i].timestamp = time;
                    fast.snapshots[i].dontInterpolate = true;
                }
                fast.snapshots.resize((run->snapshots.size() + 1) / 2);
                // The header is halved too, or the run could be refused merely because it
                // disagrees with its frames.
                fast.header.finishTime /= 2;
                EXPECT_THROW(rules.RequireRidden(fast), FormatError) << file;
                // The places are still those of a real ride on this track, so it fits although its
                // pace is impossible.
                EXPECT_TRUE(rules.Fits(fast)) << file;
            }
    };
    for (const std::string& id : BackEnd::GameData::Levels())
        check(File(BackEnd::GameData::FileOf(id)), RivalRuns::Read(ReadFile(File(RivalRuns::FileOf(id)))));
    for (const auto& track : std::filesystem::directory_iterator(File("Levels/Built/Data"))) check(track, {});
    // With no levels or no runs the loops above would check nothing and still pass.
    EXPECT_GT(count, 400u);
}

// Else a small file would keep whoever reads it busy for long.
TEST(RunRules, NoTrackHasPointsWithoutEnd) {
    LevelData level;
    // The copies all lie on the last point, so the track gets more points without getting longer.
    // A new level needs at least one point for this.
    const TrackPoint last = *level.trackData.points.back();
    while (level.trackData.points.size() < 100'000)
        level.trackData.points.push_back(std::make_shared<TrackPoint>(last));
    EXPECT_THROW(const RunRules rules(level), FormatError);
    EXPECT_THROW(LevelDataFormat::Read(nullptr, LevelDataFormat::Write(level)), FormatError);
}

// Good and bad drivers on the fastest bike, also down cliffs that nobody would build.
TEST(RunRules, TakeWhateverIsRidden) {
    const Application application;
    LevelData cliffs;
    cliffs.trackData.points.clear();
    // The first pair fixes the type for the bare braces after it. The drops are 60 m within 1 m,
    // 60 m within 5 m and 90 m within 10 cm.
    for (const auto& [x, y] : {std::pair(0.0f, 0),
                               {40, 0},
                               {41, -60},
                               {200, -60},
                               {205, -120},
                               {400, -120},
                               {400.1f, -210},
                               {600, -210}}) {
        const TrackPoint point{{x, y, 0}, {0, 0, 0}, {0, 0, 0}};
        cliffs.trackData.points.push_back(std::make_shared<TrackPoint>(point));
    }
    int crashes = 0;
    for (const LevelData& level : {ReadLevel("zone1-04"), LevelData(cliffs)}) {
        const RunRules rules(level);
        for (const DriverRace::Run& run : DriverRace::Ride(level, {{.bike = 1}, {.skill = 0.3, .bike = 1}})) {
            EXPECT_NO_THROW(rules.RequireRidden(run.replay));
            EXPECT_TRUE(run.replay.header.didFinish);
            crashes += run.crashes;
        }
    }
    // Without a fall the test would not show that the rules also take what a rider does after one.
    EXPECT_GT(crashes, 0);
}

// The best bike is pushed hardest when it speeds up through a hollow.
TEST(RunRules, TakeStrongBikesThatStartAgain) {
    const Application application;
    const LevelData level = ReadLevel("zone5-03");
    const DriverRace::Entry entry = [](GameMode& race) -> Player& {
        Player& player = race.AddAI<ClumsyRider>();
        player.physics->SetBikePartAttributes({1, 1, 1, 1, 1});
        return player;
    };
    const auto runs = DriverRace::Race(level, {entry}, 120);
    EXPECT_TRUE(runs[0].replay.header.didFinish);
    EXPECT_NO_THROW(RunRules(level).RequireRidden(runs[0].replay));
}

TEST(RunRules, RefuseWhatNobodyCanHaveRidden) {
    const LevelData level = ReadLevel("zone1-01");
    const RunRules rules(level);
    const Replay& ridden = *level.replays.front();
    const size_t middle = ridden.snapshots.size() / 2;
    using Frames = std::vector<PlayerSnapshot>;
    // The way is captured by value, since the returned function is called after moveAll has ended.
    const auto moveAll = [](const Vector2& way) {
        return
            [way](Frames& frames) { std::ranges::for_each(frames, [&](auto& frame) { Move(frame, way); }); };
    };
    const std::pair<const char*, std::function<void(Frames&)>> changes[]{
        {"nobody rides", [](Frames& frames) { frames.clear(); }},
        {"begins far behind the gate", moveAll({-110, 0})},
        {"begins before it", moveAll({20, 0})},
        {"lies under the ground", moveAll({0, -4})},
        {"hovers", moveAll({0, 3})},
        {"jumps ahead",
         [&](Frames& frames) {
             for (size_t i = middle; i < frames.size(); ++i) Move(frames[i], {15, 0});
         }},
        {"jumps ahead after a fall",
         [&](Frames& frames) {
             // A fall just before the jump must not excuse it.
             frames[middle - 1].isCrashing = true;
             for (size_t i = middle; i < frames.size(); ++i) Move(frames[i], {15, 0});
         }},
        {"begins before the race",
         [](Frames& frames) {
             for (PlayerSnapshot& frame : frames) frame.timestamp -= 20;
         }},
        {"lacks its beginning",
         [](Frames& frames) {
             // The remaining times move up as well, so the run still starts at its usual time, but
             // ten frames further along the track.
             frames.erase(frames.begin(), frames.begin() + 10);
             for (PlayerSnapshot& frame : frames) frame.timestamp -= 10 * Replay::secondsPerFrame;
         }},
        {"is a step ahead",
         [](Frames& frames) {
             for (PlayerSnapshot& frame : frames) frame.timestamp -= Clock::fixedStepFloat / 2;
         }},
        {"gains a little with each frame",
         [](Frames& frames) {
             // A frame at 50 s then says 49.5 s: the gain between two frames is tiny and adds up
             // over the run.
             for (PlayerSnapshot& frame : frames) frame.timestamp *= 0.99f;
         }},
        {"is a third as long",
         [](Frames& frames) {
             for (PlayerSnapshot& frame : frames) frame.timestamp /= 3;
         }},
        {"is played a little too fast",
         [&](Frames& frames) {
             Replay run = ridden;
             for (PlayerSnapshot& frame : frames) {
                 // Only the riding is sped up: the frame for 10 s shows what the ride shows at
                 // 11.5 s. The time is put back afterwards, because the assignment overwrites the
                 // whole frame.
                 const float time = frame.timestamp;
                 frame = run.Play(time * 1.15f);
                 frame.timestamp = time;
             }
         }},
        {"lacks a second",
         [&](Frames& frames) {
             // The later frames keep their times, which leaves a hole of 30 frames. With fewer
             // than 59 frames the erased range would go past the end.
             frames.erase(frames.begin() + static_cast<ptrdiff_t>(middle),
                          frames.begin() + static_cast<ptrdiff_t>(middle) + 30);
         }},
        {"leaves a wheel behind", [&](Frames& frames) { frames[middle].bike.rearWheel.position.x -= 20; }},
        {"ends before the finish", [&](Frames& frames) { frames.resize(middle); }}};
    const auto finishOf = [](const Replay& run) {
        const auto frame = std::ranges::find(run.snapshots, true, &PlayerSnapshot::hasCrossedFinishLine);
        return frame == run.snapshots.end() ? 0 : frame->timestamp;
    };
    EXPECT_NO_THROW(rules.RequireRidden(ridden));
    for (const auto& [what, change] : changes) {
        Replay run = ridden;
        change(run.snapshots);
        // The header follows the crossing: when all frames move 20 s earlier, the finish time does
        // too. Otherwise a run could be refused for its header, and the change itself would go
        // untested.
        run.header.finishTime += finishOf(run) - finishOf(ridden);
        EXPECT_THROW(rules.RequireRidden(run), FormatError) << what;
    }
    // On another track he would ride through hills and over hollows.
    EXPECT_FALSE(RunRules(ReadLevel("zone1-02")).Fits(ridden));
}
