#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Plate.h"

#include <functional>

/// Covers the whole screen while everything on it changes, with what was there before or with a colour:
///
///     ScreenFade::Freeze([this] {
///         ChangeEverything();
///         ScreenFade::Hide();
///     });
class ScreenFade : public Engine::Component {
public:
    static constexpr std::string_view templatePath = "Menu/ScreenFade";

    enum class FadeState {
        FadedIn,   ///< the scene is seen
        FadedOut,  ///< the colour covers it
        FadingIn,
        FadingOut
    };
    using Callback = std::function<void()>;

    Engine::Ref<Engine::Plate> fadeImage;
    Engine::Ref<Engine::Picture> frozen;  ///< takes the colour's place after Freeze
    Engine::Colour fadeColor = Engine::Colour::black;
    float fadeTime = 0.5f;  ///< seconds

    /// Covers the scene, and calls back when nothing of it is seen. A fade that is half done turns around.
    static void Show(Callback callback = {});
    /// Covers the scene at once with a picture of itself, and calls back in the same way. The next scene then
    /// fades in over it.
    static void Freeze(Callback callback);
    /// Uncovers it, and calls back when all of it is seen.
    static void Hide(Callback callback = {});
    // Jump to how it looks at a share of a fade.
    static void SetFadeIn(float progress);
    static void SetFadeOut(float progress);
    static void ToggleFade();

    bool isFading() const { return state == FadeState::FadingIn || state == FadeState::FadingOut; }
    FadeState fadeState() const { return state; }

    void OnLateFrame() override;

    ENGINE_DESCRIBE(ScreenFade, (Engine::Component), fadeImage, frozen, fadeColor, fadeTime)

private:
    void Fade(FadeState during, FadeState end, Callback callback);
    void Jump(FadeState end, float strength);
    void SetStrength(float strength);

    FadeState state = FadeState::FadingIn;
    float fadeTimer = 0;  ///< seconds that are left
    Callback fadeCallback;
};
