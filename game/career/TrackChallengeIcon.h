#pragma once

#include "engine/draw/Texture.h"
#include "game/missions/challenges/TrackChallenge.h"

/// Pictures that tell at a glance what a challenge is about.
namespace TrackChallengeIcon {

std::shared_ptr<Engine::Texture> PictureOf(const TrackChallenge& challenge);

}  // namespace TrackChallengeIcon
