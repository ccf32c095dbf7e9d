#pragma once

#include "game/economy/RiderGearDecal.h"
#include "game/scenes/IconStudio.h"

/// Pictures of garments, white where they take the rider's colours, on a transparent ground.
namespace GearIconRenderer {

/// The picture is freed when nobody shows it any more.
Engine::Promise<IconStudio::Icon> RenderIcon(RiderGearDecal decal);

}  // namespace GearIconRenderer
