#pragma once

#include "engine/core/Random.h"
#include "game/backend/BotChallenge.h"
#include "game/backend/RaceEvent.h"
#include "server/Leagues.h"
#include "server/Storage.h"

/// The riders whom the server brings along, so that nobody plays alone: they have times on all boards, and
/// one may race against them at any hour. Their runs are those that come with the game's levels.
namespace BackEnd::Riders {

/// Gives them accounts, times and trophies. It does nothing when they have those of the present levels.
void Invite(Storage& storage);

/// Lets them take part in an event, if they have not yet.
void Enter(Database& database, const RaceEvent& event);

struct Opponent {
    std::string userId;
    BotChallenge challenge;

    ENGINE_DESCRIBE(Opponent, (), userId, challenge)
};
/// Finds one who rides about as fast as a player, a little faster or slower as it happens, on a track for his
/// trophies that is none of his last ones. None without riders.
std::optional<Opponent> Choose(Database& database, const Leagues::Standing& player,
                               const std::vector<std::string>& lastTracks, Engine::Random& random);
std::optional<Opponent> Find(Database& database, int64_t botId);
/// What a new time on a track makes of a player's pace.
double FollowPace(Database& database, double pace, const std::string& levelId, double time);

/// The bytes of a run by its key; none for one that a player has sent.
std::optional<std::string> FindRun(std::string_view blobKey);

}  // namespace BackEnd::Riders
