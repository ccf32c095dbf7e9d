#pragma once

#include "engine/core/Promise.h"

#include <functional>
#include <string>

/// How a race of the career begins, from wherever the player is.
namespace CareerManager {

/// Covers everything, stashes the menus and loads the race, in what the player wears and rides now. Resolved
/// when he stands behind the gate. What goes wrong is told to him and brings the menus back. The function
/// runs as soon as everything is covered. The tutorial begins its own races with isOnboarding.
Engine::Promise<> StartRace(int zoneNumber, int trackNumber, std::function<void()> whenCovered = {},
                            bool isOnboarding = false);

/// What begins in place of every race of the career, for developers. Usually none.
using StartFunction = std::function<Engine::Promise<>(const std::string& trackId)>;
StartFunction& debugStartRace();

}  // namespace CareerManager
