#pragma once

#include "game/missions/challenges/TrackChallenge.h"

/// Something that has to be held for so many seconds: at once, or in all.
class HeldTrickChallenge : public TrackChallenge {
public:
    float duration = 0;  ///< seconds
    bool isAccumulating = false;

    void Hear(const MissionEvent& event) override;
    std::string GetProgressText(float progress) const override;
    std::vector<std::string> parameters() const override;

    ENGINE_DESCRIBE(HeldTrickChallenge, (TrackChallenge), duration, isAccumulating)

protected:
    /// In each frame in which the trick goes on.
    void Hold(float deltaTime);
    void LetGo();
    void OnReset() override { heldTime = 0; }

private:
    void StartAgain();

    float heldTime = 0;
};
