#pragma once

#include "engine/bodies/BoxCollider.h"
#include "engine/core/Application.h"
#include "engine/core/Layers.h"
#include "engine/core/SceneObject.h"
#include "game/levels/Level.h"
#include "game/levels/TrackGenerator.h"
#include "game/race/GameCore.h"
#include "game/race/GameMode.h"
#include "game/race/Player.h"
#include "game/race/PlayerAI.h"

#include <functional>
#include <vector>

#include <gtest/gtest.h>

/// Steps a session and notes what it hears.
struct WatchedMode : GameMode {
    GameCore& core = gameCore;
    int steps = 0;  ///< since the start of the race
    std::vector<Player*> finishers;
    std::function<void(Player&)> whenFinished = [](Player&) {};

    void OnRaceStep() override { steps += core.hasRaceStarted; }
    void OnStartRace() override { steps = 0; }
    void OnCrossedFinishLine(Player& player) override {
        finishers.push_back(&player);
        whenFinished(player);
    }

protected:
    void ShowOverlay() override {}
};

/// What is pressed from a step of the driver on.
struct Pressed {
    int fromStep;
    PhysicsInput input;
};

/// Rides by a recorded input.
struct TestDriver : PlayerAI {
    std::vector<Pressed> recorded;
    int step = 0;

    PhysicsInput HandleInput() override {
        PhysicsInput pressed;
        for (const Pressed& keys : recorded)
            if (keys.fromStep <= step) pressed = keys.input;
        ++step;
        return pressed;
    }
};

/// A race on a track of one lap.
struct TestRace {
    WatchedMode& mode = Engine::SceneObject::Create("Race").Add<WatchedMode>();
    GameCore& core = mode.core;

    explicit TestRace(const std::vector<TrackObstacle>& obstacles) {
        LevelData data;
        data.trackData = TrackGenerator::Build(obstacles, 1);
        const auto loaded = mode.LoadLevel(std::move(data));
        while (loaded.isPending()) Engine::Application::Current().RunFrame();
    }

    Player& AddPlayer(bool shouldRecordReplay = false) {
        Player& player = Player::InstantiateLocalPlayer(*core.level, {}, shouldRecordReplay);
        core.AddPlayer(player);
        return player;
    }
    Player& AddDriver(const std::vector<Pressed>& recorded) {
        Player& player = Player::InstantiateAI<TestDriver>(*core.level, {});
        static_cast<TestDriver&>(*player.playerAI).recorded = recorded;
        core.AddPlayer(player);
        return player;
    }
    /// Hangs a beam over level ground, so low that a helmet hits it.
    Engine::SceneObject& AddBeam(float x) {
        Engine::SceneObject& beam = Engine::SceneObject::Create("Beam", &core.level->object());
        beam.layer = Engine::Layers::Obstacle;
        beam.transform.SetLocalPosition({x, core.level->GetCachedElevation(x) + 2, 0});
        beam.Add<Engine::BoxCollider>().size = {0.3f, 0.4f, 5};
        return beam;
    }
};
