#pragma once

#include "engine/core/Promise.h"

#include <functional>

class LoadingScreen;

/// The way from the menus into a race, which is the same for all kinds of races: everything is covered, the
/// menus are parked, and the race loads.
///
///     WayToRace::Enter([=](LoadingScreen& cover) { cover.InitCareer({}, meta->name); },
///                      [=] { return GameMode::Create<MyMode>().LoadLevel(meta->id); });
///
/// Resolved when everybody stands behind the gate. What goes wrong is told to the player and brings the menus
/// back; the promise is rejected then.
namespace WayToRace {

Engine::Promise<> Enter(std::function<void(LoadingScreen& cover)> label,
                        std::function<Engine::Promise<>()> load);

}  // namespace WayToRace
