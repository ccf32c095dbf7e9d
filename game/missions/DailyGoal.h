#pragma once

#include "engine/core/DateTime.h"
#include "engine/data/Describe.h"
#include "game/backend/Shares.h"
#include "game/missions/MissionEvent.h"

#include <string>
#include <string_view>

/// A small task for one day, such as three backflips or two wins. What a goal of a type listens to, and when
/// it keeps what it has counted, is the same for all goals of the type.
struct DailyGoal {
    /// What an amount is made of. Tricks and their seconds count only when the race is won.
    enum class Unit { Events, Tricks, Seconds };
    /// How long the player has for the whole amount.
    enum class Span { Day, Race, Trick };
    struct Type {
        const char* name;  ///< as the design table has it
        MissionEvent::Kind event{};
        MissionEvent::Kind otherEvent = event;  ///< counts as well
        bool isForEachEvent = false;            ///< both are wanted that often
        Unit counts = Unit::Events;
        Span span = Span::Day;
        bool needsVersus = false;        ///< cannot be reached before versus is open
        bool isAboutOtherGoals = false;  ///< all others of the same day
    };
    /// None when there is no such type.
    static const Type* FindType(std::string_view name);

    /// What tells a goal from all others: one like it may have come yesterday, and still wait for its claim.
    struct Key {
        std::string id;
        Engine::DateTime receivedTime;

        bool operator==(const Key&) const = default;
    };
    Key key() const { return {id, receivedTime}; }

    /// What reports call it: "WinCareerRacesDailyGoal".
    std::string_view kind() const;

    std::string id;    ///< the same for all that want the same
    std::string type;  ///< its name
    int amount = 1;
    int amount2 = 0;    ///< of the other event, if it has its own
    float stored = 0;   ///< how much of the amount is done
    float stored2 = 0;  ///< the same of the other one
    bool isCompleted = false;
    bool hasClaimedReward = false;
    Engine::DateTime receivedTime;  ///< by the server's clock
    ZarvoNet::Shares shares;        ///< of what is done

    // Not kept.
    float current = 0, current2 = 0;          ///< with what the race under way may still take back
    float shownCurrent = 0, shownStored = 0;  ///< the progress, 0 to 1, that the player was last shown

    int total() const { return amount + amount2; }
    float storedProgress() const { return (stored + stored2) / static_cast<float>(total()); }
    float currentProgress() const { return (current + current2) / static_cast<float>(total()); }
    /// "2/3"
    std::string progressText() const;

    void Hear(const MissionEvent& event);
    /// Sets what is done. A goal that was reached once stays so.
    void SetStored(float done, float done2 = 0);
    /// After it was read.
    void OnRead();
    void BeforeSave() { shares.AddWhatIsNew({stored, stored2}); }
    /// Another device has done something for the same goal.
    void Join(const DailyGoal& other);

    ENGINE_DESCRIBE(DailyGoal, (), id, type, amount, amount2, stored, stored2, isCompleted, hasClaimedReward,
                    receivedTime, shares)

private:
    void Count(const MissionEvent& event, const Type& rules);
};
