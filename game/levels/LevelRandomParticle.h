#pragma once

#include "engine/core/Random.h"
#include "engine/core/Routine.h"
#include "engine/data/Describe.h"
#include "engine/math/Vector.h"
#include "engine/sound/AudioClip.h"

#include <memory>
#include <vector>

/// Something that happens in a landscape now and then, such as a geyser: plays all particle systems on its
/// object and below it, and a sound.
class LevelRandomParticle : public Engine::Component {
public:
    Engine::Vector2 randomStartDelayTime{5, 15};  ///< seconds from one time to the next, at least and at most
    /// One of them is played each time; there may be none.
    std::vector<std::shared_ptr<Engine::AudioClip>> audioClips;

    void OnShow() override;

    ENGINE_DESCRIBE(LevelRandomParticle, (Engine::Component), randomStartDelayTime, audioClips)

private:
    Engine::Routine PlayNowAndThen();

    Engine::Random random;  ///< of its own: what is seen must not change what happens
};
