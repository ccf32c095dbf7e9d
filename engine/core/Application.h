#pragma once

#include "engine/core/Clock.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Preferences.h"
#include "engine/core/Random.h"

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace Engine {

class Scene;

/// The running program: its clock, its scenes, its folders. There is one at a time; a test makes a fresh one.
class Application {
public:
    struct Options {
        /// Where the program keeps its files; empty for one that keeps none.
        std::filesystem::path dataFolder;
        /// The program's read-only content.
        std::filesystem::path assetsFolder = defaultAssetsFolder();
        /// No window: nobody looks, and only the frames that somebody asks for are drawn.
        bool isHeadless = true;
        /// Frames follow each other as fast as they can, each 1/60 s long by the clock.
        bool isFast = true;
    };

    explicit Application(Options options);
    Application();
    ~Application();

    static Application& Current();

    const Options options;
    Clock clock;
    Preferences preferences;
    /// The generator that everybody shares who has no reason for one of their own. A fast run always seeds it
    /// the same.
    Random random;
    FrameLoop loop;

    /// A component that lives for the whole run and hosts the work of callers without an object of their own.
    Component& helper() { return *helperComponent; }

    /// Runs frames until somebody calls Quit.
    void Run();
    /// Runs one frame: 1/60 s long when fast, else as long as it took since the last one.
    void RunFrame();
    /// Runs frames for a time on the program's clock.
    void RunFor(double seconds);

    /// Ends the program after this frame: OnPause(true), then OnQuit, then all removals.
    void Quit() { hasQuit = true; }
    bool isQuitting() const { return hasQuit; }
    void SetPaused(bool isPaused);
    /// While this holds there may never be another frame. It also holds from the first OnQuit on.
    bool isPaused() const { return isPausedNow; }

private:
    friend class Scene;
    friend class SceneObject;

    static std::filesystem::path defaultAssetsFolder();

    std::vector<std::unique_ptr<Scene>> openScenes;
    Ref<Component> helperComponent;
    double lastFrameStart = 0;
    bool hasQuit = false;
    bool isPausedNow = false;
};

}  // namespace Engine
