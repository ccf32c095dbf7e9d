#pragma once

#include "engine/ui/GridScroller.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Text.h"
#include "game/levels/LevelEnvironmentType.h"

#include <functional>
#include <string>

/// A row of a list of tracks: the track's name on a picture of its world, or, at the ends of the list, a
/// wheel that turns while the server is asked.
class TrackRow : public Engine::CellView {
public:
    Engine::Ref<Engine::SceneObject> normalEntry, spinnerEntry;  ///< one of them shows
    Engine::Ref<Engine::Picture> world;
    Engine::Ref<Engine::Text> trackName;
    Engine::Ref<Engine::Rectangle> nameRoom;  ///< in which its plate is as wide as the name
    Engine::Ref<Engine::Picture> spinnerImage;

    void ShowTrack(const std::string& name, LevelEnvironmentType environment, std::string_view variation);
    /// The function says in each frame how much of the wheel is there: at 1 it turns.
    void ShowSpinner(std::function<float()> fill);

    void OnFrame() override;

    ENGINE_DESCRIBE(TrackRow, (Engine::Component), normalEntry, spinnerEntry, world, trackName,
                    nameRoom, spinnerImage)

private:
    std::function<float()> getSpinnerFill;
};
