#pragma once

#include "engine/core/PerRun.h"
#include "engine/data/Describe.h"
#include "game/missions/MissionEvent.h"
#include "game/simulation/Gyro.h"

#include <memory>
#include <string>
#include <vector>

/// A task for one career track, such as two backflips in one race. assets/data/Challenges.json has them all.
/// Within a race a challenge is open until it is completed or has failed; what the player has done in a race
/// that he then loses does not count.
///
/// A trick raises the current progress at once. It is kept when the player has ridden on for a second, or has
/// reached the finish.
class TrackChallenge {
public:
    /// What a challenge sees of the race in each frame.
    struct Frame {
        float deltaTime = 0;         ///< seconds
        float playerX = 0;           ///< of the rear wheel, in metres from the start line
        float timeSinceRespawn = 0;  ///< seconds
        bool isCrashing = false;
        bool isAirborne = false;
        bool isFrontWheelInAir = false;
        bool isRearWheelInAir = false;
        Gyro::Leaning leaning{};
        float lapLength = 0;  ///< metres
        int laps = 1;
    };

    enum class Icon : int32_t {
        Airtime,
        Avoidcrash,
        Avoiddirt,
        Avoidsand,
        Avoidtracksection,
        Backflip,
        Error,
        Frontflip,
        Frontwheelie,
        Leanleft,
        Leanright,
        Rearwheelie,
        Stayonground,
        Trickcombo,
        Wininlessthan
    };

    /// A part of a track, in metres from the start line.
    struct Stretch {
        float left, right;
    };

    /// Developers see on the track where the challenges are to be done.
    static inline Engine::PerRun<bool> enableChallengeDebugTools;

    virtual ~TrackChallenge() = default;

    // Set by the list of all challenges.
    std::string id;  ///< zone, track and number: "1_5_2"
    std::string nameLocalizationKey;
    std::string descriptionLocalizationKey;

    bool isCompleted = false;
    bool hasFailed = false;
    float storedProgress = 0;        ///< what counts, 0 to 1
    float currentProgress = 0;       ///< with the trick that may still go wrong
    bool isPerformingTrick = false;  ///< one that this challenge is about

    bool isOpen() const { return !isCompleted && !hasFailed; }
    /// A trick is done and counts soon, unless something goes wrong.
    bool isVerifying() const { return isVerifyingTrick; }

    /// For a new race.
    void Reset();
    void SetCompleted();

    // In each frame, before and after the tricks that happened in it.
    void BeforeTrickDetection(const Frame& frame);
    virtual void AfterTrickDetection(const Frame& /*frame*/) {}
    virtual void Hear(const MissionEvent& event) = 0;
    /// In each frame in which the racer is in the stretch that the challenge is for.
    virtual void OnInsideBounds() {}

    virtual Icon icon() const = 0;
    /// "1/3"
    virtual std::string GetProgressText(float progress) const = 0;
    /// What stands for {[0]}, {[1]} and so on in the description.
    virtual std::vector<std::string> parameters() const { return {}; }
    std::string localizedDescription() const;
    /// Where it can be done; nothing when that is everywhere.
    virtual std::vector<Stretch> stretches(const Frame& /*track*/) const { return {}; }

    ENGINE_DESCRIBE(TrackChallenge, ())

protected:
    virtual void OnBeforeTrickDetection(const Frame& /*frame*/) {}
    virtual void OnReset() {}
    virtual void OnSetCompleted() {}
    virtual void OnVerifySuccess();
    /// Whether time counts towards keeping a trick.
    virtual bool canVerify() const { return true; }

    /// Begins the second after which a trick counts.
    void Verify();
    void StopVerifying() { isVerifyingTrick = false; }
    void RestartSafetyTime() { safetyTimer = 0; }
    /// Keeps everything at once, for the finish line. What is done by then is completed.
    void Commit();

private:
    bool isVerifyingTrick = false;
    float safetyTimer = 0;
};
