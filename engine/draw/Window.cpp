/*
 * Holds the program's OpenGL connection, runs its events and pictures, and has shaders compiled in
 * the background. Open and Connect both go through Make, which leaves a context current on the
 * calling thread and gives the connection a new number in GpuContext::current. After Open, each
 * frame runs HandleEvents and later Show, which also starts the shader compiler and clears up
 * after it. A context can be current on one thread at a time, so the order in which contexts are
 * taken and released matters throughout.
 */
#include "engine/draw/Window.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/data/Service.h"
#include "engine/draw/Painter.h"
#include "engine/draw/QualityChooser.h"
#include "engine/draw/gpu/GpuContext.h"
#include "engine/draw/gpu/GpuUse.h"
#include "engine/input/Devices.h"

#include <algorithm>
#include <atomic>
#include <fstream>
#include <stdexcept>
#include <string_view>
#include <thread>

#include <SDL.h>

namespace Engine {
namespace {

// As large as usual, and no larger than the screen.
glm::ivec2 FirstSize(bool isVisible) {
    constexpr glm::ivec2 usual(1280, 720);
    SDL_Rect room;
    if (!isVisible || SDL_GetDisplayUsableBounds(0, &room) != 0) return usual;
    return glm::min(usual, glm::ivec2(room.w, room.h));
}

[[noreturn]] void Raise(const char* what) {
    throw std::runtime_error(std::string(what) + ": " + SDL_GetError());
}

// There are hidden windows, too, so closing this one is not the end for the library.
bool IsEnd(const SDL_Event& event) {
    return event.type == SDL_QUIT ||
           (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_CLOSE);
}

}  // namespace

struct Window::Handles {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    bool isVisible = false;

    // Either handle may be null, so a connection that was only half made can be dropped, too.
    ~Handles() {
        if (context) SDL_GL_DeleteContext(context);
        if (window) SDL_DestroyWindow(window);
    }
};

// Has the driver compile all shaders while the game starts, in the order in which they are needed. Drivers
// keep what they have compiled in files, so connections of their own are enough: the other one finds it
// there.
struct Window::ShaderCompiler {
    explicit ShaderCompiler(int newScreenSamples) : screenSamples(newScreenSamples) {
        std::ifstream file(shaders / "Uses.txt");
        for (std::string use; std::getline(file, use);) uses.push_back(use);
    }
    // A thread that is busy with a shader finishes it first, so this may wait a moment.
    ~ShaderCompiler() { next = uses.size(); }  // then the threads end

    void Add(std::unique_ptr<Handles> connection) {
        // This refers to the Handles themselves and not to the entry in the list, so it stays
        // valid when a later Add makes the list grow.
        const Handles& own = *connections.emplace_back(std::move(connection));
        // Counted before the thread starts, else CompileShaders could find 0 and clear up too
        // early.
        ++busy;
        threads.emplace_back([this, &own] {
            if (SDL_GL_MakeCurrent(own.window, own.context) == 0) {
                // The shared counter gives each use to one thread. With 3 uses and 3 threads it
                // ends at 6, because each thread counts once more to learn that nothing is left.
                for (size_t i; (i = next++) < uses.size();) Compile(uses[i]);
                // Releases the context, so that the thread that clears up can delete it.
                SDL_GL_MakeCurrent(own.window, nullptr);
            }
            --busy;
        });
    }

    void Compile(const std::string& use) const {
        // An exception that left the thread would end the whole program, so a bad line costs only
        // a warning.
        try {
            GpuUse::Repeat(use, shaders, screenSamples);
        } catch (const std::exception& error) {
            Log::Warning("\"" + use + "\" in Uses.txt: " + error.what());
        }
    }

    const std::filesystem::path shaders = Application::Current().options.assetsFolder / "shaders";
    const int screenSamples;
    std::vector<std::string> uses;
    std::atomic<size_t> next = 0;
    std::atomic<int> busy = 0;  ///< threads that are not through
    std::vector<std::unique_ptr<Handles>> connections;
    std::vector<std::jthread> threads;  // end before what they use
};

Window::Window() = default;

Window::~Window() {
    shaderCompiler.reset();
    // With 0 no GpuName counts as current, so those that outlive the window make no OpenGL calls
    // without a context.
    GpuContext::current = 0;
}

void Window::Open(const std::string& title) {
    Window& window = Service<Window>();
    window.Make(title, true);
    // This asks OpenGL for its renderer, so it has to come after Make.
    if (!GpuContext::hasCard()) Service<QualityChooser>().BeginWithoutCard();
    Devices::Connect();
    FrameLoop& loop = Application::Current().loop;
    loop.AddWork(FrameLoop::Phase::Events, [&window] { window.HandleEvents(); });
    loop.AddWork(FrameLoop::Phase::Drawing, [&window] { window.Show(); });
}

void Window::Connect() {
    Window& window = Service<Window>();
    if (!window.handles) window.Make("", false);
}

// Runs after every picture. The first call starts the threads, and later ones return until busy is
// 0. Then the threads are joined before their connections go. The compiler object itself stays,
// which keeps the work from beginning again.
void Window::CompileShaders() {
    constexpr int mostThreads = 3;
    if (shaderCompiler) {
        if (shaderCompiler->busy > 0 || shaderCompiler->threads.empty()) return;
        shaderCompiler->threads.clear();
        shaderCompiler->connections.clear();
        SDL_GL_MakeCurrent(handles->window, handles->context);  // the library may have let go of it
        return;
    }
    shaderCompiler = std::make_unique<ShaderCompiler>(Service<QualityChooser>().current().samples);
    for (int i = 0; i < mostThreads; ++i) {
        auto hidden = std::make_unique<Handles>();
        hidden->window = SDL_CreateWindow("", 0, 0, 1, 1, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
        if (hidden->window) hidden->context = SDL_GL_CreateContext(hidden->window);
        // Creating a context also makes it current here. Going back to the window's own frees the
        // new one for its thread and lets drawing go on.
        SDL_GL_MakeCurrent(handles->window, handles->context);
        // A failed attempt is dropped without an error and merely leaves fewer threads.
        if (hidden->context) shaderCompiler->Add(std::move(hidden));
    }
}

void Window::Make(const std::string& title, bool isVisible) {
    // If a step below throws, this frees what exists so far, and the handles stay as they were.
    auto made = std::make_unique<Handles>();
    if (!isVisible) {
        // Hints count when the library picks its driver, so they are set before SDL_InitSubSystem.
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // nobody would hear that the program shall end
    }
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Raise("Cannot reach a display");
    // Without a display the library quietly falls back to one that nobody can see.
    if (isVisible && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen")
        throw std::runtime_error("There is no display to open a window on");
    SDL_GL_LoadLibrary(nullptr);  // never let go: the driver keeps memory that only it can find
    // Attributes apply to what is created afterwards, so they precede the window. The hidden
    // connections of CompileShaders get them as well.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    const Uint32 flags =
        SDL_WINDOW_OPENGL | (isVisible ? SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI : SDL_WINDOW_HIDDEN);
    const glm::ivec2 size = FirstSize(isVisible);
    made->window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x,
                                    size.y, flags);
    if (!made->window) Raise("Cannot open a window");
    made->context = SDL_GL_CreateContext(made->window);
    if (!made->context) Raise("Cannot draw with OpenGL 3.3");
    SDL_GL_SetSwapInterval(1);
    made->isVisible = isVisible;
    handles = std::move(made);

    static uint32_t count = 0;
    // Each connection has its own number, starting at 1 because 0 means none. What was made on
    // connection 1 no longer counts as current on connection 2.
    GpuContext::current = ++count;
}

glm::ivec2 Window::Size() {
    const Window* window = FindService<Window>();
    if (!window || !window->handles || !window->handles->isVisible) return hiddenSize;
    glm::ivec2 size;
    SDL_GL_GetDrawableSize(window->handles->window, &size.x, &size.y);
    // A side of 0 becomes 1, so the size can be divided by.
    return glm::max(size, glm::ivec2(1));
}

float Window::dotsPerInch() {
    constexpr float usualDots = 96;
    const Window* window = FindService<Window>();
    if (!window || !window->handles || !window->handles->isVisible) return usualDots;
    float dots = 0;
    const int display = SDL_GetWindowDisplayIndex(window->handles->window);
    // If the display is unknown or reports no density, the usual value stands in.
    return SDL_GetDisplayDPI(display, &dots, nullptr, nullptr) == 0 && dots > 0 ? dots : usualDots;
}

void Window::SetCanSleep(bool canSleep) {
    canSleep ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
}

void Window::HandleEvents() {
    for (SDL_Event event; SDL_PollEvent(&event);) {
        Handle(event);
        if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_MINIMIZED)
            WaitWhileMinimised();
    }
}

void Window::Handle(const SDL_Event& event) {
    if (IsEnd(event)) Application::Current().Quit();
    if (event.type == SDL_WINDOWEVENT) {
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) hasFocus = false;
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) hasFocus = true;
    }
    Devices::Handle(event);
}

void Window::WaitWhileMinimised() {
    Application& application = Application::Current();
    application.SetPaused(true);
    // Sleeps until an event comes, so no frames run meanwhile. It ends on restoring, on quitting
    // or when waiting fails.
    for (SDL_Event event; !application.isQuitting() && SDL_WaitEvent(&event);) {
        Handle(event);
        if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_RESTORED) break;
    }
    application.SetPaused(false);
}

void Window::Show() {
    const Clock& clock = Application::Current().clock;
    const double start = clock.realTime();
    const glm::ivec2 size = Size();
    Service<Painter>().PaintWindow(size.x, size.y);
    SDL_GL_SwapWindow(handles->window);
    const double took = clock.realTime() - start;
    CompileShaders();  // after the first picture, which comes sooner without it

    // Some drivers do not wait for the screen.
    constexpr double shortestPicture = 1.0 / 250;
    // A picture that took 1 ms is followed by 4 ms of sleep, which makes about 200 a second at
    // most. The time was taken before CompileShaders, so starting threads does not count as
    // drawing.
    if (took < shortestPicture && !clock.isDrivenByHand()) SDL_Delay(4);
}

}  // namespace Engine
