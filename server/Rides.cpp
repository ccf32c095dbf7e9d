#include "server/Rides.h"

#include "game/simulation/Replay.h"
#include "server/Board.h"

#include <algorithm>
#include <array>
#include <cstring>

namespace BackEnd::Rides {
namespace {

constexpr size_t places = 8;         // on the way to the finish
constexpr double tolerance = 0.005;  // metres: numbers may have been rounded
using Imprint = std::array<Engine::Vector2, places>;

Imprint Read(const std::string& bytes) {
    Imprint imprint;
    std::memcpy(&imprint, bytes.data(), std::min(bytes.size(), sizeof imprint));
    return imprint;
}

bool IsSteered(const PlayerSnapshot& frame) {
    return !frame.hasCrossedFinishLine &&
           (frame.input.leanLeft || frame.input.leanRight || frame.input.brakes);
}

// By which it is found among thousands.
double MarkOf(const Imprint& imprint) {
    return static_cast<double>(imprint[places / 2].x);
}

}  // namespace

Ride Of(const Replay& run, float finish, double time) {
    Imprint imprint;
    for (size_t i = 0; i < places; ++i) {
        const float place = finish * static_cast<float>(i + 1) / (places + 1);
        const auto frame = std::ranges::find_if(run.snapshots, [&](const PlayerSnapshot& snapshot) {
            return snapshot.bike.frame.position.x >= place;
        });
        if (frame == run.snapshots.end()) return {};
        imprint[i] = frame->bike.frame.position;
    }
    return {.imprint = {reinterpret_cast<const char*>(&imprint), sizeof imprint},
            .time = time,
            .isSteered = std::ranges::any_of(run.snapshots, IsSteered)};
}

void Keep(Database& database, const Ride& ride) {
    if (ride.imprint.empty()) return;
    database.Run(
        "INSERT INTO rides (levelId, userId, time, isSteered, mark, imprint) VALUES (?, ?, ?, ?, ?, ?)",
        ride.levelId, ride.userId, ride.time, ride.isSteered, MarkOf(Read(ride.imprint)),
        Bytes{ride.imprint});
}

// Who only holds the throttle has a place beside the others who do, unless he is faster than they. But where
// there are prizes, the first one of them is enough.
bool Claim(Database& database, const Ride& ride, std::string_view boardId) {
    if (ride.imprint.empty()) return true;
    const Imprint mine = Read(ride.imprint);
    const auto isCopyOf = [&](const Ride& other) {
        const bool isSame = std::ranges::equal(mine, Read(other.imprint), [](const auto& a, const auto& b) {
            return static_cast<double>(glm::distance(a, b)) <= tolerance;
        });
        return isSame && (other.isSteered || ride.time < other.time ||
                          (boardId.starts_with("event") && Board(database, boardId).FindTime(other.userId)));
    };
    const auto others = database.Select<Ride>(
        "SELECT imprint, time, isSteered, levelId, userId FROM rides "
        "WHERE mark BETWEEN ? AND ? AND userId <> ?",
        MarkOf(mine) - tolerance, MarkOf(mine) + tolerance, ride.userId);
    if (std::ranges::any_of(others, isCopyOf)) return false;
    Keep(database, ride);
    return true;
}

bool HasAny(Database& database, std::string_view userId) {
    return database.Find<int>("SELECT 1 FROM rides WHERE userId = ? AND isSteered LIMIT 1", userId)
        .has_value();
}

}  // namespace BackEnd::Rides
