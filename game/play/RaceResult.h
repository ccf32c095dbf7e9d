#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/data/Template.h"

#include <vector>

namespace Engine {
class Text;
}

class PlayMode;

/// Who came when. Those who still ride find their places while the player looks.
class RaceResult : public Engine::Component {
public:
    Engine::Ref<Engine::Text> title;
    Engine::Ref<Engine::SceneObject> list;
    Engine::Ref<Engine::SceneObject> nextButton;  ///< only where another race can follow
    std::shared_ptr<Engine::Template> row, ownRow;

    static RaceResult& Open(PlayMode& mode);
    /// "2ND PLACE"
    static std::string TitleOf(int place);

    void OnFrame() override;
    void OnClickRestart();
    void OnClickMenu();
    void OnClickNext();

    ENGINE_DESCRIBE(RaceResult, (Engine::Component), title, list, nextButton, row, ownRow, OnClickRestart,
                    OnClickMenu, OnClickNext)

private:
    void Fill();

    Engine::Ref<PlayMode> mode;
    std::vector<float> shownTimes;  ///< 0 for those who still ride
};
