#pragma once

#include "engine/core/Promise.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/math/Colour.h"
#include "game/simulation/PlayerSnapshot.h"

class BikeGraphicsInGame;
class NickCanvas;
class PlayerShadow;
class RiderCollision;
class RiderGraphics;
struct LevelData;
namespace ZarvoNet::Qrux::UserData {
struct Equipment;
}

/// What is seen of a racer, and the bodies with which a racer of type Local feels track structures. The
/// simulation hands it nothing but snapshots. Its object stays where the racer was put; bike and rider move
/// below it.
///
/// They are posed in fixed steps. What is drawn lies on the way from the step before the last one to the last
/// one.
class PlayerGraphics : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject> figure;  ///< bike, rider and their shadow
    Engine::Ref<RiderGraphics> rider;
    Engine::Ref<BikeGraphicsInGame> bike;
    Engine::Ref<PlayerShadow> shadow;
    Engine::Ref<NickCanvas> nickCanvas;

    // None for a racer who only plays back a recording.
    Engine::Ref<RiderCollision> headCollider;
    Engine::Ref<RiderCollision> assCollider;
    Engine::Ref<RiderCollision> engineCollider;
    Engine::Ref<RiderCollision> fenderCollider;

    /// The level must outlive it. Only a local racer keeps the colliders.
    void Init(const LevelData& level, bool isLocal);
    /// Dresses the rider and gives his bike its parts; the sky shines on their edges. The promise is resolved
    /// when both can be seen.
    Engine::Promise<> SetEquipment(const ZarvoNet::Qrux::UserData::Equipment& equipment,
                                   const Engine::Colour& skyColor);
    /// Poses everything that is shown. Call it at the end of the racer's fixed step.
    void UpdateGraphics(const PlayerSnapshot& snapshot);
    /// Poses bike and rider alone.
    void Pose(const PlayerSnapshot& snapshot);
    /// The racer is put somewhere else: the next snapshot shows him there.
    void OnRestart();

    void OnFrame() override;

    /// Head, seat or engine touch a track structure, or the helmet strikes the ground, which crashes the
    /// bike.
    bool isCollided() const;
    void SetCollided(bool isCollided);
    bool isFenderScraping() const;

    ENGINE_DESCRIBE(PlayerGraphics, (Engine::Component), figure, rider, bike, shadow, nickCanvas,
                    headCollider, assCollider, engineCollider, fenderCollider)

private:
    bool isHelmetOnGround() const;

    const LevelData* levelData = nullptr;
    PlayerSnapshot previous, current;  ///< of the last two steps
    bool hasJumped = true;             ///< there is no way between the two
};
