#pragma once

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/input/Keys.h"
#include "game/economy/BikePart.h"
#include "game/economy/Catalogues.h"
#include "game/economy/RiderGearManager.h"
#include "game/levels/LevelFinder.h"
#include "game/play/TrackRace.h"
#include "game/race/FuzzyAI.h"
#include "tools/Project.h"

#include <algorithm>
#include <cctype>
#include <stdexcept>
#include <string_view>

/// A race on a level in which a good driver rides for the player, on the best bike. It has just begun.
inline TrackRace& StartDrivenRace(const char* levelId) {
    using namespace Engine;
    // The game would ask a server for any other.
    const bool isSeed =
        std::ranges::all_of(std::string_view(levelId), [](char c) { return std::isdigit(c); });
    if (!isSeed && !exists(LevelFile(levelId)))
        throw std::runtime_error('"' + std::string(levelId) + "\" is no level");

    Application& application = Application::Current();
    const auto finish = [&](const Promise<>& work) {
        while (work.isPending()) application.RunFrame();
        if (work.isRejected()) throw std::runtime_error(work.failure().message);
    };
    finish(Catalogues::Load(application.helper()));
    finish(LevelFinder::Find(application.helper(), levelId).Then([](const LevelData& level) {
        const Promise<> started = TrackRace::LoadGame(level);
        GameMode::Equipment& worn = FindInScenes<TrackRace>()->equipment.emplace();
        worn.rider.SetFromRiderGearSet(*RiderGearManager::GetAllRiderEquippableSets().back());
        worn.bike = GameMode::Equipment::Bike::CreateWithRarity(BikePartRarity::Epic, BikePart::maxTier);
        return started;
    }));

    // The player's first throttle drops the gate; then he is driven.
    TrackRace& race = *FindInScenes<TrackRace>();
    Keys::Press(Key::Up);
    while (!race.gameCore.hasRaceStarted) application.RunFrame();
    Keys::Release(Key::Up);
    Player& player = *race.currentPlayer();
    player.playerAI = SceneObject::Create("Driver", &player.object()).Add<FuzzyAI>();
    player.playerAI->Init(player);
    return race;
}
