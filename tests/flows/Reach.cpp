/*
 * Finds the controls that arrow keys alone do not bring the player to. FindControls collects what
 * can be used now, FindOutOfReach strikes off whatever the Chooser lands on during a walk by arrow
 * keys, and PathOf names what is left. An Application has to exist, since the walk runs its
 * frames.
 */
#include "tests/flows/Reach.h"

#include "engine/core/Application.h"
#include "engine/core/Random.h"
#include "engine/data/Service.h"
#include "engine/input/Keys.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Chooser.h"
#include "engine/ui/Control.h"
#include "engine/ui/Shortcut.h"

#include <array>
#include <map>

using namespace Engine;

std::vector<Control*> FindControls() {
    std::vector<Control*> controls;
    for (const Canvas* canvas : Canvas::Shown())
        canvas->object().ForEach<Control>([&](Control& control) {
            if (control.canUse() && control.isInReach()) controls.push_back(&control);
        });
    return controls;
}

std::string PathOf(const SceneObject& object) {
    return (object.parent() ? PathOf(*object.parent()) + "/" : "") + object.name;
}

std::vector<std::string> FindOutOfReach() {
    std::map<const Control*, std::string> missing;
    for (const Control* control : FindControls())
        if (control->isChoosable && !control->object().Find<Shortcut>() &&
            control->object().FindInParents<Canvas>()->takesKeys)
            missing[control] = PathOf(control->object());

    // Without an aim, but often straight on: lists are long.
    constexpr int steps = 1500;
    constexpr std::array arrows{Key::Left, Key::Right, Key::Up, Key::Down};
    // The seed is fixed, so the walk draws the same numbers each time.
    Random random(1);
    Key arrow = Key::Down;
    for (int i = 0; i < steps && !missing.empty(); ++i) {
        Keys::Press(arrow);
        Application::Current().RunFrame();
        Keys::Release(arrow);
        Application::Current().RunFor(0.1);
        // Erasing a key that the map does not hold does nothing, so coming to the same control
        // twice changes nothing.
        missing.erase(Service<Chooser>().chosen());
        // The drawn arrow may be the old one again, so a straight run can outlast a draw.
        if (random.Int(0, 4) == 0) arrow = arrows[static_cast<size_t>(random.Int(0, 4))];
    }
    std::vector<std::string> faults;
    for (const auto& [control, path] : missing) faults.push_back("arrows do not lead to " + path);
    return faults;
}
