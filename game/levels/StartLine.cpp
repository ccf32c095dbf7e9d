/*
 * Spreads the racers over a row of gates and passes steps, opening, closing and restarts on to
 * each gate. Changes in the list of racers lead to PlaceRacers, which hands out the gates anew;
 * while the line is open, newcomers wait in the list until Restart.
 */
#include "game/levels/StartLine.h"

#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/services/Audio.h"
#include "game/simulation/PlayerPhysics.h"

#include <algorithm>
#include <utility>

using Engine::SceneObject;

ENGINE_TYPE(StartLine)

namespace {

constexpr float hingeX = -0.36f;  // metres from the start line; a falling arm just misses a waiting wheel
constexpr float gateDistance = 0.45f;

}  // namespace

void StartLine::OnCreate() {
    for (size_t i = 0; i < gateCount; ++i) {
        SceneObject& hinge = SceneObject::Create("Gate", &object());
        // Centres the row on the line: with 8 gates, place runs from -3.5 to 3.5, and the depth
        // from -1.575 to 1.575.
        const float place = static_cast<float>(i) - static_cast<float>(gateCount - 1) / 2;
        hinge.transform.SetLocalPosition({hingeX, 0, place * gateDistance});
        row.emplace_back(hinge);
    }
}

void StartLine::AddPlayer(SceneObject& racer) {
    racers.emplace_back(racer);
    // Gates hold racers where they stand, and now they are somewhere on the track.
    if (open)
        hasLateRacers = true;
    else
        PlaceRacers();
}

void StartLine::RemovePlayer(const SceneObject& racer, bool adjustPlacements) {
    if (StartGate* gate = FindGate(racer)) gate->Reset();
    std::erase(racers, &racer);
    if (adjustPlacements) PlaceRacers();
}

void StartLine::PlaceRacers() {
    std::erase(racers, nullptr);
    std::ranges::stable_partition(
        racers, [](const SceneObject* racer) { return racer->FindInChildren<PlayerPhysics>() != nullptr; });
    // All gates are emptied before the first Setup, since a racer may move to a gate that another
    // one still holds.
    for (StartGate& gate : row) gate.Reset();
    if (racers.empty()) return;
    // One racer gets gate 4, two get 2 and 6, four get 1, 3, 5 and 7. With more than eight the
    // step stays 1, and the loop stops at the end of the row.
    const size_t first = row.size() / (racers.size() + 1);
    const size_t step = std::max<size_t>(row.size() / racers.size(), 1);
    for (size_t i = 0; i < racers.size() && first + i * step < row.size(); ++i)
        row[first + i * step].Setup(*racers[i], hasPhysicalStartGate);
}

StartGate* StartLine::FindGate(const SceneObject& racer) {
    const auto gate = std::ranges::find(row, &racer, &StartGate::racer);
    return gate == row.end() ? nullptr : &*gate;
}

void StartLine::FixedTick() {
    for (StartGate& gate : row) gate.FixedTick();
}

void StartLine::Open(bool shouldPlaySound) {
    if (open) return;
    open = true;
    for (StartGate& gate : row) gate.SetOpen(true);
    if (shouldPlaySound) Engine::Service<Audio>().PlayMixerSound("gate_drop");
}

void StartLine::Close() {
    // The arms rise in the next FixedTick; released pins stay off, unlike after Restart.
    open = false;
    for (StartGate& gate : row) gate.SetOpen(false);
}

void StartLine::Restart() {
    open = false;
    // Late racers are placed first, so that the loop below also resets their new pins and arms.
    if (std::exchange(hasLateRacers, false)) PlaceRacers();
    for (StartGate& gate : row) gate.Restart();
}
