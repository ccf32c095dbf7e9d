/*
 * Plays races by hand to challenges that are read from JSON, and checks whether each ends up open,
 * completed or failed. A race turns rolls, jumps and wheelies into frames of a tenth of a second,
 * and sends the challenge the frame and the events that belong to it in a fixed order. Most tricks
 * count only after about a second on the ground, so the tests end with a roll. Later tests wrap
 * one challenge in another, and the last one reads the game's own list.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/data/Json.h"
#include "game/missions/CareerChallenges.h"

#include <gtest/gtest.h>

using Kind = MissionEvent::Kind;

namespace {

// A race in which one challenge is at stake.
class Race {
public:
    explicit Race(const std::string& challengeJson)
        : challenge(Engine::Json::Read<std::unique_ptr<TrackChallenge>>(challengeJson)) {
        frame.deltaTime = 0.1f;
        // Long after any fall, so that the time right after a respawn, in which jumps do not
        // count, stays out of the way unless a test sets it.
        frame.timeSinceRespawn = 100;
        challenge->Reset();
    }

    void Hear(Kind kind, float seconds = 0) { challenge->Hear({.kind = kind, .seconds = seconds}); }
    void Lap(int lap, int totalLaps) {
        challenge->Hear({.kind = Kind::Lap, .lap = lap, .totalLaps = totalLaps});
    }

    /// One frame, in which the bike flies or rolls.
    void Step(bool isFlying, std::string_view flips = "") {
        frame.isAirborne = frame.isFrontWheelInAir = frame.isRearWheelInAir = isFlying;
        // The frame comes first, then its events, then the end of the frame. Challenges are told
        // where the bike is before they hear what it has done.
        challenge->BeforeTrickDetection(frame);
        if (isFlying) {
            Hear(Kind::AirTime, frame.deltaTime);
            airTime += frame.deltaTime;
        } else if (airTime > 0) {
            // The first frame on the ground reports the whole jump. The sum goes back to zero at
            // the same time, so a jump is reported once and the next one starts from nothing.
            Hear(Kind::AirTimeCompleted, std::exchange(airTime, 0.0f));
        }
        // A letter other than 'b' counts as a frontflip.
        for (const char flip : flips) Hear(flip == 'b' ? Kind::BackflipCompleted : Kind::FrontflipCompleted);
        challenge->AfterTrickDetection(frame);
    }
    Race& Roll(float seconds) {
        // The small margin absorbs rounding: tenths added up as floats can end just below the full
        // time, which would bring one frame too many. Roll(1) is ten frames.
        for (float time = 0; time < seconds - 0.01f; time += frame.deltaTime) Step(false);
        return *this;
    }
    /// A jump with flips: 'b' and 'f'.
    Race& Jump(float seconds, std::string_view flips = "") {
        // The flips belong to the first frame; the exchange empties them, so later frames of the
        // jump bring none.
        for (float time = 0; time < seconds - 0.01f; time += frame.deltaTime)
            Step(true, std::exchange(flips, ""));
        // Lands the bike, which reports the jump. It is also a frame on the ground: Jump followed
        // by Roll(1) gives 1.1 seconds there.
        Step(false);
        return *this;
    }
    Race& Wheelie(float seconds) {
        // Works on the frame directly and not through Step, so a jump still under way is not
        // reported as completed. The end comes with the front wheel down again and carries the
        // full time, not a sum of frames.
        frame.isAirborne = frame.isRearWheelInAir = false;
        frame.isFrontWheelInAir = true;
        for (float time = 0; time < seconds - 0.01f; time += frame.deltaTime) {
            challenge->BeforeTrickDetection(frame);
            Hear(Kind::Wheelie, frame.deltaTime);
        }
        frame.isFrontWheelInAir = false;
        challenge->BeforeTrickDetection(frame);
        Hear(Kind::WheelieCompleted, seconds);
        return *this;
    }
    Race& Crash() {
        // Sends only the event. The time since the respawn stays as it was, so a jump right
        // afterwards counts.
        Hear(Kind::Crash);
        return *this;
    }
    Race& Finish() {
        Hear(Kind::CrossFinishLine);
        return *this;
    }

    std::string state() const {
        // Completed goes before failed, should both be set.
        return challenge->isCompleted ? "completed" : challenge->hasFailed ? "failed" : "open";
    }

    std::unique_ptr<TrackChallenge> challenge;
    // Open to the tests, which set the lean, the position or the time since the respawn before
    // they let frames run.
    TrackChallenge::Frame frame;

private:
    float airTime = 0;
};

}  // namespace

TEST(TrackChallenge, KeepsATrickAfterASecondOrAtTheFinish) {
    const std::string flips = R"({"$type":"FlipChallenge","state":"Backflips","amount":3})";
    EXPECT_EQ(Race(flips).Jump(1, "bbb").Roll(0.5f).state(), "open");
    EXPECT_EQ(Race(flips).Jump(1, "bbb").Roll(1).state(), "completed");
    EXPECT_EQ(Race(flips).Jump(1, "bbb").Finish().state(), "completed");
    EXPECT_EQ(Race(flips).Jump(1, "bbf").Roll(1).state(), "open");
    // The two flips were kept by the long roll, so the crash does not take them, and a single one
    // more makes three.
    EXPECT_EQ(Race(flips).Jump(1, "bb").Roll(2).Crash().Jump(1, "b").Roll(1).state(), "completed");

    Race fall(flips);
    // After the landing and half a second the flips are not kept yet, so the crash takes all three
    // and the count starts again from zero.
    fall.Jump(1, "bbb").Roll(0.5f).Crash().Roll(2);
    EXPECT_EQ(fall.state(), "open");
    EXPECT_EQ(fall.challenge->GetProgressText(fall.challenge->currentProgress), "0/3");
    EXPECT_EQ(fall.Jump(1, "bb").Roll(1).challenge->GetProgressText(fall.challenge->storedProgress), "2/3");
}

TEST(TrackChallenge, MeasuresTimeInTheAir) {
    const std::string oneJump =
        R"({"$type":"AirDurationChallenge","duration":2,"goal":"Reach","scope":"Current"})";
    // Two jumps of 1.8 seconds do not add up when the goal is one jump.
    EXPECT_EQ(Race(oneJump).Jump(1.8f).Jump(1.8f).Roll(1).state(), "open");
    EXPECT_EQ(Race(oneJump).Jump(2.1f).Roll(1).state(), "completed");
    const std::string low = R"({"$type":"AirDurationChallenge","duration":3,"goal":"Avoid","scope":"Total"})";
    // A limit can only be met at the finish: 2.8 of 3 seconds. It is broken as soon as it is
    // passed, here by 1.6 + 1.5, with no finish needed.
    EXPECT_EQ(Race(low).Jump(1.4f).Jump(1.4f).Finish().state(), "completed");
    EXPECT_EQ(Race(low).Jump(1.6f).Jump(1.5f).state(), "failed");

    Race afterFall(oneJump);
    // No step moves this time on, so the whole jump falls into the moments after the respawn and
    // does not count.
    afterFall.frame.timeSinceRespawn = 0.4f;
    EXPECT_EQ(afterFall.Jump(2.1f).Roll(1).state(), "open");
}

TEST(TrackChallenge, WantsATrickHeldAtOnceOrInAll) {
    const std::string once = R"({"$type":"WheelieDurationChallenge","state":"Rear","duration":4})";
    const std::string inAll =
        R"({"$type":"WheelieDurationChallenge","state":"Rear","duration":4,"isAccumulating":true})";
    EXPECT_EQ(Race(once).Wheelie(3).Wheelie(3).Roll(2).state(), "open");
    EXPECT_EQ(Race(once).Wheelie(4.1f).Roll(1).state(), "completed");
    EXPECT_EQ(Race(inAll).Wheelie(3).Wheelie(3).Roll(1).state(), "completed");
    // No time on the ground lies between the first wheelie and the crash, so its three seconds are
    // lost and the other three are too few.
    EXPECT_EQ(Race(inAll).Wheelie(3).Crash().Wheelie(3).Roll(1).state(), "open");

    Race lean(
        R"({"$type":"RiderLeanDurationChallenge","leanType":"Left","progressType":"OnGround","duration":1})");
    lean.frame.leaning = Gyro::Leaning::Left;
    // The jump breaks the lean, so the parts do not add up. After the landing there are 0.1 + 0.5
    // seconds; the next 0.6 bring it to 1.2, past the one that is asked for.
    lean.Roll(0.5f).Jump(2).Roll(0.5f);
    EXPECT_EQ(lean.state(), "open");
    lean.Roll(0.6f);
    lean.frame.leaning = Gyro::Leaning::None;
    EXPECT_EQ(lean.Roll(1.1f).state(), "completed");
}

TEST(TrackChallenge, ComparesFinishTimes) {
    // Each row below supplies the duration and the closing brace, with further settings where
    // needed.
    const std::string head = R"({"$type":"FinishByTimeChallenge","duration":)";
    // The time has to be below the duration, exactly 40 is not enough, and by default also below
    // the best opponent's. The relative form asks for a lead: 30 against 32.5 is ahead by 2.5 and
    // enough for 2, against 31 only by 1.
    for (const auto& [rest, time, best, state] :
         std::initializer_list<std::tuple<const char*, float, float, const char*>>{
             {"40}", 39.99f, 50, "completed"},
             {"40}", 40, 50, "open"},
             {"40}", 39, 38, "open"},
             {"40,\"hasToWin\":false}", 39, 38, "completed"},
             {"2,\"isRelative\":true}", 30, 32.5f, "completed"},
             {"2,\"isRelative\":true}", 30, 31, "open"}}) {
        Race race(head + rest);
        race.challenge->Hear({.kind = Kind::FinishTimesCollected, .seconds = time, .bestEnemyTime = best});
        EXPECT_EQ(race.state(), state) << rest << time;
    }
}

TEST(TrackChallenge, FollowsAListOfJumps) {
    const auto row = [](const char* first, const char* second) {
        return Race(std::string(R"({"$type":"FlipsInARowChallenge","flips":[{"flipType":")") + first +
                    R"("},{"flipType":")" + second + R"("}]})");
    };
    // The same flip twice may come in one jump. A back and a front flip in one jump do not do;
    // they need a jump each.
    EXPECT_EQ(row("Back", "Back").Jump(1, "bb").Roll(1).state(), "completed");
    EXPECT_EQ(row("Back", "Front").Jump(1, "bf").Roll(1).state(), "open");
    EXPECT_EQ(row("Back", "Front").Jump(1, "b").Jump(1, "f").Roll(1).state(), "completed");
    // A full jump without a flip breaks the row, while a hop of 0.3 seconds is overlooked.
    EXPECT_EQ(row("Back", "Front").Jump(1, "b").Jump(1).Jump(1, "f").Roll(1).state(), "open");
    EXPECT_EQ(row("Back", "Front").Jump(1, "b").Jump(0.3f).Jump(1, "f").Roll(1).state(), "completed");

    const std::string quick = R"({"$type":"MultiFlipChallenge","state":"Either","consecutiveAmount":2})";
    // Here the pause between the flips decides: 0.6 seconds on the ground with the landing is
    // short enough, 1.6 is not.
    EXPECT_EQ(Race(quick).Jump(1, "b").Roll(0.5f).Jump(0.5f, "f").Roll(1).state(), "completed");
    EXPECT_EQ(Race(quick).Jump(1, "b").Roll(1.5f).Jump(0.5f, "f").Roll(1).state(), "open");
}

TEST(TrackChallenge, IsMadeOfOthers) {
    const std::string flip = R"({"$type":"FlipChallenge","state":"Backflips","amount":1})";
    const std::string wheelie = R"({"$type":"WheelieDurationChallenge","state":"Rear","duration":1})";
    const std::string both =
        R"({"$type":"AndChallenge","challenge1":)" + flip + R"(,"challenge2":)" + wheelie + "}";
    EXPECT_EQ(Race(both).Jump(1, "b").Roll(1).state(), "open");
    // The two parts may be met in either order.
    EXPECT_EQ(Race(both).Wheelie(1).Roll(1).Jump(1, "b").Roll(1).state(), "completed");

    const std::string safe = R"({"$type":"AirDurationChallenge","duration":2,"goal":"Avoid"})";
    const std::string all = R"({"$type":"MultipleAndChallenge","challenges":[)" + flip + "," + safe + "]}";
    // The flip is done, but 2.5 seconds in the air break the limit of 2, and one failed part fails
    // the whole.
    EXPECT_EQ(Race(all).Jump(2.5f, "b").Roll(1).state(), "failed");

    const std::string twice = R"({"$type":"RepeatChallenge","amount":2,"trackChallenge":)" + flip + "}";
    EXPECT_EQ(Race(twice).Jump(1, "b").Roll(1.1f).state(), "open");
    EXPECT_EQ(Race(twice).Jump(1, "b").Roll(1.1f).Jump(1, "b").Roll(1.1f).state(), "completed");

    // A flip that ends on the rear wheel.
    const std::string chain = R"({"$type":"ChainChallenge","challenges":[)" + flip + "," + wheelie + "]}";
    // The flip has landed and rolled out before the wheelie begins, so the chain is broken
    // although both parts were done.
    EXPECT_EQ(Race(chain).Jump(1, "b").Roll(1).Wheelie(1).state(), "open");
    Race combined(chain);
    // One frame in the air with the flip and no landing after it, so the wheelie follows directly
    // and completes the chain without a roll.
    combined.Step(true, "b");
    EXPECT_EQ(combined.Wheelie(1).state(), "completed");
}

TEST(TrackChallenge, CountsLaps) {
    // Ends with two braces: one closes the flip, the other the challenge around it that each use
    // opens.
    const std::string flip = R"("trackChallenge":{"$type":"FlipChallenge","state":"Backflips","amount":1}})";
    Race every(R"({"$type":"LapChallenge","goal":"EveryLap",)" + flip);
    every.Lap(-1, 2);
    every.Lap(0, 2);
    // Two flips in the first lap count for that lap alone, so the second lap still needs its own.
    every.Jump(1, "b").Roll(1).Jump(1, "b").Roll(1);
    EXPECT_EQ(every.state(), "open");
    every.Lap(1, 2);
    EXPECT_EQ(every.Jump(1, "b").Roll(1.1f).state(), "completed");

    // The same object can be used again after a reset. This time the second lap begins without a
    // flip in the first, which fails at once.
    every.challenge->Reset();
    every.Lap(0, 2);
    every.Lap(1, 2);
    EXPECT_EQ(every.state(), "failed");

    Race one(
        R"({"$type":"LapChallenge","goal":"SameLap","trackChallenge":{"$type":"FlipChallenge","amount":2}})");
    one.Lap(0, 2);
    one.Jump(1, "b").Roll(1);
    one.Lap(1, 2);
    // One flip in each lap is not two in the same lap. The next one is the second of this lap and
    // completes it.
    EXPECT_EQ(one.Jump(1, "b").Roll(1.1f).state(), "open");
    EXPECT_EQ(one.Jump(1, "b").Roll(1.1f).state(), "completed");
}

TEST(TrackChallenge, BelongsToAStretchOfTheTrack) {
    // The bike must not touch the ground between 50 and 60.
    const std::string stretch =
        R"({"$type":"BoundsChallenge","leftBound":50,"rightBound":60,)"
        R"("mustStartAt":"LeftOrInsideOfBounds","mustCompleteAt":"RightOrInsideOfBounds",)"
        R"("attemptStyle":"MultipleAttemptsPerLap","trackChallenge":{"$type":"AvoidGroundChallenge"}})";
    // Each step: how far the racer gets, in the air or not.
    const auto ride = [&](std::initializer_list<std::pair<float, bool>> steps) {
        Race race(stretch);
        for (const auto& [end, isInAir] : steps)
            while (race.frame.playerX < end) {
                // Moves on before the step, so the frame already holds the new place when the
                // challenge sees it.
                race.frame.playerX += 1;
                race.Step(isInAir);
            }
        return race.state();
    };
    EXPECT_EQ(ride({{40, false}, {65, true}, {66, false}}), "completed");
    EXPECT_EQ(ride({{70, false}}), "failed");
    // Takes off in time but comes down at 56, inside the stretch. The first ride lands only after
    // 65, beyond its end.
    EXPECT_EQ(ride({{40, false}, {55, true}, {66, false}}), "failed");
}

TEST(CareerChallenges, AreThereForEveryTrackInBothLanguages) {
    // Nothing reads it by name, but it has to live until the texts have been looked up.
    const Engine::Application application;
    const auto all = CareerChallenges::Parse(
        Engine::ReadFile(Engine::Application::Options().assetsFolder / "data/Challenges.json"));
    ASSERT_EQ(all.zones.size(), 6u);
    for (const auto& zone : all.zones) {
        EXPECT_EQ(zone.tracks.size(), 13u);
        for (const auto& track : zone.tracks) {
            EXPECT_EQ(track.challenges.size(), 3u);
            for (const auto& challenge : track.challenges) {
                const std::string text = challenge->localizedDescription();
                // A leftover "{[" would mean that a placeholder in the text was not filled in.
                EXPECT_TRUE(!text.empty() && text.find("{[") == text.npos) << challenge->id << text;
            }
        }
    }
    // Zones and tracks count from 1, the challenges in the list from 0, so index 1 holds the one
    // whose id ends in 2. Numbers outside the range give null.
    EXPECT_EQ(all.GetTrack(1, 3)->challenges[1]->id, "1_3_2");
    EXPECT_EQ(all.GetTrack(0, 1), nullptr);
    EXPECT_EQ(all.GetTrack(1, 14), nullptr);
}
