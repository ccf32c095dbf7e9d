#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/ui/LocalisedText.h"
#include "engine/ui/Shortcut.h"
#include "engine/ui/Text.h"

class CareerMode;

/// What a race of the career adds to the overlay: the track's challenges that are still to be done, and at
/// the gate a way to sign in.
class CareerOverlay : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject> challenges, loginButton;
    Engine::Ref<Engine::Shortcut> loginShortcut;
    Engine::Ref<Engine::SceneObject> loginKey;  ///< names it
    Engine::Ref<Engine::Text> loginKeyText;
    Engine::Ref<Engine::SceneObject> flipHint;  ///< tells how, to who is asked for his first backflip
    Engine::Ref<Engine::LocalisedText> flipHintText;

    /// Makes it on the overlay of a race, which takes it along.
    static CareerOverlay& Add(CareerMode& mode);

    /// Shows the challenges anew. They stay until the race starts.
    void ShowGate();
    void StartRace();

    void OnClickLogin();

    void OnFrame() override;

    ENGINE_DESCRIBE(CareerOverlay, (Engine::Component), challenges, loginButton, loginShortcut, loginKey,
                    loginKeyText, flipHint, flipHintText, OnClickLogin)

private:
    static bool asksForFirstFlip();

    Engine::Ref<CareerMode> race;
    bool hasRaced = false;
};
