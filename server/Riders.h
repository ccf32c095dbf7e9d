#pragma once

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

/// An opponent of about as many trophies as a player, on another track than his last ones. Who has won his
/// last match gets a harder one, so that everybody wins about every second one. None without riders.
struct Opponent {
    std::string userId;
    BotChallenge challenge;
};
std::optional<Opponent> Choose(Database& database, const Leagues::Standing& player,
                               const std::vector<std::string>& lastTracks);
std::optional<Opponent> Find(Database& database, int64_t botId);

/// The bytes of a run by its key; none for one that a player has sent.
std::optional<std::string> FindRun(std::string_view blobKey);

}  // namespace BackEnd::Riders
