#pragma once

#include "game/economy/BikePart.h"
#include "game/showroom/IconStudio.h"

/// Pictures of bike parts in their own colours, on a transparent ground.
namespace BikePartIconRenderer {

enum class Size { Small = 256, Big = 512 };  ///< in pixels

/// The picture is freed when nobody shows it any more.
Engine::Promise<IconStudio::Icon> RenderIcon(BikePart part, Size size);

}  // namespace BikePartIconRenderer
