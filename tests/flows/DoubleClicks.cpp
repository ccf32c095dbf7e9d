/*
 * Presses each control of a screen twice in quick succession and reports where the second press
 * does harm. FindFaults opens the screen anew for every control, notes what is used while
 * PressTwice runs, and compares the first two uses. A fault is a press that lands on another
 * control, one that meets a control whose meaning has changed, or one after which less money is
 * left. Controls already tried are remembered for each device, also between calls, and the search
 * ends when a screen shows no new one.
 */
#include "tests/flows/DoubleClicks.h"

#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Service.h"
#include "engine/input/Controllers.h"
#include "engine/input/Touches.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Chooser.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Text.h"
#include "game/economy/Wallet.h"
#include "game/menus/Menu.h"
#include "game/menus/Popup.h"
#include "tests/flows/Reach.h"

#include <algorithm>

using namespace Engine;
using ZarvoNet::Qrux::Wallet;

namespace {

// A popup lies over the menu, so its name goes first; with neither the name is empty.
std::string Screen() {
    const auto* popup = Popup<>::current();
    const auto* menu = Menu<>::current();
    return popup ? popup->object().name : menu ? menu->object().name : "";
}

/// What a control is for at the moment; which way it sorts is no other meaning, nor is having no label while
/// it is away, as what tries again is meanwhile.
struct Meaning {
    // Read when the object is made, so a Meaning keeps the state of that moment and can be
    // compared later.
    const Component *menu = Menu<>::current(), *popup = Popup<>::current();
    std::string label;

    explicit Meaning(const Control& control) {
        // Cuts the label at its first sprite: "Name<sprite name=up>" counts as "Name". Without a
        // sprite the whole text is taken.
        if (const Text* text = control.object().FindInChildren<Text>())
            label = text->text.substr(0, text->text.find("<sprite"));
    }
    bool operator==(const Meaning& other) const {
        const bool hasLabels = !label.empty() && !other.label.empty();
        return menu == other.menu && popup == other.popup && (!hasLabels || label == other.label);
    }
};

struct Use {
    std::string path;
    Meaning meaning;
    int64_t soft = Service<Wallet>().softAmount(), hard = Service<Wallet>().hardAmount();
};

void PressTwice(Control& control, Device device) {
    constexpr double held = 0.07, between = 0.08;  // seconds
    // Taken once, before the first press: the second has to hit the same spot even if the control
    // has moved or gone by then.
    const Vector2 place = control.placeOnScreen().centre();
    if (device == Device::Controller) {
        Service<Chooser>().Begin();
        Service<Chooser>().GoOn(control);
    }
    const auto press = [&](bool isHeld) {
        if (device == Device::Controller)
            Controllers::Move(ControllerPart::SouthButton, isHeld ? 1 : 0);
        else
            isHeld ? Touches::Begin(place) : Touches::End();
    };
    for (int i = 0; i < 2; ++i) {
        press(true);
        Application::Current().RunFor(held);
        press(false);
        Application::Current().RunFor(between);
    }
}

}  // namespace

std::vector<std::string> DoubleClicks::FindFaults(const std::function<void()>& open) {
    std::vector<std::string> faults = FindFaults(open, Device::TouchScreen);
    for (const std::string& fault : FindFaults(open, Device::Controller))
        faults.push_back("with a controller, " + fault);
    return faults;
}

std::vector<std::string> DoubleClicks::FindFaults(const std::function<void()>& open, Device device) {
    constexpr double rest = 1.5;  // seconds until all has come
    std::vector<std::string> faults;
    for (bool isDone = false; !isDone;) {
        open();
        Application::Current().RunFor(rest);
        const std::string screen = Screen();
        const auto controls = FindControls();
        // The insertion is part of the search: it succeeds for the first control not yet tried and
        // ends the search there, so each round takes one control and marks it before it is
        // pressed.
        const auto next = std::ranges::find_if(controls, [&](const Control* control) {
            return tried[device].insert(screen + ": " + PathOf(control->object())).second;
        });
        isDone = next == controls.end();
        if (isDone) break;

        // Copied now, since the presses may remove the control and the whole screen with it.
        const std::string path = PathOf((*next)->object());
        std::vector<Use> uses;
        const Ref<Control> first = *next;
        const Meaning before(*first);
        SceneObject& listener = SceneObject::Create("Listener");
        Service<EventSystem>().onUse.Add(listener.Add<Canvas>(), [&](const Control& control) {
            uses.push_back({PathOf(control.object()), Meaning(control)});
        });
        PressTwice(**next, device);
        Application::Current().RunFor(rest);
        // The listener writes into uses, which ends with this round, so it has to go before the
        // round is left by any way.
        listener.RemoveNow();
        if (uses.size() < 2) continue;
        const Use &one = uses[0], &two = uses[1];
        const std::string what = screen + ": " + path;
        // The cases exclude one another, the plainest first. Money counts only where the same
        // control with the same meaning was used twice: 500 at the first use and 400 at the second
        // is a fault.
        if (two.path != one.path)
            faults.push_back(what + " also presses " + two.path);
        else if (!(one.meaning == before))
            faults.push_back(what + " presses what it has become: " + before.label + ", " +
                             one.meaning.label);
        else if (two.soft < one.soft || two.hard < one.hard)
            faults.push_back(what + " pays twice");
    }
    return faults;
}
