#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

namespace Engine {
class Text;
}

class UIGraph;

/// How many frames there are in a second. It counts only while it is shown.
class FpsCounter : public Engine::Component {
public:
    Engine::Ref<Engine::Text> label;
    Engine::Ref<UIGraph> graph;  ///< of how long each frame took

    float currentFps = 0;  ///< over the last half second
    float averageFps = 0;  ///< over the last ten seconds

    void OnFrame() override;

    ENGINE_DESCRIBE(FpsCounter, (Engine::Component), label, graph)

private:
    /// Counts the frames of an interval.
    struct Count {
        double interval;  ///< seconds
        double time = 0;
        int frames = 0;

        /// When the interval is over, sets their number in a second.
        void Add(double frameTime, float& fps);
    };
    Count current{0.5}, average{10};
};
