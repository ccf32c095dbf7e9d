/*
 * Shows one of four roots, which Init picks by the challenge's status, and fills in track and
 * remaining time for an active one.
 */
#include "game/versus/VersusCard.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Format.h"
#include "engine/data/Localisation.h"
#include "engine/data/Type.h"

using namespace Engine;

ENGINE_TYPE(VersusCard)

void VersusCard::Init(const std::optional<Challenge>& challenge, int newSlot) {
    slot = newSlot;
    if (!challenge) return ShowState(*newRoot);
    if (challenge->status == Challenge::Status::Finished) return ShowState(*completedRoot);
    // The new slot has been taken over by now, though the root that shows stays as it was.
    if (challenge->status != Challenge::Status::Active) return;
    ShowState(*activeRoot);
    const float left = static_cast<float>(Challenge::defaultChallengeSeconds()) - challenge->secondsUsed;
    activeTimeLeft->text = Localisation::Text("Menus/Versus/SecondsLeft", {{"SECONDS", Format("{0}", left)}});
    activeTrackName->text = Localisation::Text("Menus/Versus/Track", {{"TRACK", challenge->levelId}});
}

void VersusCard::ShowState(const SceneObject& root) const {
    // Roots are told apart by address, so one that is not among the four would hide them all.
    for (SceneObject* each : {newRoot.get(), activeRoot.get(), waitingRoot.get(), completedRoot.get()})
        each->SetActive(each == &root);
}
