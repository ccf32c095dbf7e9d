#include "game/career/TrackChallengeIcon.h"

#include "engine/data/Resources.h"

#include <array>

std::shared_ptr<Engine::Texture> TrackChallengeIcon::PictureOf(const TrackChallenge& challenge) {
    constexpr std::array names{"air-time",       "avoid-crash", "avoid-dirt",   "avoid-sand",
                               "avoid-section",  "backflip",    "warning",      "frontflip",
                               "nose-wheelie",   "lean-back",   "lean-forward", "wheelie",
                               "stay-on-ground", "combo",       "time"};
    return Engine::Resources::Load<Engine::Texture>(std::string("Icons/") +
                                                    names.at(static_cast<size_t>(challenge.icon())));
}
