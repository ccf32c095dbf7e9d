/*
 * Builds a racer, steps him through the race and swaps his figure for ragdolls when he crashes.
 * The factories first settle what moves him, a ride or a recording, and then call Init, which
 * already needs movement() to add the parts, dress him and restart him. In each FixedTick the
 * movement goes first, the graphics follow from the snapshot, and crash and finish are reported at
 * the end.
 */
#include "game/race/Player.h"

#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Template.h"
#include "engine/draw/Renderer.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Stats.h"
#include "game/economy/RiderGearManager.h"
#include "game/economy/RiderGearSet.h"
#include "game/graphics/BikeGraphicsInGame.h"
#include "game/graphics/BikeParticlesController.h"
#include "game/graphics/NickCanvas.h"
#include "game/graphics/PlayerGraphics.h"
#include "game/graphics/RagdollBike.h"
#include "game/graphics/RagdollRider.h"
#include "game/graphics/RiderGraphics.h"
#include "game/levels/Level.h"
#include "game/levels/LevelEffects.h"
#include "game/levels/LevelMeta.h"
#include "game/levels/StartLine.h"
#include "game/race/GameCore.h"
#include "game/race/GameMode.h"
#include "game/race/PlayerAI.h"
#include "game/race/PlayerAudio.h"
#include "game/race/PlayerReplay.h"
#include "game/race/PlayerRide.h"
#include "game/race/PlayerRideVesk.h"
#include "game/simulation/PhysicsInput.h"

#include <algorithm>
#include <cassert>

using Engine::Promise, Engine::SceneObject, Engine::Vector2, Engine::Vector3;
using ZarvoNet::Qrux::UserData::Stats;

namespace {

constexpr float slowestSpeed = 0.8f;  // m/s; below it he has stopped

// Makes a part of a racer from its template.
template <class T>
T* AddPart(Player& player, std::string_view name) {
    return Engine::Resources::Load<Engine::Template>("Player/" + std::string(name))
        ->Instantiate(&player.object())
        .Find<T>();
}

using Equipment = Player::Equipment;

/// What a recorded racer wears and rides. Where the recording does not tell, he looks unlike the others on
/// his level, and always the same.
Equipment Complete(Equipment equipment, const Level& level) {
    constexpr size_t stride = 5;  // between sets that look alike
    size_t number = 0;
    // The new racer already hangs in the level when this runs, so he is counted too and the number
    // starts at 1.
    level.object().ForEach<Player>([&](const Player&) { ++number; }, true);
    const LevelData& data = level.levelData();
    auto sets = RiderGearManager::GetAllRiderEquippableSets();
    std::erase_if(sets, [](const RiderGearSet* set) { return set->id == RiderGearSet::defaultId; });
    const bool isDressed = std::ranges::any_of(RiderGearManager::garments(), [&](RiderGearType type) {
        return equipment.rider.GetRiderGearDecal(type);
    });
    // One garment is enough to count as dressed. With 12 sets and seed 7, racer 1 gets set 0 (12 %
    // 12) and racer 2 gets set 5 (17 % 12). The check for emptiness also prevents a remainder by
    // zero.
    if (!isDressed && !sets.empty())
        equipment.rider.SetFromRiderGearSet(
            *sets[(static_cast<size_t>(data.seed) + stride * number) % sets.size()]);
    // The rarity goes round in threes: racers 1, 2 and 3 get 1, 2 and 0. A level without meta data
    // falls back to tier 1.
    if (!equipment.hasValidBike())
        equipment.bike = Equipment::Bike::CreateWithRarity(static_cast<BikePartRarity>(number % 3),
                                                           data.meta ? data.meta->targetBikeTier : 1);
    return equipment;
}

}  // namespace

Player& Player::Create(Level& level) {
    auto& player = SceneObject::Create("Player", &level.object()).Add<Player>();
    player.level = level;
    player.playback = std::make_unique<PlayerReplay>(player);
    return player;
}

Player& Player::InstantiateLocalPlayer(Level& level, const Equipment& equipment, bool shouldRecordReplay) {
    Player& player = Create(level);
    // Has to exist before InitRide, because SetEquipment notes the equipment in the recording's
    // header.
    if (shouldRecordReplay) player.recording.emplace(level.levelData().startLinePosition());
    player.InitRide(equipment);
    return player;
}

Player& Player::InstantiateReplay(Level& level, std::shared_ptr<Replay> replay) {
    Player& player = Create(level);
    // Comes before Init, which looks at the type to set up graphics and particles, and before the
    // header is read in the next line.
    player.PlayReplay(std::move(replay));
    player.Init(Complete(player.replay->header.equipment.value_or(Equipment()), level));
    return player;
}

Player& Player::InstantiateLocalPlayerVesk(Level& level, const Equipment& equipment) {
    Player& player = Create(level);
    player.ride = std::make_unique<PlayerRideVesk>(player);
    player.Init(equipment);
    return player;
}

void Player::InitRide(const Equipment& equipment) {
    ride = std::make_unique<PlayerRide>(*this);
    Init(equipment);
}

void Player::Init(const Equipment& equipment) {
    if (isPlayersOwn()) username = Engine::Service<ZarvoNet::GlobalSettings>().playerUsername();
    graphics = AddPart<PlayerGraphics>(*this, "PlayerGraphics");
    graphics->Init(level->levelData(), type == Type::Local);
    graphics->bike->bikeParticlesController->Init(*level, type == Type::Replay ? &object() : nullptr);
    // A movement that cannot crash gets no ragdolls, so code that also runs for such a racer must
    // check ragdollRider first.
    if (movement().canCrash()) {
        ragdollRider = AddPart<RagdollRider>(*this, "RagdollRider");
        ragdollBike = AddPart<RagdollBike>(*this, "RagdollBike");
        ragdollRider->Init(*level);
        ragdollBike->Init(*level);
    }
    audio = AddPart<PlayerAudio>(*this, "PlayerAudio");
    if (playerAI) playerAI->Init(*this);
    SetEquipment(equipment);
    Restart();
}

Promise<> Player::SetEquipment(const Equipment& equipment) {
    // Done ahead of the early return, so the ride is given its bike even when the look stays the
    // same.
    if (ride) ride->SetBike(equipment.bike);
    // Equal equipment is skipped only once a first dressing has finished; until then the graphics
    // are asked again.
    if (hasFinishedLoading && equipment == worn) return dressing;
    worn = equipment;
    if (recording) recording->header.equipment = equipment;
    const LevelEffects* effects = level->object().Find<LevelEffects>();
    dressing = graphics->SetEquipment(
        equipment, effects ? effects->currentSetting().fogSkyColor() : Engine::Colour::black);
    // The ragdolls take their look from the dressed figure, so they have to wait for it. The flag
    // stays true through later changes of equipment.
    dressing.Done(*this, [this] {
        if (ragdollRider) DressRagdolls();
        hasFinishedLoading = true;
    });
    return dressing;
}

void Player::DressRagdolls() const {
    ragdollRider->SetEquipment(graphics->rider->object());
    ragdollBike->SetEquipment(graphics->bike->object());
}

void Player::SetShown(bool isShown) {
    shown = isShown;
    object().ForEach<Engine::Renderer>([&](Engine::Renderer& renderer) { renderer.SetEnabled(isShown); },
                                       true);
}

void Player::UpdateLevel(Level& newLevel) {
    level = newLevel;
    // The ride is told as well, since it does not learn of the change through the player's own
    // field.
    if (ride) ride->UpdateLevel(newLevel);
}

void Player::Restart() {
    // The figure must be back before movement and graphics begin anew, or a crashed racer would
    // restart as a ragdoll.
    if (ragdollRider) SwitchRagdollsToPlaying();
    movement().Restart();
    raceTime = timeSinceRespawn = 0;
    // Stands for a racer who has not passed the first lap line yet; DoLapLogic raises it to 0
    // there.
    numCompletedLaps = -1;
    hasCrossedFinishLine = false;
    if (gameCore && type == Type::Local) gameCore->permissions.allowPlayerInput = true;
    graphics->OnRestart();
    graphics->UpdateGraphics(snapshot);
    audio->OnRestart();
}

void Player::FixedTick() {
    if (isRagdolling) {
        ragdollRider->FixedTick();
        ragdollBike->FixedTick();
    }
    // The state before the step is kept, so that a crash and a finish are each told once, in the
    // step in which they happen.
    const bool wasRagdolling = isRagdolling, wasFinished = hasCrossedFinishLine;
    movement().FixedTick();
    graphics->UpdateGraphics(snapshot);
    // Last of all, since who hears of it may remove him.
    if (type == Type::Local && isRagdolling && !wasRagdolling) onCrash();
    // Being removed by onCrash must be ruled out before anything else of the player is read.
    if (!isRemoved() && hasCrossedFinishLine && !wasFinished) gameCore->gameMode.TellFinish(*this);
}

void Player::PlayReplay(std::shared_ptr<Replay> run) {
    assert((run || ride) && "who was made from a recording has no bike of his own");
    replay = std::move(run);
    // The type follows the run: null hands a racer with a ride back to live control, which is why
    // the assertion asks for one.
    type = replay ? Type::Replay : Type::Local;
}

std::optional<PhysicsInput> Player::NextInput() const {
    const PlayerPermissions& permissions = gameCore->permissions;
    // No value means that there is no input at all, unlike an input with nothing pressed.
    if (isPlayersOwn() && !permissions.allowPlayerInput) return std::nullopt;
    PhysicsInput input = playerAI ? playerAI->HandleInput() : gameCore->gameMode.gameInput.controls();
    const bool isHeldBack = isPlayersOwn() && !permissions.allowPlayerToThrottle;
    // Held at the start or past the finish, he brakes and gets no drive, but leaning still passes
    // through.
    if (isHeldBack || hasCrossedFinishLine) {
        input.throttle = input.rocket = input.go = false;
        input.brake = true;
    }
    return input;
}

void Player::DoLapLogic() {
    const float x = level->levelData().startLinePosition() + distanceTraveled();
    // Moves by at most one lap a call. Someone with 0 laps who passes the next line has 1, and
    // rolling back behind that line makes it 0 again.
    if (x > level->GetNextLapLinePositionX(numCompletedLaps)) ++numCompletedLaps;
    if (x < level->GetPreviousLapLinePositionX(numCompletedLaps)) --numCompletedLaps;
}

void Player::SwitchPlayingToRagdolls() {
    // Counts only crashes of the player himself in a live ride, not those of recordings or after
    // the finish.
    if (isPlayersOwn() && type == Type::Local && !hasCrossedFinishLine)
        ++UserDataManager::Get<Stats>().data.crashes;
    ShowRagdolls(true);
    graphics->Pose(snapshot);  // what was drawn last lies between two steps
    // The ragdolls take over the pose of the figure, so it has to be posed by now. Raising and
    // throwing come after, since they act on the copied rig.
    ragdollRider->CopyRig(*graphics->rider->pelvis);
    ragdollBike->CopyRig(*graphics->bike->root);
    ragdollRider->RaiseAbove(level->levelData());
    ragdollBike->RaiseAbove(level->levelData());
    ragdollRider->ThrowRider({snapshot.rider.velocity, 0});
    ragdollBike->ThrowBike({snapshot.bike.frame.velocity, 0});
}

void Player::ThrowRider(const Vector2& velocity) {
    SwitchPlayingToRagdolls();
    // The switch has already thrown both with the velocities of the snapshot; this throws the
    // rider with the given one, and the bike is put out of sight.
    ragdollRider->ThrowRider({velocity, 0});
    ragdollBike->object().SetActive(false);
}

void Player::ShowRagdolls(bool areShown) {
    isRagdolling = areShown;
    // Figure and ragdolls take turns: exactly one of the two is active.
    graphics->figure->SetActive(!areShown);
    ragdollRider->object().SetActive(areShown);
    ragdollBike->object().SetActive(areShown);
}

bool Player::hasStopped() const {
    // Each axis is compared by itself, so (0.7, 0.7) counts as stopped although its length is
    // about 0.99.
    const Vector2 speed = glm::abs(snapshot.bike.frame.velocity);
    return !isRagdolling && speed.x < slowestSpeed && speed.y < slowestSpeed;
}

Vector3 Player::riderPosition() const {
    // The figure is inactive during a crash, so the place has to come from whichever body is
    // shown.
    return (isRagdolling ? ragdollRider->pelvis : graphics->rider->pelvis)->transform.position();
}

Vector3 Player::bikePosition() const {
    return (isRagdolling ? ragdollBike->object() : graphics->bike->object()).transform.position();
}

Vector3 Player::centerOfMass() const {
    if (isRagdolling) return ragdollRider->centerOfMass();
    // The snapshot counts from the start line: 12 with a start at 30 lies at 42 in the level.
    const Vector2 place = snapshot.centerOfMass + Vector2(level->levelData().startLinePosition(), 0);
    return {place, object().transform.position().z};
}

float Player::distanceTraveled() const {
    // Whichever wheel is further along counts, so a bike that has turned over is still measured by
    // its foremost wheel.
    return std::max(snapshot.bike.frontWheel.position.x, snapshot.bike.rearWheel.position.x);
}

bool Player::isStartGateOpen() const {
    return level->startLine().isOpen();
}
