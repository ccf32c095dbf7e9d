#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

class GameMode;
class HUDEventLog;
class HUDGame;
class HUDSpectator;
class HUDTools;

/// The overlay over every race. It makes its parts when they are first needed and shows one at a time; the
/// event log lies over all of them.
class HUD : public Engine::Component {
public:
    static HUDGame& game();
    static HUDSpectator& spectator();
    static HUDEventLog& eventLog();
    static HUDTools& tools();

    static bool isShowingGame();
    static bool isShowingSpectator();
    static void ShowGame(GameMode& mode);
    /// While the player watches recorded runs. The camera controls are for more than one. A race
    /// over the network can be shrunk into a frame.
    static void ShowSpectator(GameMode& mode, bool showCameraControls, bool isNetworked = false);
    /// The developers' panel alone.
    static void ShowTools();
    static void Hide();
    /// Some players want to see nothing but the race.
    static void UpdateTransparency();

    /// What lies over the game reacts. Whatever is shown next switches it on again.
    bool inputEnabled = true;

    ENGINE_DESCRIBE(HUD, (Engine::Component))

private:
    void ShowOnly(const Engine::Component* part);

    Engine::Ref<HUDGame> ownGame;
    Engine::Ref<HUDSpectator> ownSpectator;
    Engine::Ref<HUDEventLog> ownEventLog;
    Engine::Ref<HUDTools> ownTools;
};
