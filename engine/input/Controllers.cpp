/*
 * Merges the game controllers into one state that changes once per frame. Move and Remove queue
 * changes; the work that Pads adds to the frame loop's input phase applies them in order, and
 * value, wentDown and hasGone read the result. A part's values are kept per controller, so letting
 * go on one does not hide that another still holds it.
 */
#include "engine/input/Controllers.h"

#include "engine/core/Application.h"
#include "engine/data/Enum.h"
#include "engine/data/Service.h"
#include "engine/input/Devices.h"

#include <algorithm>
#include <map>
#include <set>
#include <utility>
#include <vector>

namespace Engine {
namespace {

struct Pads : Component {
    struct Change {
        ControllerPart part;
        int controller;
        float value;
    };

    Pads() {
        Application::Current().loop.AddWork(FrameLoop::Phase::Input, [this] {
            wentDown.clear();
            // Passed on here so that the loss shows for one frame only.
            hasGone = std::exchange(isGoing, false);
            for (const Change& change : std::exchange(changes, {})) {
                float& value = values[change.part][change.controller];
                // Each change is compared with the one before it, so 0.2, 0.7 and 0.1 in one frame
                // still count as going down, though 0.1 is what stays.
                if (value < Controllers::heldFrom && change.value >= Controllers::heldFrom)
                    wentDown.insert(change.part);
                value = change.value;
            }
        });
    }

    std::map<ControllerPart, std::map<int, float>> values;  ///< by controller
    std::set<ControllerPart> wentDown;
    std::vector<Change> changes;  ///< since the last frame's input
    int lastUsed = -1;
    bool isGoing = false, hasGone = false;  ///< the one that was used last
};

}  // namespace

float Controllers::value(ControllerPart part) {
    float most = 0;
    for (const auto& [controller, value] : Service<Pads>().values[part]) most = std::max(most, value);
    return most;
}

bool Controllers::wentDown(ControllerPart part) {
    return Service<Pads>().wentDown.contains(part);
}

bool Controllers::hasGone() {
    return Service<Pads>().hasGone;
}

void Controllers::Move(ControllerPart part, float value, int controller) {
    Pads& pads = Service<Pads>();
    pads.changes.push_back({part, controller, value});
    // Slight movements do not change which device is in use.
    if (value < heldFrom) return;
    pads.lastUsed = controller;
    Devices::NoteUse(Device::Controller);
}

void Controllers::Remove(int controller) {
    Pads& pads = Service<Pads>();
    if (controller == pads.lastUsed && Devices::inUse() == Device::Controller) {
        pads.isGoing = true;
        Devices::ForgetUse();
    }
    // A value of 0 is below heldFrom, so Move does not note the controller as used again after
    // ForgetUse.
    for (const ControllerPart part : ValuesOf<ControllerPart>()) Move(part, 0, controller);
}

}  // namespace Engine
