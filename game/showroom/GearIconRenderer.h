#pragma once

#include "game/economy/RiderGearDecal.h"
#include "game/economy/records/Equipment.h"
#include "game/graphics/SkinVariation.h"
#include "game/showroom/IconStudio.h"

/// Pictures of garments, and of those who wear them, on a transparent ground.
namespace GearIconRenderer {

/// In the colours that it comes in. The picture is freed when nobody shows it any more.
Engine::Promise<IconStudio::Icon> RenderIcon(RiderGearDecal decal);
/// The same of a rider in a whole outfit, which is taken anew each time.
Engine::Promise<IconStudio::Icon> RenderIcon(SkinVariation outfit);
/// A rider on his feet, from his waist up. The picture is kept under a name, and freed when nobody shows it
/// any more.
Engine::Promise<IconStudio::Icon> RenderPortrait(ZarvoNet::Qrux::UserData::Equipment::Rider rider,
                                                 std::string name);

}  // namespace GearIconRenderer
