#pragma once

#include "server/Board.h"

/// How players stand in versus: their trophies, and the leagues that these lead through.
namespace BackEnd::Leagues {

/// What each league begins with, the first one first.
const std::vector<int>& Floors();
/// From 1.
int TierOf(int trophies);

// How far trophies lead through all leagues, from 0 to 1, and the way back. The last league has some room,
// too.
double ProgressOf(int trophies);
int TrophiesAt(double progress);

struct Standing {
    int trophies = 0;
    int matches = 0;  ///< that he has ended
    /// His times lately, as shares of what the fastest rider of the server's needs there; 0 before the first.
    double pace = 0;

    ENGINE_DESCRIBE(Standing, (), trophies, matches, pace)
};
Standing Find(Database& database, const std::string& userId);
void Set(Database& database, const std::string& userId, const Standing& standing);

struct Row {
    int64_t rank = 0;  ///< among all players, from 1
    int trophies = 0;
    std::string userId;
};
/// Lists a league's best players.
std::vector<Row> ListTop(Database& database, int tier);
/// Lists those of a league who have about as many trophies as a player.
std::vector<Row> ListAround(Database& database, int tier, int trophies, const std::string& userId);

}  // namespace BackEnd::Leagues
