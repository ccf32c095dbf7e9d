#pragma once

#include "engine/core/Event.h"
#include "engine/core/PerRun.h"

/// What happens in the game, for those of whom the teller knows nothing. Each kind of news is a type:
///
///     struct BagOpened { const LootBoxManager::LootBox& bag; };
///
///     News<BagOpened>()({bag});                                      // tells it
///     News<BagOpened>().Add(*this, [](const BagOpened& news) {...}); // hears of it from now on
///
/// So a feature can follow another one that stands below it, which needs no change.
template <class T>
Engine::Event<const T&>& News() {
    static Engine::PerRun<Engine::Event<const T&>> event;
    return *event;
}
