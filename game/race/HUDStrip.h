#pragma once

#include "engine/core/SceneObject.h"
#include "engine/ui/LocalisedText.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

class Player;

/// What one always sees of a racer: his place, clock and lap, and how far he has come. Texts are written only
/// when one changes.
class HUDStrip : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject> positionPlate;  ///< gone when nobody else rides
    Engine::Ref<Engine::Text> positionLabel, timeLabel;
    Engine::Ref<Engine::LocalisedText> lapLabel;
    Engine::Ref<Engine::ProgressBar> progress;  ///< along the whole track

    /// Clock, lap and way of a racer as they are now.
    void Follow(const Player& player);
    virtual void SetPosition(int position, int total);
    virtual void SetTime(float seconds);
    void SetLap(int current, int amount);
    virtual void SetProgress(float share);

    ENGINE_DESCRIBE(HUDStrip, (Engine::Component), positionPlate, positionLabel, timeLabel, lapLabel,
                    progress)

private:
    int cachedPosition = -1, cachedTotal = -1;
    int cachedLap = -1, cachedLaps = -1;
    float cachedTime = -1;
    std::string clock;  ///< kept, so that the running time allocates nothing
};
