#pragma once

#include "engine/data/Describe.h"
#include "engine/motion/AimSolver.h"
#include "engine/motion/BodySolver.h"

/// Lets a rider stand on his feet and breathe, cheer once, or go on cheering as a winner does. He stands
/// where his object does and looks along its x axis.
class VictoryRider : public Engine::Component {
public:
    bool isWinner = false;
    bool showsGloves = false;  ///< he holds his hands out

    /// He throws up his arms.
    void PlayVictory();

    void OnFirstFrame() override;
    /// He takes the pose again that he had at first.
    void OnHide() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(VictoryRider, (Engine::Component), isWinner)

private:
    struct Joint {
        Engine::Ref<Engine::SceneObject> object;
        Engine::Vector3 position;
        Engine::Quaternion rotation;
    };
    std::vector<Joint> joints;  ///< as they were at first, on the object above

    Engine::BodySolver body;
    Engine::AimSolver eyes;
    Engine::Quaternion pelvisUpright;  ///< on his object
    float cheer = 0;                   ///< how high his arms are, 0 to 1
    float reach = 0;                   ///< how far he holds out his hands, 0 to 1
    double cheerEnd = 0;               ///< on Clock::unscaledTime
    double start = 0;                  ///< so that no two move alike
};
