#include "game/race/Player.h"

#include "engine/core/Clock.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/draw/Renderer.h"
#include "engine/math/Scalar.h"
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
#include "game/race/BikeOverride.h"
#include "game/race/GameCore.h"
#include "game/race/GameMode.h"
#include "game/race/HUDDebugInfo.h"
#include "game/race/PlayerAI.h"
#include "game/race/PlayerAudio.h"
#include "game/race/RaceButtonHandler.h"
#include "game/simulation/Bike.h"
#include "game/simulation/Brakes.h"
#include "game/simulation/EngineTorqueFunction.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerPhysics.h"
#include "game/simulation/PlayerPhysicsVesk.h"

#include <algorithm>
#include <cmath>

using Engine::Clock, Engine::Promise, Engine::SceneObject, Engine::Vector2, Engine::Vector3;
using ZarvoNet::Qrux::UserData::Stats;

namespace {

constexpr float startDistance = 3.4f;   // metres from the start line to the middle of a waiting bike
constexpr float secondsAsRagdoll = 1;   // from a crash until he rides again
constexpr float respawnHeight = 0.2f;   // metres above the ground
constexpr double brakeAfterFinish = 2;  // times as strong as before
constexpr float slowestSpeed = 0.8f;    // m/s; below it he has stopped

// Makes a part of a racer from its template.
template <class T>
T* AddPart(Player& player, std::string_view name) {
    return Engine::Resources::Load<Engine::Template>("Player/" + std::string(name))
        ->Instantiate(&player.object())
        .Find<T>();
}

using Equipment = Player::Equipment;

/// How a bike rides with its parts; without any it is a middling one.
BikePartAttributes AttributesOf(const Equipment::Bike& bike) {
    constexpr double best = 1000;
    if (bike.bikePartsIds.empty()) return {0.5, 0.5, 0.5, 0.5, 0.5};
    const Equipment::Bike::Stats stats = bike.stats();
    return {stats.speed / best, stats.acceleration / best, stats.traction / best, stats.weight / best,
            stats.handling / best};
}

/// What a recorded racer wears and rides. Where the recording does not tell, he looks unlike the others on
/// his level, and always the same.
Equipment Complete(Equipment equipment, const Level& level) {
    constexpr size_t stride = 5;  // between sets that look alike
    size_t number = 0;
    level.object().ForEach<Player>([&](const Player&) { ++number; }, true);
    const LevelData& data = level.levelData();
    auto sets = RiderGearManager::GetAllRiderEquippableSets();
    std::erase_if(sets, [](const RiderGearSet* set) { return set->id == RiderGearSet::defaultId; });
    const bool isDressed = std::ranges::any_of(RiderGearManager::garments(), [&](RiderGearType type) {
        return equipment.rider.GetRiderGearDecal(type);
    });
    if (!isDressed && !sets.empty())
        equipment.rider.SetFromRiderGearSet(
            *sets[(static_cast<size_t>(data.seed) + stride * number) % sets.size()]);
    if (!equipment.hasValidBike())
        equipment.bike = Equipment::Bike::CreateWithRarity(static_cast<BikePartRarity>(number % 3),
                                                           data.meta ? data.meta->targetBikeTier : 1);
    return equipment;
}

}  // namespace

Player& Player::Create(Level& level) {
    auto& player = SceneObject::Create("Player", &level.object()).Add<Player>();
    player.level = level;
    return player;
}

Player& Player::InstantiateLocalPlayer(Level& level, const Equipment& equipment, bool shouldRecordReplay) {
    Player& player = Create(level);
    player.Init(Type::Local, equipment, shouldRecordReplay);
    return player;
}

Player& Player::InstantiateReplay(Level& level, std::shared_ptr<Replay> replay) {
    Player& player = Create(level);
    player.replay = std::move(replay);
    player.Init(Type::Replay, Complete(player.replay->header.equipment.value_or(Equipment()), level), false);
    return player;
}

Player& Player::InstantiateLocalPlayerVesk(Level& level, const Equipment& equipment) {
    Player& player = Create(level);
    player.physicsVesk = SceneObject::Create("PlayerPhysicsVesk", &player.object()).Add<PlayerPhysicsVesk>();
    player.Init(Type::Local, equipment, false);
    return player;
}

void Player::Init(Type newType, const Equipment& equipment, bool shouldRecordReplay) {
    type = newType;
    if (type == Type::Local && !physicsVesk) {
        physics = AddPart<PlayerPhysics>(*this, "PlayerPhysics");
        physics->Init(*level, false);
    }
    if (isPlayersOwn()) username = ZarvoNet::GlobalSettings::Current().playerUsername();
    if (shouldRecordReplay) recording.emplace(level->levelData().startLinePosition());
    graphics = AddPart<PlayerGraphics>(*this, "PlayerGraphics");
    graphics->Init(level->levelData(), type == Type::Local);
    graphics->bike->bikeParticlesController->Init(*level, type == Type::Replay ? &object() : nullptr);
    if (!physicsVesk) {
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
    if (physics) {
        physics->activateHoleshotOnRespawn = equipment.bike.stats().holeshotDevice;
        const BikeOverride& wanted = BikeOverride::Current();
        physics->SetBikePartAttributes(isPlayersOwn() && wanted.isOn ? wanted.attributes
                                                                     : AttributesOf(equipment.bike));
    }
    if (hasFinishedLoading && equipment == worn) return dressing;
    worn = equipment;
    if (recording) recording->header.equipment = equipment;
    const LevelEffects* effects = level->object().Find<LevelEffects>();
    dressing = graphics->SetEquipment(
        equipment, effects ? effects->currentSetting().fogSkyColor() : Engine::Colour::black);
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
    if (physics) physics->UpdateLevel(newLevel);
}

void Player::Restart() {
    const float startLine = level->levelData().startLinePosition();
    const float x = startLine - startDistance;
    if (ragdollRider) SwitchRagdollsToPlaying();
    if (physicsVesk) {
        physicsVesk->Respawn();
        physicsVesk->MakeSnapshot(startLine, snapshot);
    } else if (type == Type::Local) {
        physics->Restart(PhysicsScale::ToPhysics({x, level->GetCachedElevation(x)}));
        physics->MakeSnapshot(startLine, snapshot);
        physics->dontInterpolateThisFrame = false;
    } else {
        snapshot = replay->Play(0);
    }
    raceTime = timeSinceRespawn = 0;
    numCompletedLaps = -1;
    if (gameCore && type == Type::Local) gameCore->permissions.allowPlayerInput = true;
    if (recording && type == Type::Local) recording->Restart();
    hasCrossedFinishLine = false;
    canRespawnAfterCrash = true;
    graphics->OnRestart();
    graphics->UpdateGraphics(snapshot);
    audio->OnRestart();
}

void Player::FixedTick() {
    if (isRagdolling) {
        ragdollRider->FixedTick();
        ragdollBike->FixedTick();
    }
    if (physicsVesk)
        SimulateVesk();
    else if (type == Type::Local)
        Simulate();
    else
        PlayBack();
    graphics->UpdateGraphics(snapshot);
}

void Player::PlayReplay(std::shared_ptr<Replay> run) {
    replay = std::move(run);
    type = replay ? Type::Replay : Type::Local;
}

// Up to its last line this sees the snapshot of the step before; finish times rely on it.
void Player::Simulate() {
    timeSinceRespawn += Clock::fixedStepFloat;
    if (const auto input = NextInput()) physics->HandleInput(*input);
    BrakeBeforeStartLine();
    if (!isRagdolling) physics->UpdatePhysics(Clock::fixedStep);
    DoLapLogic();
    oldVelocity = snapshot.bike.frame.velocity;
    HandleCrash();
    CheckFinish();
    physics->UpdateMaterial();
    UpdateSnapshot();
    if (recording && !recording->isFinalized) recording->Record(snapshot, gameCore->raceClock.pausableTime);
    physics->dontInterpolateThisFrame = false;
    if (HUDDebugInfo::shouldShow) physics->DebugDraw();
}

void Player::SimulateVesk() {
    if (const auto input = NextInput()) physicsVesk->HandleInput(*input);
    DoLapLogic();
    raceTime = gameCore->raceClock.pausableTime;
    physicsVesk->MakeSnapshot(level->levelData().startLinePosition(), snapshot);
    snapshot.timestamp = raceTime;
    snapshot.lap = numCompletedLaps;
}

// None while the player is not heard: he then goes on as he was.
std::optional<PhysicsInput> Player::NextInput() const {
    const PlayerPermissions& permissions = gameCore->permissions;
    if (isPlayersOwn() && !permissions.allowPlayerInput) return std::nullopt;
    PhysicsInput input = playerAI ? playerAI->HandleInput() : gameCore->gameMode.gameInput.controls();
    const bool isHeldBack = isPlayersOwn() && !permissions.allowPlayerToThrottle;
    if (isHeldBack || hasCrossedFinishLine) {
        input.throttle = input.rocket = input.go = false;
        input.brake = true;
    }
    return input;
}

// Nobody rolls far away from the start: the farther behind it, the more of the way back is taken from him.
void Player::BrakeBeforeStartLine() {
    constexpr float farthest = -70, nearest = -5;  // metres from the start line
    const float x = snapshot.bike.frontWheel.position.x;
    if (x >= nearest || oldVelocity.x >= 0) return;
    const auto kept = 1 - std::pow(1 - Engine::InverseLerp(farthest, nearest, x), 4.0f);
    for (const auto& body : physics->bike->physicsObjects())
        for (const auto& particle : body->particles())
            particle->oldPosition.x =
                particle->position.x -
                (particle->position.x - particle->oldPosition.x) * static_cast<double>(kept);
}

void Player::DoLapLogic() {
    const float x = level->levelData().startLinePosition() + distanceTraveled();
    if (x > level->GetNextLapLinePositionX(numCompletedLaps)) ++numCompletedLaps;
    if (x < level->GetPreviousLapLinePositionX(numCompletedLaps)) --numCompletedLaps;
}

void Player::HandleCrash() {
    Bike& bike = *physics->bike;
    if (graphics->isCollided() && !bike.isCrashing) bike.Crash();
    if (!bike.isCrashing) return;
    graphics->SetCollided(false);
    if (!gameCore->hasRaceStarted) return;
    if (!isRagdolling) {
        SwitchPlayingToRagdolls();
        onCrash();
    }
    const bool ridesOn = canRespawnAfterCrash && (!playerAI || playerAI->ridesOnAfterCrash());
    if (timeSinceCrash > secondsAsRagdoll && ridesOn)
        Respawn();
    else
        timeSinceCrash += Clock::fixedStepFloat;
}

void Player::Respawn() {
    const auto [x, margin] =
        level->FindGoodRespawnPosition(PhysicsScale::ToMetres(physics->bike->crashPosition).x);
    physics->Respawn(PhysicsScale::ToPhysics({x, level->GetCachedElevation(x) + margin + respawnHeight}));
    timeSinceRespawn = 0;
    SwitchRagdollsToPlaying();
    graphics->OnRestart();
    RaceButtonHandler* buttons = gameCore->gameMode.raceButtons;
    if (buttons && isPlayersOwn()) buttons->OnRestart();
}

void Player::CheckFinish() {
    if (hasCrossedFinishLine) return;
    raceTime = gameCore->raceClock.pausableTime;
    const GameMode::DebugSettings& debug = GameMode::debug();
    const float finish = isPlayersOwn() && debug.earlyFinishLinePosition > 0
                             ? static_cast<float>(debug.earlyFinishLinePosition)
                             : level->levelData().finishLinePosition();
    const float way = distanceTraveled() - distanceTraveledLastTick;
    if (distanceTraveled() <= finish) return;

    hasCrossedFinishLine = true;
    canRespawnAfterCrash = false;
    // He crossed the line between two steps.
    if (way > 0) raceTime -= (1 - (finish - distanceTraveledLastTick) / way) * Clock::fixedStepFloat;
    if (isPlayersOwn() && debug.winRaceTime > 0) raceTime = debug.winRaceTime;
    gameCore->gameMode.TellFinish(*this);
    if (isPlayersOwn()) gameCore->permissions.allowPlayerToThrottle = false;
    physics->engine->throttling = false;
    physics->brakes->rearBrakeAmount *= brakeAfterFinish;
}

void Player::UpdateSnapshot() {
    distanceTraveledLastTick = distanceTraveled();
    physics->MakeSnapshot(level->levelData().startLinePosition(), snapshot);
    snapshot.timestamp = gameCore->raceClock.pausableTime;
    snapshot.lap = numCompletedLaps;
    snapshot.hasCrossedFinishLine = hasCrossedFinishLine;
    snapshot.isCrashing = physics->bike->isCrashing;
    const StartGate* gate = level->startLine().FindGate(object());
    snapshot.isStuckInStartGate = gate && gate->isStuck();
    if (snapshot.isStuckInStartGate) snapshot.startGateAngle = gate->angle();
}

void Player::PlayBack() {
    const bool wasFinished = hasCrossedFinishLine;
    snapshot = replay->Play(gameCore->raceClock.pausableTime);
    const Replay::Header& run = replay->header;  // goes on behind the finish
    raceTime = run.didFinish ? std::min(snapshot.timestamp, run.finishTime) : snapshot.timestamp;
    numCompletedLaps = snapshot.lap;
    hasCrossedFinishLine = snapshot.hasCrossedFinishLine;
    if (hasCrossedFinishLine && !wasFinished) gameCore->gameMode.TellFinish(*this);
    if (snapshot.isCrashing == isRagdolling) return;
    if (isRagdolling)
        SwitchRagdollsToPlaying();
    else
        SwitchPlayingToRagdolls();
}

void Player::OnLateFrame() {
    graphics->nickCanvas->Follow(riderPosition());
}

void Player::SwitchPlayingToRagdolls() {
    if (isPlayersOwn() && type == Type::Local && !hasCrossedFinishLine)
        ++UserDataManager::Get<Stats>().data.crashes;
    timeSinceCrash = 0;
    ShowRagdolls(true);
    graphics->Pose(snapshot);  // what was drawn last lies between two steps
    ragdollRider->CopyRig(*graphics->rider->pelvis);
    ragdollBike->CopyRig(*graphics->bike->root);
    ragdollRider->RaiseAbove(level->levelData());
    ragdollBike->RaiseAbove(level->levelData());
    ragdollRider->ThrowRider({snapshot.rider.velocity, 0});
    ragdollBike->ThrowBike({snapshot.bike.frame.velocity, 0});
}

void Player::ThrowRider(const Vector2& velocity) {
    SwitchPlayingToRagdolls();
    ragdollRider->ThrowRider({velocity, 0});
    ragdollBike->object().SetActive(false);
}

void Player::ShowRagdolls(bool areShown) {
    isRagdolling = areShown;
    graphics->figure->SetActive(!areShown);
    ragdollRider->object().SetActive(areShown);
    ragdollBike->object().SetActive(areShown);
}

bool Player::hasStopped() const {
    const Vector2 speed = glm::abs(snapshot.bike.frame.velocity);
    return isRagdolling || (speed.x < slowestSpeed && speed.y < slowestSpeed);
}

Vector3 Player::riderPosition() const {
    return (isRagdolling ? ragdollRider->pelvis : graphics->rider->pelvis)->transform.position();
}

Vector3 Player::bikePosition() const {
    return (isRagdolling ? ragdollBike->object() : graphics->bike->object()).transform.position();
}

Vector3 Player::centerOfMass() const {
    if (isRagdolling) return ragdollRider->centerOfMass();
    const Vector2 place = snapshot.centerOfMass + Vector2(level->levelData().startLinePosition(), 0);
    return {place, object().transform.position().z};
}

float Player::distanceTraveled() const {
    return std::max(snapshot.bike.frontWheel.position.x, snapshot.bike.rearWheel.position.x);
}

bool Player::isStartGateOpen() const {
    return level->startLine().isOpen();
}
