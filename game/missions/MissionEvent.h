#pragma once

#include <cstdint>

/// Something that the player has done, as daily goals and track challenges hear of it.
struct MissionEvent {
    enum class Kind : int32_t {
        OtherMissionCompleted,
        CareerRaceWon,
        VersusRaceWon,
        JamSessionCompleted,
        PartBoxOpened,
        // In a career race. Tricks are told in every frame and once when they end.
        AirTime,
        AirTimeCompleted,
        Wheelie,
        WheelieCompleted,
        Nosie,
        NosieCompleted,
        BackflipCompleted,
        FrontflipCompleted,
        CrossFinishLine,
        FinishTimesCollected,
        FinishRace,
        AbortCurrentRace,
        Lap,
        Crash,  ///< in every frame until the player rides again
    };

    Kind kind{};
    float seconds = 0;  ///< of a trick: in this frame, at its end in all; of the race: the player's time
    float bestEnemyTime = 0;    ///< seconds
    bool didPlayerWin = false;  ///< by his place
    int lap = 0;                ///< completed laps; -1 up to the start line
    int totalLaps = 0;
};
