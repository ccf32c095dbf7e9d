/*
 * Shows a bag slot either as empty or with the bag's picture, name, tier, timer and open text. The
 * texts are worked out when Show is called, so a timer that is to run down needs repeated calls.
 */
#include "game/menus/store/LootBoxSlot.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/economy/LootBoxManager.h"
#include "game/foundation/TimeUtil.h"

using namespace Engine;

ENGINE_TYPE(LootBoxSlot)

void LootBoxSlot::Show(const std::optional<LootBoxManager::LootBox>& box) {
    contents->SetActive(box.has_value());
    emptiness->SetActive(!box);
    if (!box) return;
    picture->ShowBag(box->rarityEnum);
    nameLabel->text = Localisation::Text(box->nameLocalizeKey);
    tierLabel->text = Localisation::Text("Menus/Bags/Tier", {{"TIER", std::to_string(box->tier)}});
    // Readiness and time left come from the manager's current box, so they count only for an
    // assigned one. Any other bag shows its whole openDuration.
    const bool isReady = box->isAssigned() && LootBoxManager::isCurrentBoxReadyToOpen();
    timerLabel->text =
        isReady
            ? Localisation::Text("Menus/Bags/Done")
            : Utils::TimeUtil::ToUIString(
                  box->isAssigned() ? LootBoxManager::GetCurrentBoxTimeLeft() : box->openDuration, -10, true);
    openLabel->text =
        isReady ? Localisation::Text("Menus/Bags/OpenNow")
                : Localisation::Text(
                      "Menus/Bags/Open",
                      {{"PRICE", "<sprite name=currency hard>" +
                                     std::to_string(LootBoxManager::GetInstantOpenLootBoxCost(*box))}});
}
