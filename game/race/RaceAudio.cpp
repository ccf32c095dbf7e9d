/*
 * Decides in each frame whether the race is heard, and moves its sounds in each fixed step.
 * OnFrame acts on a change alone, stopping or waking the engines, and leaves the result in
 * isSilent. FixedTick reads that flag and, while sound is on, keeps the ambience playing and takes
 * each racer's sound to his bike.
 */
#include "game/race/RaceAudio.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Service.h"
#include "engine/sound/AudioOutput.h"
#include "game/levels/Level.h"
#include "game/levels/LevelMeta.h"
#include "game/race/GameCore.h"
#include "game/race/Player.h"
#include "game/race/PlayerAudio.h"
#include "game/race/RaceCamera.h"
#include "game/services/Audio.h"

using namespace Engine;

namespace {

std::string_view AmbienceOf(const Level& level) {
    const auto& meta = level.levelData().meta;
    // A level without meta gets the environment of a default LevelMeta.
    switch (meta ? meta->environment : LevelMeta().environment) {
        case LevelEnvironmentType::Quarry:
            return "ambience_quarry_02";
        case LevelEnvironmentType::Iceland:
            return "ambience_iceland_stereo";
        default:
            return {};
    }
}

}  // namespace

void RaceAudio::OnCreate() {
    Service<Audio>().isIngame = true;
}

void RaceAudio::OnRemove() {
    // The service may be gone before this component; then there is nothing to reset.
    if (!FindService<Audio>()) return;
    Service<Audio>().isIngame = false;
    Service<Audio>().StopAllSoundEffects();
}

void RaceAudio::OnFrame() {
    const bool shouldBeSilent =
        Application::Current().clock.timeScale == 0 || race->isPaused || Service<Audio>().isMuted();
    if (shouldBeSilent == isSilent) return;
    isSilent = shouldBeSilent;
    if (isSilent) Service<Audio>().StopAllSoundEffects();
    for (const Player* player : race->players())
        isSilent ? player->audio->StopEngineSound() : player->audio->OnUnpause();
}

void RaceAudio::FixedTick() {
    constexpr Vector3 towardsViewer(0, 0, -8);  // metres
    if (isSilent) return;
    if (const auto ambience = AmbienceOf(*race->level); !ambience.empty())
        Service<Audio>().PlayLoop(ambience, 1);
    for (const Player* player : race->players()) {
        const bool isWatched = race->raceCamera && race->raceCamera->currentPlayer == player;
        // The watched racer's sound and the listener share one place, so his engine is heard at
        // distance 0, and a rival right beside him at about 8 metres.
        const Vector3 place = player->bikePosition() + (isWatched ? towardsViewer : Vector3(0));
        player->audio->object().transform.SetPosition(place);
        if (isWatched) Service<AudioOutput>().listenerPosition = place;
        player->audio->FixedTick();
    }
}
