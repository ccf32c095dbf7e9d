#pragma once

#include "engine/ui/Text.h"
#include "game/menus/LoadingCover.h"

#include <string>

struct LevelMeta;
struct RaceEvent;

/// Covers the start of the game, and every way between menus and races.
///
///     co_await LoadingScreen::Open().InitCareer(zone, track).fadeInCompletePromise();
class LoadingScreen : public LoadingCover<LoadingScreen> {
public:
    static constexpr std::string_view templatePath = "Menu/LoadingScreen";
    static constexpr int maxHints = 24;

    Engine::Ref<Engine::SceneObject> standardScreen, careerScreen;  ///< one of them shows
    Engine::Ref<Engine::Text> zoneNameLabel, trackNameLabel;
    Engine::Ref<Engine::Text> gameHints;
    Engine::Ref<Engine::SceneObject> cancelButton;

    /// The name of the game.
    LoadingScreen& InitStandard();
    /// Names of what comes, which can be empty, and a tip.
    LoadingScreen& InitCareer(std::string zoneName, std::string trackName);
    LoadingScreen& InitEvent(const RaceEvent& event, const LevelMeta& level);

    /// When it takes longer than usual a button appears, and it and the back key lead back.
    void AllowToCancel(Action cancel);

    static std::string randomTip();

    void OnFrame() override;
    void OnClickCancel() override;

    ENGINE_DESCRIBE(LoadingScreen, (LoadingCover), standardScreen, careerScreen, zoneNameLabel,
                    trackNameLabel, gameHints, cancelButton)

private:
    double cancelsFrom = 0;  ///< on Clock::unscaledTime

    LoadingScreen& ShowScreen(const Engine::SceneObject* screen);
};
