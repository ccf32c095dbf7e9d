#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"

class TrackChallenge;

/// A row that tells of a challenge: what to do, and what it pays or that it is done. The template
/// "Career/Challenge" is one.
class TrackChallengeInfo : public Engine::Component {
public:
    Engine::Ref<Engine::Text> name;  ///< none where there is no room for it
    Engine::Ref<Engine::Text> description, reward;
    Engine::Ref<Engine::SceneObject> done, open;  ///< one of the two shows
    Engine::Ref<Engine::Picture> icon;            ///< what the challenge is about

    void Show(const TrackChallenge& challenge, bool isDone, const std::string& pay);

    ENGINE_DESCRIBE(TrackChallengeInfo, (Engine::Component), name, description, reward, done, open, icon)
};
