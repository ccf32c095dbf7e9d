#pragma once

#include "game/backend/RaceEvent.h"
#include "game/backend/api/Events.h"

/// A session on a track of an event is used up when the player gets it. Until its time begins to run it stays
/// his, also when the answer is lost or the game ends: whoever asks again gets the same one.
namespace EventSession {

using Answer = ZarvoNet::API::Qrux::Events::StartEventRace::Response;
Engine::Promise<Answer> Take(Engine::Component& listener, const RaceEvent& event, size_t track);
/// Its time runs, or the player does not want it.
void Finish();

/// How many the player has left on a track, with the one that he has taken and not begun.
int Count(const RaceEvent& event, size_t track);

}  // namespace EventSession
