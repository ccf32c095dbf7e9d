#pragma once

#include "engine/core/Promise.h"

#include <functional>

class LoadingScreen;

/// The way from the menus into a race, which is the same for all kinds of races: everything is covered, the
/// menus are parked, and the race loads.
///
///     WayToRace::Enter([=](LoadingScreen& cover) { cover.InitCareer({}, meta->name); },
///                      [=](Component&) { return GameMode::Create<MyMode>().LoadLevel(meta->id); });
///
/// Resolved when everybody stands behind the gate. What goes wrong is told to the player and brings the menus
/// back; the promise is rejected then. So it is when he does not want to wait any longer.
namespace WayToRace {

/// Makes the race. What has to be found out before belongs to the component: it is gone when the player goes
/// back.
using Load = std::function<Engine::Promise<>(Engine::Component& way)>;

Engine::Promise<> Enter(std::function<void(LoadingScreen& cover)> label, Load load);

/// Parks the menus until the race is over. What follows the race before it goes with that one.
void ParkMenus();

}  // namespace WayToRace
