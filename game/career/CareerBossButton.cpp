/*
 * Dresses a track button as the boss of its zone, with a name, a tint and a portrait that is
 * rendered on demand. Init runs again whenever the menu refreshes, while the portrait is asked for
 * only when the zone changes.
 */
#include "game/career/CareerBossButton.h"

#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "game/economy/CareerManager.h"
#include "game/economy/OpponentEquipmentManager.h"
#include "game/levels/LevelManager.h"
#include "game/showroom/GearIconRenderer.h"

using namespace Engine;

ENGINE_TYPE(CareerBossButton)

void CareerBossButton::Init(int zone, int track) {
    // The base goes first, because the lines below replace some of what a track button shows.
    CareerTrackButton::Init(zone, track);
    slab->look = Slab::Look::Boss;
    sign->colour = Colour::white;
    label->text = isLocked()
                      ? LevelManager::GetCachedLevelMeta(CareerManager::GetCachedTrackId(zone, track))->name
                      : OpponentEquipmentManager::GetBossName(zone);
    bossInfo->SetActive(isLocked());
    if (isLocked()) challengeBars->SetActive(false);
    portrait->colour = isLocked() ? Style::ColourOf("ink") : Colour::white;
    ShowPortrait();
}

void CareerBossButton::ShowPortrait() {
    // When only the lock has changed, the picture stays and Init merely tints it anew.
    if (portraitZone == zoneNumber) return;
    portraitZone = zoneNumber;
    portrait->texture = nullptr;
    GearIconRenderer::RenderPortrait(OpponentEquipmentManager::GetBossEquipment(zoneNumber).rider,
                                     "Bosses/" + std::to_string(zoneNumber))
        .Done(*this, [this, zone = zoneNumber](const IconStudio::Icon& picture) {
            // A portrait that arrives after the button has moved to another zone is dropped.
            if (zone == portraitZone) portrait->texture = picture;
        });
}
