#pragma once

#include "engine/core/DateTime.h"
#include "engine/data/Describe.h"
#include "game/missions/MissionEvent.h"

#include <string>

/// A small task for one day, such as three backflips or two wins. What a goal of a type listens to, and when
/// it keeps what it has counted, is the same for all goals of the type.
struct DailyGoal {
    struct Type {
        const char* name;  ///< as the design table has it
        MissionEvent::Kind event{};
        bool isDuration = false;         ///< counts seconds in place of events
        bool isKeptByWinning = false;    ///< what happens in a race counts when it is won
        bool needsVersus = false;        ///< cannot be reached before versus is open
        bool isAboutOtherGoals = false;  ///< all others of the same day
    };
    /// None when there is no such type.
    static const Type* FindType(std::string_view name);

    std::string id;
    std::string type;  ///< its name
    int amount = 1;
    float stored = 0;  ///< how much of it is done
    bool isCompleted = false;
    bool hasClaimedReward = false;
    Engine::DateTime receivedTime;  ///< by the server's clock

    // Not kept.
    float current = 0;                        ///< with what the race under way may still take back
    float shownCurrent = 0, shownStored = 0;  ///< the progress, 0 to 1, that the player was last shown

    float storedProgress() const { return stored / static_cast<float>(amount); }
    float currentProgress() const { return current / static_cast<float>(amount); }
    /// "2/3"
    std::string progressText() const;

    void Hear(const MissionEvent& event);
    /// Sets what is done. A goal that was reached once stays so.
    void SetStored(float done);
    /// After it was read.
    void OnRead();

    ENGINE_DESCRIBE(DailyGoal, (), id, type, amount, stored, isCompleted, hasClaimedReward, receivedTime)
};
