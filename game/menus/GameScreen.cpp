/*
 * Runs a screen's hooks and plays the states of its animator frame by frame. Tell first calls the
 * screen's own hook and then sends ScreenNews, each through a Try of its own, so an exception in
 * the hook does not keep the news from going out.
 */
#include "game/menus/GameScreen.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/data/PerEnumerator.h"
#include "game/foundation/News.h"

using namespace Engine;

void GameScreen::OnCreate() {
    animator = object().Find<Animator>();
    canvasGroup = object().FindOrAdd<CanvasGroup>();
}

void GameScreen::Try(const std::function<void()>& function) {
    try {
        // Only what derives from std::exception is caught; anything else goes on to the caller.
        function();
    } catch (const std::exception& error) {
        Log::Exception(error);
    }
}

void GameScreen::Tell(GameScreen* screen, Moment moment) {
    if (!screen) return;
    static constexpr PerEnumerator<Moment, void (GameScreen::*)()> hooks{
        {Moment::BeforeEnter, &GameScreen::BeforeEnter},
        {Moment::Enter, &GameScreen::OnEnter},
        {Moment::BeforeLeave, &GameScreen::BeforeLeave},
        {Moment::Leave, &GameScreen::OnLeave},
    };
    Try([&] { (screen->*hooks[moment])(); });
    const ScreenNews news{*screen, moment};
    Try([&news] { News<ScreenNews>()(news); });
}

Routine GameScreen::Play(Ref<GameScreen> screen, std::string state, std::function<void(float)> onProgress) {
    // A reference of its own, since the screen may be removed between two frames and is not
    // touched again after this line.
    const Ref<Animator> animator = screen->animator;
    if (!animator || !animator->isActive()) co_return;
    animator->Play(state);
    animator->Update(0);
    while (animator && animator->isActive() && animator->currentState() == state &&
           animator->normalisedTime() < 1) {
        if (onProgress) onProgress(static_cast<float>(animator->normalisedTime()));
        co_await NextFrame();
    }
}

void GameScreen::Jump(std::string_view state) {
    if (!animator) return;
    // Play's loop counts a state as finished at 1, so this starts it there.
    animator->Play(state, 1);
    animator->Update(0);
}
