/*
 * Plays animations on a lamp and checks values, order of calls, repeating, stopping and waiting. A
 * chain that starts with Animate belongs to an owner and begins to run without a further call; the
 * application's frames then move it on. Calls made by the chain add letters to one string of the
 * lamp, so that a single comparison shows what ran and in which order.
 */
#include "engine/core/Application.h"
#include "engine/data/Enum.h"
#include "engine/motion/Animation.h"

#include <cmath>
#include <string>

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// Both the thing that is moved and the record of what was called. The functions from Say keep a
// pointer to the lamp, so they must not run after it is gone.
struct Lamp : Component {
    float light = 0;
    Vector2 shift{0, 0};
    std::string heard;
    std::function<void()> Say(std::string text) {
        return [this, text] { heard += text; };
    }
};

// Owner and lamp sit on different objects, so that tests can remove or stop one without the other.
// The application is declared first because both are created in it.
class AnimationTest : public testing::Test {
protected:
    Application application;
    Lamp& lamp = SceneObject::Create("Lamp").Add<Lamp>();
    Component& owner = SceneObject::Create("Owner").Add<Component>();
};

}  // namespace

TEST(EaseTest, RunsFromStartToEnd) {
    for (const Ease ease : ValuesOf<Ease>()) {
        EXPECT_NEAR(Apply(ease, 0.0001f), 0, 0.01f) << NameOf(ease);
        EXPECT_NEAR(Apply(ease, 0.9999f), 1, 0.01f) << NameOf(ease);
        // Two shares that are 0.01 apart may differ by at most 0.15, which leaves room for the
        // steep eases.
        for (float share = 0; share < 1; share += 0.01f)  // no jumps
            EXPECT_NEAR(Apply(ease, share), Apply(ease, share + 0.01f), 0.15f) << NameOf(ease) << share;
    }
    EXPECT_FLOAT_EQ(Apply(Ease::QuadIn, 0.5f), 0.25f);
    EXPECT_FLOAT_EQ(Apply(Ease::QuadOut, 0.5f), 0.75f);
    EXPECT_FLOAT_EQ(Apply(Ease::QuadInOut, 0.25f), 0.125f);
    // It shoots past its end before it comes back.
    EXPECT_GT(Apply(Ease::BackOut, 0.6f), 1.05f);
    // It first lands at 1 / 2.75, and between that and the next landing it falls back to 0.75.
    EXPECT_NEAR(Apply(Ease::BounceOut, 1 / 2.75f), 1, 1e-5f);
    EXPECT_NEAR(Apply(Ease::BounceOut, 1.5f / 2.75f), 0.75f, 1e-5f);
}

TEST_F(AnimationTest, MovesAValueAndEndsOnce) {
    lamp.light = 1;
    // With just a target it starts from the present value: from 1 to 3, so 2 at half the time.
    Animation animation = Animate(owner).Change(lamp, &Lamp::light, 3, 0.5).Call(lamp.Say("end"));
    application.RunFor(0.25);
    EXPECT_NEAR(lamp.light, 2, 1e-4f);
    EXPECT_TRUE(animation.isRunning());
    application.RunFor(0.25);
    EXPECT_EQ(lamp.light, 3);
    EXPECT_FALSE(animation.isRunning());
    // An ended animation must not write again, or this 7 would be lost.
    lamp.light = 7;
    application.RunFor(1);
    EXPECT_EQ(lamp.heard, "end");
    EXPECT_EQ(lamp.light, 7);
}

TEST_F(AnimationTest, PlaysPartsInTurnTogetherAndAtTimes) {
    // The change and the move both begin at 0. Then b waits for the longer one and comes at 0.5,
    // and c at 0.75. At places only a at 0.3; d goes to the end of everything, after c.
    Animate(owner)
        .Change(lamp, &Lamp::light, 1, 0.5)
        .With()
        .Move(lamp.object(), {Vector3(4, 0, 0), Vector3(0)}, 0.25)
        .Call(lamp.Say("b"))
        .Wait(0.25)
        .Call(lamp.Say("c"))
        .At(0.3)
        .Call(lamp.Say("a"))
        .Call(lamp.Say("d"));
    EXPECT_EQ(lamp.object().transform.localPosition().x, 4);  // what comes first shows its start at once
    application.RunFor(0.25);
    EXPECT_EQ(lamp.object().transform.localPosition().x, 0);
    EXPECT_NEAR(lamp.light, 0.5f, 1e-4f);
    // From 0.25 to 0.55 in one frame, which passes a at 0.3 and b at 0.5.
    application.loop.RunFrame(0.3);  // a stutter changes nothing in their order
    EXPECT_EQ(lamp.heard, "ab");
    application.RunFor(0.25);
    EXPECT_EQ(lamp.heard, "abcd");
}

TEST_F(AnimationTest, TakesALaterStartWhenItsTurnComes) {
    // Only the first scale shows its start during the wait. The second one's 3 must not show
    // before 0.5 seconds, when the first has reached 1, and then it jumps.
    Animate(owner).Wait(0.25).Scale(lamp.object(), {0.5f, 1}, 0.25).Scale(lamp.object(), {3, 2}, 0.25);
    const auto scale = [&] { return lamp.object().transform.localScale().y; };
    EXPECT_EQ(scale(), 0.5f);
    application.RunFor(0.5);
    EXPECT_NEAR(scale(), 1, 1e-4f);
    application.RunFrame();
    EXPECT_GT(scale(), 2.9f);
}

TEST_F(AnimationTest, RepeatsAndSwings) {
    // A round takes 0.5 seconds, so 1.25 seconds end in the middle of the third, with the light at
    // 0.5. The calls are read after 1.75 seconds, in the fourth round.
    const auto play = [&](auto loop) {
        lamp.heard.clear();
        lamp.light = 0;
        Animation animation = Animate(owner).Call(lamp.Say("<")).Change(lamp, &Lamp::light, 1, 0.5);
        loop(animation.Call(lamp.Say(">")));
        application.RunFor(1.25);
        const float light = lamp.light;
        application.RunFor(0.5);
        EXPECT_TRUE(animation.isRunning());
        animation.Stop();
        return std::pair(lamp.heard, std::round(light * 100));
    };
    EXPECT_EQ(play([](Animation& animation) { animation.Repeat(); }),
              std::pair("<><><><" + std::string(), 50.0f));
    // Every second round runs backwards and makes no calls, so four rounds give two pairs.
    EXPECT_EQ(play([](Animation& animation) { animation.Swing(); }),
              std::pair("<><>" + std::string(), 50.0f));

    lamp.heard.clear();
    Animate(owner).Wait(0.1).Call(lamp.Say("x")).Repeat(3);
    Animate(owner).Call(lamp.Say("")).Repeat();  // without a length it must not hold up the frame
    application.RunFor(1);
    EXPECT_EQ(lamp.heard, "xxx");
}

TEST_F(AnimationTest, StopsWithoutCompleting) {
    int waited = 0;
    const auto play = [&] {
        Animation animation = Animate(owner).Change(lamp, &Lamp::light, {0, 1}, 0.5).Call(lamp.Say("end"));
        // Resolved only when the animation completes; waited stays 0 through all three ways of
        // stopping.
        animation.end().Done([&] { ++waited; });
        application.RunFor(0.25);
        return animation;
    };
    play().Stop();
    application.RunFor(1);
    const Animation animation = play();
    // Stopping goes by the object that is moved, not by the one that owns the animation.
    StopAnimations(owner.object());  // which it does not move
    EXPECT_TRUE(animation.isRunning());
    StopAnimations(lamp.object());
    EXPECT_FALSE(animation.isRunning());
    application.RunFor(1);
    EXPECT_NEAR(lamp.light, 0.5f, 1e-4f);
    EXPECT_EQ(lamp.heard, "");

    const Animation orphan = play();
    // The owner's end stops its animations too, and the light stays where it was, halfway.
    owner.RemoveNow();
    EXPECT_FALSE(orphan.isRunning());
    application.RunFor(1);
    EXPECT_NEAR(lamp.light, 0.5f, 1e-4f);
    EXPECT_EQ(lamp.heard, "");
    EXPECT_EQ(waited, 0);
}

TEST_F(AnimationTest, GoesOnWhenWhatItMovesIsRemoved) {
    const Animation animation = Animate(owner)
                                    .Change(lamp, &Lamp::light, 1, 0.1)
                                    .With()
                                    .Turn(lamp.object(), {0, 0, 90}, 0.1)
                                    .With()
                                    .ShakeScale(lamp.object(), 1, 0.1);
    // All three parts lose what they move, yet the time runs on and the end is resolved, so
    // whoever waits for it is not left hanging.
    lamp.object().RemoveNow();
    application.RunFor(0.2);
    EXPECT_TRUE(animation.end().isResolved());
}

TEST_F(AnimationTest, StandsStillWithTheGameUnlessUnscaled) {
    application.clock.timeScale = 0;
    Animate(owner).Change(lamp, &Lamp::light, 1, 0.1);
    // Runs on real time, so it arrives although the scale of 0 holds the first one at its start.
    Animate(owner).Unscaled().Move(lamp.object(), Vector3(1), 0.1);
    application.RunFor(1);
    EXPECT_EQ(lamp.light, 0);
    EXPECT_EQ(lamp.object().transform.localPosition().x, 1);
}

TEST_F(AnimationTest, LetsARoutineWait) {
    const auto wait = [](Lamp& lit) -> Routine {
        // The routine goes on once the animation has ended, so the text shows the light at its
        // full 1.
        co_await Animate(lit).Change(lit, &Lamp::light, 1, 0.25);
        lit.heard += "lit " + std::to_string(lit.light);
        co_await Animate(lit).Change(lit, &Lamp::light, 0, 0.25);
        lit.heard += ", dark";
    };
    lamp.StartRoutine(wait(lamp));
    application.RunFor(0.3);
    EXPECT_EQ(lamp.heard, "lit 1.000000");
    application.RunFor(0.3);
    EXPECT_EQ(lamp.heard, "lit 1.000000, dark");
}

TEST_F(AnimationTest, ShakesAndComesToRest) {
    lamp.shift = {1, 2};
    Animate(owner).Shake(lamp, &Lamp::shift, {6, 0}, 0.5, 5);
    float farthest = 0;
    for (int frame = 0; frame < 30; ++frame) {
        application.RunFrame();
        // Measured from 1, where the shift began. The strength of 6 is the most it may stray, and
        // more than 4 shows that it truly shakes.
        farthest = std::max(farthest, std::abs(lamp.shift.x - 1));
        // With no strength in y, this part must not move at all.
        EXPECT_EQ(lamp.shift.y, 2);
    }
    EXPECT_GT(farthest, 4);
    EXPECT_LE(farthest, 6);
    EXPECT_NEAR(lamp.shift.x, 1, 1e-4f);
}
