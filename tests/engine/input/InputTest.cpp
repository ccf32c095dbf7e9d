/*
 * Checks how keys, typed text and touches turn from queued input into what a frame shows. Input
 * made between frames stays hidden until RunFrame, which shows it for the game to read. Short
 * presses and taps must not get lost, even if they begin and end between two frames.
 */
#include "engine/core/Application.h"
#include "engine/data/Enum.h"
#include "engine/input/Keys.h"
#include "engine/input/Touches.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Touches, SeveralTapsWithinAFrameAreAllSeen) {
    Application application;
    for (int tap = 0; tap < 2; ++tap) {
        Touches::Begin({10.f * static_cast<float>(tap), 0});
        Touches::End();
    }
    std::string seen;
    // One phase is shown in each frame, so two taps take four frames; the last two frames show
    // that nothing follows.
    for (int frame = 0; frame < 6; ++frame) {
        application.RunFrame();
        for (const Touch& touch : Touches::all())
            seen += (touch.phase == Touch::Phase::Began ? "began " : "ended ") +
                    std::to_string(static_cast<int>(touch.position.x)) + " ";
    }
    EXPECT_EQ(seen, "began 0 ended 0 began 10 ended 10 ");
}

TEST(InputTest, ShowsKeysFromTheNextFrameOn) {
    Application application;
    Keys::Press(Key::W);
    EXPECT_FALSE(Keys::isHeld(Key::W));
    application.RunFrame();
    EXPECT_TRUE(Keys::isHeld(Key::W) && Keys::wentDown(Key::W));
    application.RunFrame();
    EXPECT_TRUE(Keys::isHeld(Key::W) && !Keys::wentDown(Key::W));

    Keys::Release(Key::W);
    Keys::Press(Key::S);  // so short that it is never seen held
    Keys::Release(Key::S);
    application.RunFrame();
    EXPECT_FALSE(Keys::isHeld(Key::W));
    EXPECT_TRUE(!Keys::isHeld(Key::S) && Keys::wentDown(Key::S));
}

TEST(InputTest, TellsWhatWasTypedInItsOrder) {
    Application application;
    const auto typed = [&] {
        application.RunFrame();
        std::string all;
        // A stroke without a key carries text, the others are named in brackets, so the string
        // shows the order of both.
        for (const Keystroke& stroke : Keys::typed())
            all += stroke.key == Key::None ? stroke.text : "<" + NameOf(stroke.key) + ">";
        return all;
    };
    Keys::Type("\xC3\xA5");
    Keys::Press(Key::Backspace);
    // Pressed again without a release, as a held key repeats: it is typed once more.
    Keys::Press(Key::Backspace);
    Keys::Type("b");
    EXPECT_EQ(typed(), "\xC3\xA5<Backspace><Backspace>b");
    // Still held from before, so it is typed but has not gone down anew.
    Keys::Press(Key::Backspace);
    EXPECT_EQ(typed(), "<Backspace>");
    EXPECT_FALSE(Keys::wentDown(Key::Backspace)) << "it was held all the time";
    Keys::Release(Key::Backspace);
    EXPECT_EQ(typed(), "");
}

TEST(InputTest, ShowsEachTouchUntilAFrameAfterItsEnd) {
    using enum Touch::Phase;
    Application application;
    // Runs a frame before it looks, so each call below is one frame further on.
    const auto phase = [&] {
        application.RunFrame();
        return Touches::all().empty() ? std::nullopt : std::optional(Touches::all().front().phase);
    };
    Touches::Move({1, 1});  // the mouse without its button
    EXPECT_EQ(phase(), std::nullopt);
    EXPECT_EQ(Touches::mouse(), Vector2(1, 1));
    Touches::Begin({5, 6});
    EXPECT_EQ(phase(), Began);
    EXPECT_EQ(phase(), Stationary);
    Touches::Move({7, 8});
    EXPECT_EQ(phase(), Moved);
    EXPECT_EQ(Touches::all().front().position, Vector2(7, 8));
    Touches::End();
    EXPECT_EQ(phase(), Ended);
    EXPECT_EQ(phase(), std::nullopt);

    // Begun and ended before any frame, yet both phases are shown, one after the other.
    Touches::Begin({5, 6}, 3);
    Touches::End(3);
    EXPECT_EQ(phase(), Began);
    EXPECT_EQ(phase(), Ended);
    EXPECT_EQ(phase(), std::nullopt);
}
