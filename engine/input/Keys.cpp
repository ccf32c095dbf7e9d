#include "engine/input/Keys.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"

#include <bitset>
#include <utility>
#include <vector>

namespace Engine {
namespace {

struct Keyboard : Component {
    Keyboard() {
        Application::Current().loop.AddWork(FrameLoop::Phase::Input, [this] {
            wentDown.reset();
            for (const auto& [key, isDown] : std::exchange(changes, {})) {
                if (isDown && !held[key]) wentDown.set(key);
                held.set(key, isDown);
            }
        });
    }

    std::bitset<128> held, wentDown;
    std::vector<std::pair<size_t, bool>> changes;  ///< since the last frame's input
};

Keyboard& Current() {
    return Application::Current().helper().object().FindOrAdd<Keyboard>();
}

}  // namespace

bool Keys::isHeld(Key key) {
    return Current().held[static_cast<size_t>(key)];
}

bool Keys::wentDown(Key key) {
    return Current().wentDown[static_cast<size_t>(key)];
}

void Keys::Press(Key key) {
    Current().changes.emplace_back(static_cast<size_t>(key), true);
}

void Keys::Release(Key key) {
    Current().changes.emplace_back(static_cast<size_t>(key), false);
}

}  // namespace Engine
