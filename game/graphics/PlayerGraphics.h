#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

class BikeGraphicsInGame;
class RiderCollision;
class RiderGraphics;
struct LevelData;
struct PlayerSnapshot;

/// What is seen of a racer, and the bodies with which a racer of type Local feels track structures. The
/// simulation hands it nothing but snapshots. Its object stays where the racer was put; bike and rider move
/// below it.
class PlayerGraphics : public Engine::Component {
public:
    Engine::Ref<RiderGraphics> rider;
    Engine::Ref<BikeGraphicsInGame> bike;

    // None for a racer who only plays back a recording.
    Engine::Ref<RiderCollision> headCollider;
    Engine::Ref<RiderCollision> assCollider;
    Engine::Ref<RiderCollision> engineCollider;
    Engine::Ref<RiderCollision> fenderCollider;

    /// The level must outlive it. Only a local racer keeps the colliders.
    void Init(const LevelData& level, bool isLocal);
    /// Poses everything. Call it at the end of the racer's fixed step.
    void UpdateGraphics(const PlayerSnapshot& snapshot);
    /// The racer was put somewhere else.
    void OnRestart();

    /// Head, seat or engine touch a track structure, which crashes the bike.
    bool isCollided() const;
    void SetCollided(bool isCollided);
    bool isFenderScraping() const;

    ENGINE_DESCRIBE(PlayerGraphics, (Engine::Component), rider, bike, headCollider, assCollider,
                    engineCollider, fenderCollider)
};
