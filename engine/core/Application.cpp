/*
 * Starts, paces and ends a run of the program. The constructor sets the pointer behind Current()
 * before it opens the first scene, so that code run from there can already reach the application.
 * RunFrame settles how long the frame is and hands that to the FrameLoop. The destructor goes
 * backwards: pause, OnQuit, scenes, what the loop still holds, and only then the pointer.
 */
#include "engine/core/Application.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/core/Scene.h"

#include <chrono>
#include <thread>

namespace Engine {
namespace {

Application* current = nullptr;
int runs = 0;

class Helper : public Component {};

}  // namespace

Application::Application() : Application(Options()) {}

Application::Application(Options startOptions) : options(std::move(startOptions)) {
    if (current) throw std::logic_error("The program runs already");
    current = this;
    ++runs;
    // A fast run keeps the generator's default seed, and its clock stands at the starting moment
    // until frames advance it.
    if (options.isFast)
        clock.DriveByHand(clock.utcNow());
    else
        random = Random(static_cast<uint64_t>(clock.utcNow().ticks));
    if (!options.dataFolder.empty()) preferences.Load(options.dataFolder / "preferences");
    Scene::Open("Main");
    helperComponent = SceneObject::Create("Helper").Add<Helper>();
}

Application::~Application() {
    hasQuit = true;
    SetPaused(true);
    ForEachInScenes<Component>([](Component& component) { FrameLoop::Call(component, &Component::OnQuit); },
                               true);
    while (openScenes.size() > 1) Scene::Close(*openScenes.back());
    openScenes.front()->root->RemoveNow();  // its hooks may still look for others
    openScenes.clear();
    loop.routines.clear();
    loop.RemoveMarked();
    // Taken out before the call, so that nothing is left for an Application made later in the same
    // process.
    if (const auto work = std::exchange(afterLastFrame(), {})) work();
    saveWithFrame() = {};
    current = nullptr;
}

Application& Application::Current() {
    if (!current) throw std::logic_error("The program does not run");
    return *current;
}

int RunNumber() {
    return runs;
}

std::filesystem::path Application::defaultAssetsFolder() {
    static const std::filesystem::path folder = [] {
        std::error_code error;
        const auto program = std::filesystem::read_symlink("/proc/self/exe", error);
        const auto beside = program.parent_path() / "assets";
        return exists(beside, error) ? beside : QRUX_ASSETS;
    }();
    return folder;
}

void Application::Run() {
    while (!hasQuit) RunFrame();
}

void Application::RunFrame() {
    if (options.isFast) {
        clock.Advance(Clock::fixedStep);
        loop.RunFrame(Clock::fixedStep);
        return;
    }
    if (options.isHeadless) {  // no screen sets the pace
        // With the last frame begun at 2.000 s and 2.005 s now, 0.0117 s are left to sleep; a late
        // frame does not wait.
        const double left = lastFrameStart + Clock::fixedStep - clock.realTime();
        if (left > 0) std::this_thread::sleep_for(std::chrono::duration<double>(left));
    }
    const double start = clock.realTime();
    const double seconds = start - lastFrameStart;
    lastFrameStart = start;
    loop.RunFrame(seconds);
}

void Application::RunFor(double seconds) {
    // Half a step of slack absorbs rounding: for 1 s the end is 0.9917, so a fast run stops after
    // 60 frames, not 61.
    const double end = clock.unscaledTime + seconds - Clock::fixedStep / 2;
    while (clock.unscaledTime < end && !hasQuit) RunFrame();
}

void Application::SetPaused(bool isPaused) {
    if (isPaused == isPausedNow) return;
    isPausedNow = isPaused;
    if (!isPaused) lastFrameStart = clock.realTime();  // a pause belongs to no frame
    ForEachInScenes<Component>(
        [isPaused](Component& component) {
            // Caught one by one, so that a failing hook does not keep the rest from hearing of the
            // pause.
            try {
                component.OnPause(isPaused);
            } catch (const std::exception& error) {
                Log::Exception(error);
            }
        },
        true);
    if (isPaused && afterLastFrame()) afterLastFrame()();
}

}  // namespace Engine
