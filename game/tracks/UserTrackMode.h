#pragma once

#include "engine/data/Describe.h"
#include "game/levels/LevelManager.h"
#include "game/play/PlayMode.h"

/// A ride on a track that a player has published, against up to three of the runs that came with it. Who is
/// through the finish rides on, begins anew or leaves.
class UserTrackMode : public PlayMode {
public:
    static constexpr size_t mostGhosts = 3;

    /// From a menu to the track's gate.
    static Engine::Promise<> StartRace(LevelManager::Meta meta);
    static Engine::Promise<> LoadGame(std::string levelId);

    bool showPlayerNames() const override { return true; }
    bool isOverAtFinish() const override { return false; }
    std::string menuTerm() const override { return "Menus/MyTracksMenu/Title"; }

    void AddRacers() override;
    void OnStartRace() override;

    ENGINE_DESCRIBE(UserTrackMode, (Engine::Component))
};
