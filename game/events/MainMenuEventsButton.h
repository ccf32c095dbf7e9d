#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"

namespace Engine {
class LocalisedText;
}

/// The way from the main menu to the race events. It tells how many are under way.
class MainMenuEventsButton : public Engine::Component {
public:
    Engine::Ref<Engine::LocalisedText> liveLabel;  ///< keeps its text until the server has answered

    /// Whoever has not signed in is asked to. A goal can lead to the jam.
    static void OpenEvents(bool highlightJamEvent = false);

    void OnShow() override;
    void OnClickEvents() { OpenEvents(); }

    ENGINE_DESCRIBE(MainMenuEventsButton, (Engine::Component), liveLabel, OnClickEvents)
};
