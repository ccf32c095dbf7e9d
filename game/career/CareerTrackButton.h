#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Plate.h"
#include "engine/ui/Slab.h"
#include "engine/ui/Text.h"

#include <vector>

/// A track on the map of the career: whether it is open, how the player did there, and how many of its
/// challenges he has completed.
class CareerTrackButton : public Engine::Component {
public:
    Engine::Ref<Engine::Slab> slab;
    Engine::Ref<Engine::Text> label;          ///< the track's number
    Engine::Ref<Engine::Picture> sign;        ///< medal, flag or lock
    Engine::Ref<Engine::SceneObject> trophy;  ///< alone, when there is nothing left to do
    Engine::Ref<Engine::SceneObject> challengeBars;
    std::vector<Engine::Ref<Engine::Plate>> missionProgressBars;  ///< one for each challenge

    virtual void Init(int zone, int track);
    /// Tells what the track asks and pays, or why it is closed.
    virtual void OnClick();

    ENGINE_DESCRIBE(CareerTrackButton, (Engine::Component), slab, label, sign, trophy, challengeBars,
                    missionProgressBars, OnClick)

protected:
    bool isLocked() const;

    int zoneNumber = 1;
    int trackNumber = 1;

private:
    void ShowSign(int bestPlacement, bool isNext);
    /// Whether all of them are done.
    bool ShowChallenges(bool isNext);
};
