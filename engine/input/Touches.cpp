/*
 * Replays the queued touch and mouse events in the frame loop's input phase, so that even a short
 * tap is seen both beginning and ending. Begin, Move, End and TurnWheel record what happens;
 * Update applies what fits into this frame and leaves the rest queued. The mouse shares the list
 * as finger 0, but its place is followed even while it has no touch there.
 */
#include "engine/input/Touches.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/input/Devices.h"

#include <algorithm>
#include <utility>

namespace Engine {
namespace {

struct TouchScreen : Component {
    TouchScreen() {
        Application::Current().loop.AddWork(FrameLoop::Phase::Input, [this] { Update(); });
    }

    void Update() {
        // Ended touches have been seen for a frame by now; the others rest until a change says
        // otherwise.
        std::erase_if(touches, [](const Touch& touch) { return touch.phase == Touch::Phase::Ended; });
        for (Touch& touch : touches) touch.phase = Touch::Phase::Stationary;
        wheel = std::exchange(wheelChange, 0.0f);
        std::vector<Touch> later;
        for (const Touch& change : std::exchange(changes, {})) {
            const auto touch = std::ranges::find(touches, change.finger, &Touch::finger);
            const bool isKnown = touch != touches.end();
            const bool begins = change.phase == Touch::Phase::Began,
                       ends = change.phase == Touch::Phase::Ended;
            // A touch is seen where it began, and moves on or ends in the next frame; so is what follows it.
            const auto follows = [&] { return std::ranges::count(later, change.finger, &Touch::finger) > 0; };
            // Tapping finger 1 within one frame queues Began and Ended: the first frame shows
            // Began, the second Ended, and the third no touch. A new Began of a finger that ended
            // in this frame waits as well, so that the old touch can go first.
            if (isKnown && ((begins && touch->phase == Touch::Phase::Ended) ||
                            touch->phase == Touch::Phase::Began || follows())) {
                later.push_back(change);
                continue;
            }
            // End brings no position, so the mouse and the touch keep their last.
            if (change.finger == 0 && !ends) mouse = change.position;
            if (begins && !isKnown) touches.push_back(change);
            // The test for begins comes first because push_back may have invalidated touch.
            if (begins || !isKnown || touch->phase == Touch::Phase::Ended) continue;
            if (!ends) touch->position = change.position;
            if (touch->phase != Touch::Phase::Began) touch->phase = change.phase;
        }
        changes = std::move(later);
    }

    std::vector<Touch> touches;
    Vector2 mouse{-1, -1};
    float wheel = 0;
    std::vector<Touch> changes;  ///< since the last frame's input
    float wheelChange = 0;
};

}  // namespace

const std::vector<Touch>& Touches::all() {
    return Service<TouchScreen>().touches;
}

const Vector2& Touches::mouse() {
    return Service<TouchScreen>().mouse;
}

float Touches::wheel() {
    return Service<TouchScreen>().wheel;
}

void Touches::Begin(const Vector2& position, int finger) {
    Devices::NoteUse(finger == 0 ? Device::Keyboard : Device::TouchScreen);
    Service<TouchScreen>().changes.push_back({finger, position, Touch::Phase::Began});
}

void Touches::Move(const Vector2& position, int finger) {
    Service<TouchScreen>().changes.push_back({finger, position, Touch::Phase::Moved});
}

void Touches::End(int finger) {
    Service<TouchScreen>().changes.push_back({finger, {}, Touch::Phase::Ended});
}

void Touches::TurnWheel(float notches) {
    // Summed, since several events can arrive before a frame.
    Service<TouchScreen>().wheelChange += notches;
}

}  // namespace Engine
