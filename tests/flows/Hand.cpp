/*
 * Turns a path or a text into an object on the screen, and clicks and typing into input for the
 * running Application. The clicks all go through ClickOn, which first checks what lies on top and
 * then runs the frames itself.
 */
#include "tests/flows/Hand.h"

#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/draw/Camera.h"
#include "engine/input/Keys.h"
#include "engine/input/Touches.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Text.h"

#include <stdexcept>

using namespace Engine;

namespace {

// Compares the last name with the object and the rest with its parent, so "Menu/Start" needs Menu
// directly above Start.
bool EndsWith(const SceneObject& object, std::string_view path) {
    const size_t sign = path.rfind('/');
    if (object.name != path.substr(sign == path.npos ? 0 : sign + 1)) return false;
    return sign == path.npos || (object.parent() && EndsWith(*object.parent(), path.substr(0, sign)));
}

void ClickOn(SceneObject& object, std::string_view what, int finger = 0) {
    const auto corners = object.Find<Rectangle>()->worldCorners();
    const Camera& viewer = *object.FindInParents<Canvas>()->viewer();
    const Vector2 place(viewer.WorldToScreen((corners[0] + corners[2]) * 0.5f));
    const Graphic* met = EventSystem::Find(place);
    // Compares the controls and not the graphics, so that a label on a button counts as the
    // button.
    if (!met || met->object().FindInParents<PressTarget>() != object.FindInParents<PressTarget>())
        throw std::runtime_error((met ? met->object().name : "Nothing") + " lies over " + std::string(what));
    Touches::Begin(place, finger);
    // The press gets a frame of its own, so that the touch is held for a frame before it ends.
    Application::Current().RunFrame();
    Touches::End(finger);
    Application::Current().RunFrame();
    Application::Current().RunFrame();
}

}  // namespace

SceneObject& Hand::Find(std::string_view path) {
    SceneObject* found = nullptr;
    ForEachInScenes<Rectangle>([&](Rectangle& rectangle) {
        if (!found && EndsWith(rectangle.object(), path)) found = &rectangle.object();
    });
    if (!found) throw std::runtime_error("There is no " + std::string(path));
    return *found;
}

void Hand::Click(SceneObject& control) {
    ClickOn(control, control.name);
}

void Hand::Click(std::string_view path, int finger) {
    ClickOn(Find(path), path, finger);
}

void Hand::ClickText(std::string_view text) {
    SceneObject* found = nullptr;
    ForEachInScenes<Text>([&](const Text& label) {
        if (label.text == text) found = &label.object();  // the last one lies over the others
    });
    if (!found) throw std::runtime_error("There is no text " + std::string(text));
    ClickOn(*found, text);
}

void Hand::Type(std::string text) {
    // The caret goes behind the text that is there, so typing adds to it.
    Keys::Press(Key::End);
    Keys::Release(Key::End);
    Keys::Type(std::move(text));
    Application::Current().RunFrame();
}
