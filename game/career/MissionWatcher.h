#pragma once

#include "game/missions/challenges/TrackChallenge.h"
#include "game/simulation/TrickWatcher.h"

class Player;

/// Tells the missions what the player's racer does in a career race. Give it to the race's TrickDetector.
class MissionWatcher : public TrickWatcher {
public:
    /// The racer must outlive it.
    explicit MissionWatcher(const Player& player) : player(&player) {}

    void BeforeTrickDetection() override;
    void AfterTrickDetection() override;
    void OnCrossFinishLine() override { Tell(MissionEvent::Kind::CrossFinishLine); }
    void OnCrash() override { Tell(MissionEvent::Kind::Crash); }
    void OnLap(int completedLaps) override;
    void OnBackflipCompleted() override { Tell(MissionEvent::Kind::BackflipCompleted); }
    void OnFrontflipCompleted() override { Tell(MissionEvent::Kind::FrontflipCompleted); }
    void OnWheelie(float /*wheelieTime*/, float frameTime) override {
        Tell(MissionEvent::Kind::Wheelie, frameTime);
    }
    void OnWheelieCompleted(float wheelieTime) override {
        Tell(MissionEvent::Kind::WheelieCompleted, wheelieTime);
    }
    void OnNosie(float /*nosieTime*/, float frameTime) override {
        Tell(MissionEvent::Kind::Nosie, frameTime);
    }
    void OnNosieCompleted(float nosieTime) override { Tell(MissionEvent::Kind::NosieCompleted, nosieTime); }
    void OnAirTime(float added) override { Tell(MissionEvent::Kind::AirTime, added); }
    void OnAirTimeCompleted(float airTime) override { Tell(MissionEvent::Kind::AirTimeCompleted, airTime); }

protected:
    // Who hears it: the player's missions, unless somebody else asks.
    virtual void Tell(const MissionEvent& event);
    virtual void TellBefore(const TrackChallenge::Frame& frame);
    virtual void TellAfter(const TrackChallenge::Frame& frame);

private:
    void Tell(MissionEvent::Kind kind, float seconds = 0) { Tell({.kind = kind, .seconds = seconds}); }
    /// For developers: where the track's challenges are to be done.
    void DrawStretches() const;

    const Player* player;
    TrackChallenge::Frame frame;
};
