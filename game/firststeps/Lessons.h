#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "game/foundation/News.h"
#include "game/menus/GameScreen.h"

namespace Onboarding {

/// Hears what the player does on screens and in races, and begins the steps of the tutorials, of which nobody
/// else knows. A program that has not made it teaches nothing. How a step ends is the matter of the Overlay.
class Lessons : public Engine::Component {
public:
    void OnCreate() override;

    /// Calls a function whenever a menu or popup of a kind has come to a moment.
    template <class Screen>
    void When(GameScreen::Moment moment, std::function<void(Screen&)> teach) {
        News<ScreenNews>().Add(*this, [moment, teach = std::move(teach)](const ScreenNews& news) {
            if (news.moment != moment) return;
            if (auto* screen = dynamic_cast<Screen*>(&news.screen)) teach(*screen);
        });
    }
};

}  // namespace Onboarding
