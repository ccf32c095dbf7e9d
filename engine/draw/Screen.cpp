#include "engine/draw/Screen.h"

#include "engine/core/PerRun.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Window.h"

namespace Engine {

void Screen::Open(const std::string& title) {
    Window::Open(title);
}

int Screen::width() {
    return Window::Size().x;
}

int Screen::height() {
    return Window::Size().y;
}

float Screen::dotsPerInch() {
    return Window::dotsPerInch();
}

Rect Screen::safeArea() {
    return {0, 0, static_cast<float>(width()), static_cast<float>(height())};
}

void Screen::SetCanSleep(bool canSleep) {
    Window::SetCanSleep(canSleep);
}

QualityChooser& Screen::quality() {
    static PerRun<QualityChooser> chooser;
    return *chooser;
}

Image Screen::Capture() {
    return Painter::Current().PaintScreen(width(), height());
}

}  // namespace Engine
