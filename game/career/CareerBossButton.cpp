#include "game/career/CareerBossButton.h"

#include "engine/data/Type.h"
#include "game/economy/OpponentEquipmentManager.h"

using namespace Engine;

ENGINE_TYPE(CareerBossButton)

void CareerBossButton::Init(int zone, int track) {
    CareerTrackButton::Init(zone, track);
    slab->look = Slab::Look::Boss;
    sign->colour = Colour::white;
    label->text = OpponentEquipmentManager::GetBossName(zone);
    bossInfo->SetActive(isLocked());
    for (Plate* bar : missionProgressBars) bar->object().SetActive(!isLocked());
}
