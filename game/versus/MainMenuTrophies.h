#pragma once

#include "engine/core/SceneObject.h"
#include "engine/ui/Text.h"
#include "game/backend/TrophyCount.h"

/// The player's trophies and his league on the main menu, if he is signed in. They lead to the leaderboard.
class MainMenuTrophies : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject> trophyNode;  ///< only for those who are signed in
    Engine::Ref<Engine::Text> trophyLabel;        ///< is seen as soon as the server has answered

    /// Shows what is known, and asks the server. Called before the main menu enters, and after a match.
    void Show();

    void OnFrame() override;
    void OnClickLeaderboardButton();

    ENGINE_DESCRIBE(MainMenuTrophies, (Engine::Component), trophyNode, trophyLabel, OnClickLeaderboardButton)

private:
    void DownloadTrophyCount();
    void SetTrophyCount(const TrophyCount& count);
};
