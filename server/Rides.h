#pragma once

#include "server/Database.h"

#include <string>
#include <string_view>

class Replay;

/// Who has ridden what. A run that somebody else has sent before is no ride of its own: whoever can see a run
/// can send it, from as many accounts as he likes.
namespace BackEnd::Rides {

struct Ride {
    /// What a ride leaves behind that no other one does: how high the bike was at some places on the way to
    /// the finish. It stays the same when the run is cut, its frames are taken at other moments, it is played
    /// a little slower or its file is written anew. Empty for one that did not come there.
    std::string imprint;
    double time = 0;  ///< in seconds
    /// Else he has only held the throttle: on the same bike all others ride the same.
    bool isSteered = false;
    std::string levelId;
    std::string userId;  ///< empty for those that come with the levels

    ENGINE_DESCRIBE(Ride, (), imprint, time, isSteered, levelId, userId)
};

/// The ride that a run shows, which comes to a finish line at a time.
Ride Of(const Replay& run, float finish, double time);
/// Remembers a ride.
void Keep(Database& database, const Ride& ride);
/// The same for one that counts on a board, unless it is a copy: then the answer is no.
bool Claim(Database& database, const Ride& ride, std::string_view boardId);
/// Whether a player has ridden anything that nobody else has.
bool HasAny(Database& database, std::string_view userId);

}  // namespace BackEnd::Rides
