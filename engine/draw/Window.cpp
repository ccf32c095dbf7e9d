#include "engine/draw/Window.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/Service.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Screen.h"
#include "engine/draw/gpu/GpuContext.h"
#include "engine/input/Devices.h"

#include <algorithm>
#include <stdexcept>
#include <string_view>

#include <SDL.h>

namespace Engine {
namespace {

constexpr int usualWidth = 1280, usualHeight = 720;

[[noreturn]] void Raise(const char* what) {
    throw std::runtime_error(std::string(what) + ": " + SDL_GetError());
}

}  // namespace

struct Window::Handles {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    bool isVisible = false;

    ~Handles() {
        if (context) SDL_GL_DeleteContext(context);
        if (window) SDL_DestroyWindow(window);
    }
};

Window::Window() = default;

Window::~Window() {
    GpuContext::current = 0;
}

void Window::Open(const std::string& title) {
    Window& window = Service<Window>();
    window.Make(title, true);
    if (!GpuContext::hasCard()) Screen::quality().BeginWithoutCard();
    Devices::Connect();
    FrameLoop& loop = Application::Current().loop;
    loop.AddWork(FrameLoop::Phase::Input, [&window] { window.HandleEvents(); });
    loop.AddWork(FrameLoop::Phase::Drawing, [&window] { window.Show(); });
}

void Window::Connect() {
    Window& window = Service<Window>();
    if (!window.handles) window.Make("", false);
}

void Window::Make(const std::string& title, bool isVisible) {
    auto made = std::make_unique<Handles>();
    if (!isVisible) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Raise("Cannot reach a display");
    // Without a display the library quietly falls back to one that nobody can see.
    if (isVisible && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen")
        throw std::runtime_error("There is no display to open a window on");
    SDL_GL_LoadLibrary(nullptr);  // never let go: the driver keeps memory that only it can find
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    const Uint32 flags =
        SDL_WINDOW_OPENGL | (isVisible ? SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI : SDL_WINDOW_HIDDEN);
    made->window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, usualWidth,
                                    usualHeight, flags);
    if (!made->window) Raise("Cannot open a window");
    made->context = SDL_GL_CreateContext(made->window);
    if (!made->context) Raise("Cannot draw with OpenGL 3.3");
    SDL_GL_SetSwapInterval(1);
    made->isVisible = isVisible;
    handles = std::move(made);

    static uint32_t count = 0;
    GpuContext::current = ++count;
}

glm::ivec2 Window::Size() {
    const Window* window = FindService<Window>();
    if (!window || !window->handles || !window->handles->isVisible) return {usualWidth, usualHeight};
    glm::ivec2 size;
    SDL_GL_GetDrawableSize(window->handles->window, &size.x, &size.y);
    return glm::max(size, glm::ivec2(1));
}

float Window::dotsPerInch() {
    constexpr float usualDots = 96;
    const Window* window = FindService<Window>();
    if (!window || !window->handles || !window->handles->isVisible) return usualDots;
    float dots = 0;
    const int display = SDL_GetWindowDisplayIndex(window->handles->window);
    return SDL_GetDisplayDPI(display, &dots, nullptr, nullptr) == 0 && dots > 0 ? dots : usualDots;
}

void Window::SetCanSleep(bool canSleep) {
    canSleep ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
}

void Window::HandleEvents() {
    for (SDL_Event event; SDL_PollEvent(&event);) {
        if (event.type == SDL_QUIT) Application::Current().Quit();
        if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_MINIMIZED)
            WaitWhileMinimised();
        Devices::Handle(event);
    }
}

void Window::WaitWhileMinimised() {
    Application& application = Application::Current();
    application.SetPaused(true);
    for (SDL_Event event; !application.isQuitting() && SDL_WaitEvent(&event);) {
        if (event.type == SDL_QUIT) application.Quit();
        if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_RESTORED) break;
        Devices::Handle(event);
    }
    application.SetPaused(false);
}

void Window::Show() {
    const Clock& clock = Application::Current().clock;
    const double start = clock.realTime();
    const glm::ivec2 size = Size();
    Painter::Current().PaintWindow(size.x, size.y);
    SDL_GL_SwapWindow(handles->window);
    const double took = clock.realTime() - start;

    // Some drivers do not wait for the screen.
    constexpr double shortestPicture = 1.0 / 250;
    if (took < shortestPicture && !clock.isDrivenByHand()) SDL_Delay(4);
}

}  // namespace Engine
