/*
 * Offers a random bundled level and starts a race on it. BeforeEnter picks the track; Race then
 * covers the screen, loads the level, stashes the menus and loads the race, in that order. When
 * Race fails, OnClickRace closes the cover and shows the error.
 */
#include "game/menus/MainMenu.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "game/levels/LevelManager.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/menus/LoadingScreen.h"
#include "game/race/TrackRace.h"

using namespace Engine;

ENGINE_TYPE(MainMenu)

void MainMenu::BeforeEnter() {
    // Menus opened from here keep this one as their parent instead of taking its place.
    allowChildMenus = true;
    const LevelManager::Metas& levels = LevelManager::instance().bundledLevels;
    if (levels.empty()) return;
    const int chosen = Application::Current().random.Int(0, static_cast<int>(levels.size()));
    const auto& [id, meta] = *std::next(levels.begin(), chosen);
    track = id;
    trackLabel->text = meta->name;
}

void MainMenu::OnClickRace() {
    Race().Fail(*this, [](const Failure& failure) {
        LoadingScreen::instance().Close();
        GenericErrorPopup::Open()->Init(failure);
    });
}

Promise<> MainMenu::Race() {
    co_await LoadingScreen::Open().InitCareer({}, trackLabel->text).fadeInCompletePromise();
    LevelData level = co_await LevelManager::LoadLevelData(*this, track);
    // Comes after the level has loaded, so a failure up to there leaves the menu chain as it was.
    Stash();
    co_await TrackRace::LoadGame(std::move(level));
    LoadingScreen::instance().Close();
}

void MainMenu::OnClickLocked() {
    AlertPopup::Show(AlertPopup::Type::Ok, "Menus/Main/LockedTitle", "Menus/Main/LockedMessage");
}
