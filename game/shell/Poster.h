#pragma once

#include "engine/ui/LocalisedText.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "game/menus/Popup.h"

/// A poster for one of the brands that the riders of this world swear by. It covers the screen, and can be
/// closed when the player has had some seconds to look.
class Poster : public Popup<Poster> {
public:
    static constexpr double secondsToLook = 5;

    Engine::Ref<Engine::Picture> picture, logo;
    Engine::Ref<Engine::LocalisedText> title, line;
    Engine::Ref<Engine::SceneObject> waiting, closeButton;  ///< one of them shows
    Engine::Ref<Engine::Text> secondsLeft;

    void Init(const std::string& brand);

    void OnFrame() override;
    void OnClickBack() override;

    ENGINE_DESCRIBE(Poster, (Popup), picture, logo, title, line, waiting, closeButton, secondsLeft)

private:
    bool canClose() const { return timeShown >= secondsToLook; }

    double timeShown = 0;
};
