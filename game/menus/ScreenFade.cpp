/*
 * Covers and uncovers the screen with a colour or a captured picture. The static calls work on one
 * service object: Show and Hide choose a direction in Fade, and OnLateFrame counts fadeTimer down,
 * derives the strength from it, settles in the end state and calls back. A strength of 1 covers
 * everything, 0 nothing.
 */
#include "game/menus/ScreenFade.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/draw/Screen.h"

#include <algorithm>
#include <utility>

using namespace Engine;

ENGINE_TYPE(ScreenFade)

void ScreenFade::Show(Callback callback) {
    Service<ScreenFade>().Fade(FadeState::FadingOut, FadeState::FadedOut, std::move(callback));
}

void ScreenFade::Freeze(Callback callback) {
    ScreenFade& fade = Service<ScreenFade>();
    if (fade.state == FadeState::FadedIn || fade.state == FadeState::FadingIn) {
        // Nobody looks at a program without a window, and drawing takes long there.
        if (!Application::Current().options.isHeadless)
            fade.frozen->texture = std::make_shared<Texture>(Screen::Capture());
        fade.Fade(FadeState::FadingOut, FadeState::FadedOut, {});
        // With no time left, the next OnLateFrame covers the scene completely. Show below finds
        // this fade under way and only adds its callback.
        fade.fadeTimer = 0;
    }
    Show(std::move(callback));
}

void ScreenFade::Hide(Callback callback) {
    Service<ScreenFade>().Fade(FadeState::FadingIn, FadeState::FadedIn, std::move(callback));
}

void ScreenFade::Fade(FadeState during, FadeState end, Callback callback) {
    if (state == end) {
        if (callback) callback();
    } else if (state == during) {
        // Two requests for the same direction share one fade, and the earlier callback runs first.
        if (fadeCallback && callback)
            callback = [first = std::move(fadeCallback), second = std::move(callback)] {
                first();
                second();
            };
        if (callback) fadeCallback = std::move(callback);
    } else {
        state = during;
        // Keeps the strength when a fade turns around: with 0.1 of 0.5 seconds left to cover, it
        // is 0.8, and 0.4 seconds left to uncover give 0.8 again. From an end state the timer is
        // 0, so the whole time is used.
        fadeTimer = fadeTime - fadeTimer;
        fadeCallback = std::move(callback);
    }
}

void ScreenFade::OnLateFrame() {
    if (!isFading()) return;
    const auto passed = static_cast<float>(Application::Current().clock.steadyFrameTime);
    fadeTimer = std::clamp(fadeTimer - passed, 0.f, fadeTime);
    const float left = fadeTime > 0 ? fadeTimer / fadeTime : 0;
    SetStrength(state == FadeState::FadingOut ? 1 - left : left);
    if (fadeTimer > 0) return;
    state = state == FadeState::FadingOut ? FadeState::FadedOut : FadeState::FadedIn;
    // State and callback are settled before the call, so the callback can start the next fade
    // itself, such as Hide.
    if (const auto callback = std::exchange(fadeCallback, {})) callback();
}

void ScreenFade::SetFadeIn(float progress) {
    Service<ScreenFade>().Jump(FadeState::FadedIn, 1 - std::clamp(progress, 0.f, 1.f));
}

void ScreenFade::SetFadeOut(float progress) {
    Service<ScreenFade>().Jump(FadeState::FadedOut, std::clamp(progress, 0.f, 1.f));
}

// An end state keeps OnLateFrame from changing the strength afterwards. SetFadeIn(0.25) arrives
// here with 0.75.
void ScreenFade::Jump(FadeState end, float strength) {
    state = end;
    fadeTimer = 0;
    SetStrength(strength);
}

void ScreenFade::ToggleFade() {
    const FadeState now = Service<ScreenFade>().state;
    now == FadeState::FadedOut || now == FadeState::FadingOut ? Hide() : Show();
}

void ScreenFade::SetStrength(float strength) {
    // Once nothing is covered the picture is let go, and the next fade uses the colour unless
    // Freeze captures again.
    if (strength == 0) frozen->texture = nullptr;
    frozen->colour = Colour::white.WithOpacity(strength);
    frozen->SetEnabled(frozen->texture != nullptr);
    fadeImage->colour = fadeColor.WithOpacity(fadeColor.a * strength);
    fadeImage->SetEnabled(strength > 0 && !frozen->texture);
}
