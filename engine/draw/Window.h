#pragma once

#include "engine/core/Component.h"

#include <memory>
#include <string>

#include <glm/vec2.hpp>

namespace Engine {

/// The connection to the display and its graphics card: a window, or without one a hidden place to draw in.
class Window : public Component {
public:
    /// Shows a window and joins the frames: each begins with the window's events and ends with a new picture
    /// in it. Raises std::runtime_error when there is no display.
    static void Open(const std::string& title);
    /// Makes a hidden connection when there is none yet. Raises std::runtime_error when the machine cannot
    /// draw.
    static void Connect();

    /// In pixels.
    static glm::ivec2 Size();
    /// The size when nobody can see it. For pictures of screens of other shapes.
    static inline glm::ivec2 hiddenSize{1280, 720};
    static float dotsPerInch();
    /// Whether the screen may go dark when nobody touches anything for a while. At first it may not.
    static void SetCanSleep(bool canSleep);

    Window();
    ~Window() override;

private:
    void Make(const std::string& title, bool isVisible);
    /// Begins with it, or frees what it needed once it is done.
    void CompileShaders();
    void HandleEvents();
    void WaitWhileMinimised();
    void Show();

    struct Handles;
    std::unique_ptr<Handles> handles;
    struct ShaderCompiler;
    std::unique_ptr<ShaderCompiler> shaderCompiler;
};

}  // namespace Engine
