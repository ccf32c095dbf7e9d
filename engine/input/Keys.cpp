/*
 * Collects presses, releases and typed text in one queue and replays it in the frame loop's input
 * phase, which sets what isHeld, wentDown and typed report for that frame. The queue keeps the
 * order, so keys and text mix in typed() just as they came. Presses note the keyboard as the
 * device in use; releases and text do not.
 */
#include "engine/input/Keys.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/input/Devices.h"

#include <bitset>
#include <utility>

namespace Engine {
namespace {

struct Keyboard : Component {
    struct Change {
        Keystroke stroke;
        bool isDown = true;
    };

    Keyboard() {
        Application::Current().loop.AddWork(FrameLoop::Phase::Input, [this] {
            wentDown.reset();
            typed.clear();
            for (Change& change : std::exchange(changes, {})) {
                if (change.stroke.key != Key::None) {
                    const auto key = static_cast<size_t>(change.stroke.key);
                    // A repeat finds the key held and is only typed; a press and a release within
                    // one frame leave held false but wentDown true.
                    if (change.isDown && !held[key]) wentDown.set(key);
                    held.set(key, change.isDown);
                }
                if (change.isDown) typed.push_back(std::move(change.stroke));
            }
        });
    }

    // Indexed by the number of a Key, so the enum may have 128 entries at most.
    std::bitset<128> held, wentDown;
    std::vector<Keystroke> typed;
    std::vector<Change> changes;  ///< since the last frame's input
};

}  // namespace

bool Keys::isHeld(Key key) {
    return Service<Keyboard>().held[static_cast<size_t>(key)];
}

bool Keys::wentDown(Key key) {
    return Service<Keyboard>().wentDown[static_cast<size_t>(key)];
}

const std::vector<Keystroke>& Keys::typed() {
    return Service<Keyboard>().typed;
}

void Keys::Press(Key key) {
    if (key == Key::None) return;  // such as one for the volume, which is on telephones, too
    Devices::NoteUse(Device::Keyboard);
    Service<Keyboard>().changes.push_back({{key, {}}});
}

void Keys::Release(Key key) {
    Service<Keyboard>().changes.push_back({{key, {}}, false});
}

void Keys::Type(std::string text) {
    Service<Keyboard>().changes.push_back({{Key::None, std::move(text)}});
}

}  // namespace Engine
