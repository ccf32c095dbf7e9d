#pragma once

#include "engine/ui/Text.h"
#include "game/menus/ProfilePicture.h"

/// One of two racers after a race: his picture, his name and his time. The better one stands above, with a
/// golden stripe. Its template is "Board/Racer"; menus add what else they tell.
class RacerPanel : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject> firstStripe, secondStripe;  ///< one of them shows
    Engine::Ref<ProfilePicture> avatar;
    Engine::Ref<Engine::Text> nameLabel, titleLabel, timeLabel;
    Engine::Ref<Engine::SceneObject> gapNode;  ///< hidden without a gap
    Engine::Ref<Engine::Text> gapLabel;

    /// Puts him above or below the other one, as far apart as both need.
    void SetLeading(bool isLeading);
    /// The gap is how much slower he was, negative when he was faster.
    void SetTime(const std::string& title, std::optional<float> time, std::optional<float> otherTime);

    ENGINE_DESCRIBE(RacerPanel, (Engine::Component), firstStripe, secondStripe, avatar, nameLabel, titleLabel,
                    timeLabel, gapNode, gapLabel)
};
