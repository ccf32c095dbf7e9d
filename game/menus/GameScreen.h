#pragma once

#include "engine/core/Routine.h"
#include "engine/data/Describe.h"
#include "engine/motion/Animator.h"
#include "engine/ui/CanvasGroup.h"

#include <functional>
#include <string>
#include <string_view>

/// What menus and popups have in common: they come and go with an animation, and hear of it.
class GameScreen : public Engine::Component {
public:
    Engine::Ref<Engine::Animator> animator;  ///< with the states "Open" and "Close"; none when nothing moves
    Engine::Ref<Engine::CanvasGroup> canvasGroup;

    virtual void BeforeEnter() {}  ///< it is about to show; whoever opened it has set its fields
    virtual void OnEnter() {}      ///< it stands still
    virtual void BeforeLeave() {}
    virtual void OnLeave() {}  ///< it is no longer seen

    void OnCreate() override;

    /// When each of these is called.
    enum class Moment { BeforeEnter, Enter, BeforeLeave, Leave };

    /// Calls a function. What it raises is logged, so that screens come and go all the same.
    static void Try(const std::function<void()>& function);
    /// The same for the hook of a moment, if the screen is still there; then the rest of the game hears of it
    /// as News<ScreenNews>.
    static void Tell(GameScreen* screen, Moment moment);
    /// Plays a state to its end, and tells in every frame how much of it has passed. Ends early when the
    /// screen is removed or plays something else.
    static Engine::Routine Play(Engine::Ref<GameScreen> screen, std::string state,
                                std::function<void(float)> onProgress = {});
    /// Shows the end of a state at once.
    void Jump(std::string_view state);

    ENGINE_DESCRIBE(GameScreen, (Engine::Component))
};

/// A menu or a popup has come or gone.
struct ScreenNews {
    GameScreen& screen;
    GameScreen::Moment moment;
};
