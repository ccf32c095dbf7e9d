#include "server/Rides.h"

#include "engine/math/Scalar.h"
#include "game/simulation/Replay.h"
#include "server/Board.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <ranges>

namespace BackEnd::Rides {
namespace {

// How a ride came by a place on the way to the finish.
struct Passage {
    float height;  // of the bike
    float time;    // since the first place
};
// Between its frames nobody knows a ride exactly, least of all where it was thrown about.
constexpr float tolerance = 0.01f;  // metres, or seconds
constexpr int mostOthers = 2;       // places where even the same ride may be farther off
constexpr double mostAtMark = 0.1;  // metres
constexpr size_t places = 16;
using Imprint = std::array<Passage, places>;

Imprint Read(const std::string& bytes) {
    Imprint imprint{};
    std::memcpy(&imprint, bytes.data(), std::min(bytes.size(), sizeof imprint));
    return imprint;
}

bool IsSteered(const PlayerSnapshot& frame) {
    return !frame.hasCrossedFinishLine &&
           (frame.input.leanLeft || frame.input.leanRight || frame.input.brakes);
}

// By which it is found among thousands.
double MarkOf(const Imprint& imprint) {
    return static_cast<double>(imprint[places / 2].height);
}

// Whoever has steered has ridden alone as he did, so it is his ride also when it is played at another speed.
bool IsSame(const Imprint& mine, const Imprint& other, bool isSteered) {
    const float speed = isSteered && mine.back().time > 0 ? other.back().time / mine.back().time : 1;
    int others = 0;
    for (size_t i = 0; i < places; ++i)
        others += std::abs(mine[i].height - other[i].height) > tolerance ||
                  std::abs(mine[i].time * speed - other[i].time) > tolerance;
    return others <= mostOthers;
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
        const PlayerSnapshot& last = frame == run.snapshots.begin() ? *frame : *std::prev(frame);
        const Engine::Vector2 from = last.bike.frame.position, to = frame->bike.frame.position;
        const float way = Engine::InverseLerp(from.x, to.x, place);
        imprint[i] = {Engine::Lerp(from.y, to.y, way), Engine::Lerp(last.timestamp, frame->timestamp, way)};
    }
    for (Passage& passage : imprint | std::views::reverse) passage.time -= imprint.front().time;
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
        const bool isSame = IsSame(mine, Read(other.imprint), other.isSteered);
        return isSame && (other.isSteered || ride.time < other.time ||
                          (boardId.starts_with("event") && Board(database, boardId).FindTime(other.userId)));
    };
    const auto others = database.Select<Ride>(
        "SELECT imprint, time, isSteered, levelId, userId FROM rides "
        "WHERE mark BETWEEN ? AND ? AND userId <> ?",
        MarkOf(mine) - mostAtMark, MarkOf(mine) + mostAtMark, ride.userId);
    if (std::ranges::any_of(others, isCopyOf)) return false;
    Keep(database, ride);
    return true;
}

bool HasAny(Database& database, std::string_view userId) {
    return database.Find<int>("SELECT 1 FROM rides WHERE userId = ? AND isSteered LIMIT 1", userId)
        .has_value();
}

}  // namespace BackEnd::Rides
