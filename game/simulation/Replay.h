#pragma once

#include "game/economy/records/Equipment.h"
#include "game/simulation/PlayerSnapshot.h"

#include <optional>
#include <vector>

/// One recorded run of one racer: how it ended, what the racer wore and rode, and 30 snapshots a second. The
/// same bytes are a replay file, an upload and a ghost inside a level file.
class Replay {
public:
    using Equipment = ZarvoNet::Qrux::UserData::Equipment;

    static constexpr float secondsPerFrame = 1.0f / 30;

    struct Header {
        static constexpr int32_t expectedMagicNumber = 0x1badfa11;

        int32_t magicNumber = expectedMagicNumber;
        int32_t versionNumber = 0;
        bool didFinish = false;
        float secondsPerFrame = Replay::secondsPerFrame;
        int32_t frameCount = 0;      ///< set when the replay is finalised or written
        float finishTime = 0;        ///< race time in seconds, 0 for a run that did not finish
        float distanceTraveled = 0;  ///< the farthest x of the bike up to the finish, in metres
        std::optional<Equipment> equipment;

        /// Forgets the run but not the equipment.
        void Restart();

        ENGINE_DESCRIBE(Header, (), magicNumber, versionNumber, didFinish, secondsPerFrame, frameCount,
                        finishTime, distanceTraveled, equipment)
    };

    /// An empty recording for a level whose start line lies at this x.
    explicit Replay(float startLinePosition, std::optional<Equipment> equipment = {});
    /// Reads the bytes of a replay. What is wrong with them raises a std::runtime_error, and so does a run
    /// that no bike can have ridden: it would hold up whoever draws it.
    Replay(std::string bytes, float startLinePosition);
    /// The same for a replay that others may follow. The reader stands behind it then, where the next one
    /// begins.
    Replay(Engine::BinaryReader& reader, float startLinePosition);

    Header header;
    float startLinePosition;
    bool isFinalized = false;  ///< the recording is complete
    std::vector<PlayerSnapshot> snapshots;

    int frameCount() const { return static_cast<int>(snapshots.size()); }
    /// The time of the last frame.
    float recordingLength() const { return snapshots.empty() ? 0 : snapshots.back().timestamp; }
    /// Where the middle of the bike stood on the course at first and at last.
    Engine::Vector3 startPosition() const;
    Engine::Vector3 endPosition() const;

    /// Takes the racer's snapshot of this step; keeps it when a frame is due. Until the race starts only the
    /// latest one is kept.
    void Record(const PlayerSnapshot& snapshot, float raceClock);
    /// Completes a recording that has frames. With `crashInAir` a bike that ends in the air is shown
    /// crashing.
    void FinalizeReplay(float finishTime, bool crashInAir);
    /// Records anew: from a time on, where what lies before it is kept up to the first frame behind it, or
    /// with a negative time from the beginning.
    void Restart(float fromTime = -1);

    /// The run at a race time, blended between two frames. The result is valid until the next call or change.
    const PlayerSnapshot& Play(float time);
    /// The last frame before a time and the first one from it on, or the nearest there is. Need a frame.
    const PlayerSnapshot& GetSnapshotBefore(float time) const;
    const PlayerSnapshot& GetSnapshotAfter(float time) const;

    void Serialize(Engine::BinaryWriter& writer) const;
    std::string Serialize() const;

    ENGINE_DESCRIBE(Replay, (), header, isFinalized)

private:
    void ReadFrames(Engine::BinaryReader& reader);
    void CompleteEquipment();
    void CompleteLaps();
    void StopWheelsAtStart();
    Engine::Vector3 PositionOn(const PlayerSnapshot& snapshot) const;

    double lastFrameTime = 0;  // race time up to which frames have been taken
    size_t snapshotIndex = 0;  // where Play ended
    PlayerSnapshot interpolatedSnapshot;
};
