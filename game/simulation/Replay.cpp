/*
 * Records a run as a list of snapshots, plays it at a given time and turns it into bytes and back.
 * A recording goes through Record at each step and ends with FinalizeReplay; the constructors that
 * read bytes fill the same list and finalise it themselves. Frames lie in order of time, on which
 * Play and the searches rely. The bytes are a JSON header, which holds the number of frames, and
 * then the frames.
 */
#include "game/simulation/Replay.h"

#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/data/RecordCount.h"
#include "engine/math/Scalar.h"

#include <algorithm>
#include <cassert>
#include <cmath>
#include <limits>

using Engine::Vector3;

namespace {

// In metres, far beyond every track and every crash.
constexpr float farthest = 100'000, widest = 50;

// Measures the parts from the frame, which itself must lie near the start line. A coordinate that
// is not a number fails as well, since comparisons with it are false.
bool IsPossible(const PlayerSnapshot& snapshot) {
    const Engine::Vector2 place = snapshot.bike.frame.position;
    const auto isNear = [](const Engine::Vector2& one, const Engine::Vector2& other, float most) {
        return std::abs(one.x - other.x) <= most && std::abs(one.y - other.y) <= most;
    };
    return isNear(place, {0, 0}, farthest) && isNear(snapshot.bike.rearWheel.position, place, widest) &&
           isNear(snapshot.bike.frontWheel.position, place, widest) &&
           isNear(snapshot.rider.position, place, widest) && isNear(snapshot.centerOfMass, place, widest);
}

}  // namespace

void Replay::Header::Restart() {
    didFinish = false;
    frameCount = 0;
    finishTime = 0;
    distanceTraveled = 0;
}

Replay::Replay(float startLine, std::optional<Equipment> equipment) : startLinePosition(startLine) {
    header.equipment = std::move(equipment);
}

Replay::Replay(std::string bytes, float startLine) : Replay(startLine) {
    Engine::MemoryStream stream(std::move(bytes));
    Engine::BinaryReader reader(stream);
    ReadFrames(reader);
}

Replay::Replay(Engine::BinaryReader& reader, float startLine) : Replay(startLine) {
    ReadFrames(reader);
}

void Replay::ReadFrames(Engine::BinaryReader& reader) {
    header = Engine::Json::Read<Header>(reader.ReadString());
    if (header.magicNumber != Header::expectedMagicNumber) throw Engine::FormatError("Wrong magic number");
    for (const float value : {header.finishTime, header.distanceTraveled, header.secondsPerFrame})
        if (!std::isfinite(value)) throw Engine::FormatError("A replay's header holds a number that is none");
    CompleteEquipment();

    constexpr int64_t leastBytes = 64;  // of a frame that holds a bike
    // Has to come before the resize, which takes memory for as many frames as the header claims.
    Engine::CheckRecordCount(reader.stream, header.frameCount, leastBytes);
    snapshots.resize(header.frameCount);
    // The lowest float lets the first frame have any finite time. Later ones may repeat a time but
    // not go back.
    float time = -std::numeric_limits<float>::max();
    for (PlayerSnapshot& snapshot : snapshots) {
        const int64_t begin = reader.stream.position();
        ObjectSerializer::Deserialize(snapshot, reader);
        // Else a file of many runs would take a hundred times the memory that it has bytes.
        if (reader.stream.position() - begin < leastBytes)
            throw Engine::FormatError("A replay's frame holds no bike");
        if (snapshot.timestamp < time || !IsPossible(snapshot))
            throw Engine::FormatError("Nobody can have ridden this run");
        time = snapshot.timestamp;
    }
    CompleteLaps();
    StopWheelsAtStart();
    isFinalized = true;
}

// No lap is stored behind the finish, where the last one was completed.
void Replay::CompleteLaps() {
    // Goes forwards, because each frame behind the finish builds on the one before: a last lap of
    // 1 gives 2 to the first such frame and 2 to all that follow.
    for (size_t i = 1; i < snapshots.size(); ++i) {
        const PlayerSnapshot& before = snapshots[i - 1];
        if (snapshots[i].hasCrossedFinishLine)
            snapshots[i].lap = before.lap + (before.hasCrossedFinishLine ? 0 : 1);
    }
}

void Replay::Serialize(Engine::BinaryWriter& writer) const {
    // Works on a copy, as the header's own count is not kept up to date while recording.
    Header written = header;
    written.frameCount = frameCount();
    writer.Write(Engine::Json::Write(written, Engine::Json::Dialect::Typed));
    if (snapshots.empty()) Engine::Log::Error("Serialized a replay with 0 snapshots");
    for (const PlayerSnapshot& snapshot : snapshots) ObjectSerializer::Serialize(snapshot, writer);
}

std::string Replay::Serialize() const {
    Engine::MemoryStream stream;
    Engine::BinaryWriter writer(stream);
    Serialize(writer);
    // A member is not moved by a plain return, so without the move the bytes would be copied.
    return std::move(stream.content);
}

// Replays that were read have equipment from here on, while a recording may have none. An invalid
// rider gives way to the default one, and the rest stays.
void Replay::CompleteEquipment() {
    if (!header.equipment) header.equipment.emplace();
    if (!header.equipment->hasValidRider()) header.equipment->rider = {};
}

// Called both after reading and when finalising, so that either kind of replay begins with wheels
// at rest.
void Replay::StopWheelsAtStart() {
    if (snapshots.empty()) return;
    snapshots.front().bike.rearWheel.angularVelocity = 0;
    snapshots.front().bike.frontWheel.angularVelocity = 0;
}

Vector3 Replay::startPosition() const {
    return snapshots.empty() ? Vector3(0) : PositionOn(snapshots.front());
}

Vector3 Replay::endPosition() const {
    return snapshots.empty() ? Vector3(0) : PositionOn(snapshots.back());
}

Vector3 Replay::PositionOn(const PlayerSnapshot& snapshot) const {
    const Engine::Vector2 middle =
        Engine::Lerp(snapshot.bike.rearWheel.position, snapshot.bike.frontWheel.position, 0.5f);
    // Snapshots count x from the start line: wheels at 1 and 3 with the line at 10 give 12.
    return {middle.x + startLinePosition, middle.y, 0};
}

void Replay::Record(const PlayerSnapshot& snapshot, float raceClock) {
    const float time = snapshot.timestamp;
    // Until the race starts each step overwrites the first frame, so the run opens with the latest
    // state before the start.
    if (raceClock <= 0 && time <= 0) {
        if (snapshots.empty()) {
            snapshots.reserve(1200);  // 40 s
            snapshots.emplace_back();
        }
        snapshots.front() = snapshot;
    }

    // The times of steps are rounded; a frame that is due in a moment is due now.
    constexpr float tolerance = secondsPerFrame / 4;
    // The tolerance is 1/120 s, so after a frame at 0 the next is taken from 0.025 s on.
    if (time - lastFrameTime >= secondsPerFrame - tolerance) {
        assert((snapshots.empty() || snapshots.back().timestamp <= time) && "Play walks along the times");
        // Moves on by whole frames instead of to `time`, so that lateness does not add up: a step
        // at 0.04 s sets it to 1/30 s. After a gap up to 0.1 s it moves three frames on, but only
        // one snapshot is kept.
        lastFrameTime += std::ceil((time - tolerance - lastFrameTime) / secondsPerFrame) * secondsPerFrame;
        snapshots.push_back(snapshot);
    }

    const float x = snapshot.bike.frame.position.x;
    if (!snapshot.hasCrossedFinishLine) {
        // Runs at each step, also when no frame was due. Riding back does not lower the distance;
        // the first step behind the finish sets it for good.
        header.distanceTraveled = std::max(header.distanceTraveled, x);
    } else if (!header.didFinish) {
        header.didFinish = true;
        header.distanceTraveled = x;
    }
}

void Replay::FinalizeReplay(float finishTime, bool crashInAir) {
    if (snapshots.empty()) return;
    header.finishTime = finishTime;
    header.frameCount = frameCount();
    StopWheelsAtStart();
    PlayerSnapshot& last = snapshots.back();
    // One wheel on the ground still counts as in the air.
    if (crashInAir && !(last.hasFrontWheelContact && last.hasRearWheelContact)) last.isCrashing = true;
    isFinalized = true;
}

void Replay::Restart(float fromTime) {
    isFinalized = false;
    header.Restart();
    if (fromTime < 0 || snapshots.empty()) {
        snapshots.clear();
        lastFrameTime = 0;
        snapshotIndex = 0;
        return;
    }
    const auto behind = std::find_if(snapshots.begin(), snapshots.end(),
                                     [&](const PlayerSnapshot& frame) { return frame.timestamp > fromTime; });
    // With frames at 1.0, 1.1 and 1.2 s, a restart from 1.05 keeps 1.1 as the last one. Recording
    // then goes on from that frame's time, which keeps the times in order.
    if (behind != snapshots.end()) snapshots.erase(behind + 1, snapshots.end());
    snapshotIndex = snapshots.size() - 1;
    lastFrameTime = snapshots.back().timestamp;
    // The header was cleared above, so the distance starts again from the last frame kept.
    header.distanceTraveled = snapshots.back().bike.frame.position.x;
}

// Goes on from the frame where the last call ended, so steady playback in either direction takes
// few steps.
const PlayerSnapshot& Replay::Play(float time) {
    if (snapshots.empty()) return interpolatedSnapshot;
    const PlayerSnapshot& current = snapshots[snapshotIndex];
    if (current.timestamp == time) return current;

    // Walks to the first frame at or behind the time, seen in the direction of the walk.
    const bool isForward = current.timestamp < time;
    const size_t end = isForward ? snapshots.size() - 1 : 0;
    if (snapshotIndex == end) return current;
    // Returns the index it leaves, so that `from` stays the neighbour of `snapshotIndex`.
    const auto step = [&] { return isForward ? snapshotIndex++ : snapshotIndex--; };
    size_t from = step();
    const auto isShort = [&](float frameTime) { return isForward ? frameTime < time : frameTime > time; };
    while (snapshotIndex != end && isShort(snapshots[snapshotIndex].timestamp)) from = step();

    const PlayerSnapshot &a = snapshots[from], &b = snapshots[snapshotIndex];
    // Also holds backwards, where `a` is the later frame: from 2 s to 1 s, a time of 1.75 gives
    // 0.25.
    interpolatedSnapshot.Interpolate(a, b, Engine::InverseLerp(a.timestamp, b.timestamp, time));
    return interpolatedSnapshot;
}

// A frame exactly at the time counts as after it: with frames at 1 and 2, a time of 2 gives 1 here
// and 2 from GetSnapshotAfter.
const PlayerSnapshot& Replay::GetSnapshotBefore(float time) const {
    const auto next = std::find_if(snapshots.begin(), snapshots.end(),
                                   [&](const PlayerSnapshot& frame) { return frame.timestamp >= time; });
    return next == snapshots.begin() ? snapshots.front() : *(next - 1);
}

const PlayerSnapshot& Replay::GetSnapshotAfter(float time) const {
    const auto next = std::find_if(snapshots.begin(), snapshots.end(),
                                   [&](const PlayerSnapshot& frame) { return frame.timestamp >= time; });
    return next == snapshots.end() ? snapshots.back() : *next;
}
