/*
 * Passes questions about the display on to the window and the painter, and keeps no state of its
 * own.
 */
#include "engine/draw/Screen.h"

#include "engine/data/Service.h"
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

Rect Screen::area() {
    return {0, 0, static_cast<float>(width()), static_cast<float>(height())};
}

float Screen::dotsPerInch() {
    return Window::dotsPerInch();
}

bool Screen::hasFocus() {
    // Null when there is no window service; the program then counts as focused.
    const Window* window = FindService<Window>();
    return !window || window->hasFocus;
}

Rect Screen::safeArea() {
    // Nothing is taken off for notches or corners here.
    return area();
}

void Screen::SetCanSleep(bool canSleep) {
    Window::SetCanSleep(canSleep);
}

Image Screen::Capture() {
    return Service<Painter>().PaintScreen(width(), height());
}

}  // namespace Engine
