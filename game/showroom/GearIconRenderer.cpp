/*
 * Dresses a rider model on a set and has IconStudio film it. The three ways share the same order:
 * wait for a turn, open the set, wait until the equipment is on, then film. Garments and portraits
 * are first looked up by name, while whole outfits are filmed anew.
 */
#include "game/showroom/GearIconRenderer.h"

#include "engine/core/SceneObject.h"
#include "game/graphics/RiderEquipment.h"

using namespace Engine;

Promise<IconStudio::Icon> GearIconRenderer::RenderIcon(RiderGearDecal decal) {
    constexpr int pixels = 512;
    // Copied now, because the decal is moved into SetEquipment before the name is used.
    const std::string name = decal.id;
    if (const auto icon = IconStudio::Find(name)) co_return icon;
    co_await IconStudio::Turn();
    SceneObject& set = IconStudio::Open("GearIconRenderer");
    co_await set.FindInChildren<RiderEquipment>()->SetEquipment(std::move(decal));
    co_return IconStudio::Film(set, name, pixels);
}

Promise<IconStudio::Icon> GearIconRenderer::RenderIcon(SkinVariation outfit) {
    constexpr int pixels = 256;
    co_await IconStudio::Turn();
    SceneObject& set = IconStudio::Open("GearIconRenderer");
    // The outfit is passed without a move, since its name is still needed for the picture.
    co_await set.FindInChildren<RiderEquipment>()->SetEquipment(outfit, true);
    co_return IconStudio::Film(set, "Outfits/" + outfit.variationName, pixels);
}

Promise<IconStudio::Icon> GearIconRenderer::RenderPortrait(ZarvoNet::Qrux::UserData::Equipment::Rider rider,
                                                           std::string name) {
    constexpr int pixels = 512;
    // Given to Film in place of a size measured from the mesh, so the picture shows 1 metre from
    // top to bottom.
    constexpr float halfHeight = 0.5f;  // metres
    if (const auto icon = IconStudio::Find(name)) co_return icon;
    co_await IconStudio::Turn();
    SceneObject& set = IconStudio::Open("RiderPortrait");
    co_await set.FindInChildren<RiderEquipment>()->SetEquipment(std::move(rider),
                                                                RiderEquipment::Detail::Display);
    co_return IconStudio::Film(set, name, pixels, halfHeight);
}
