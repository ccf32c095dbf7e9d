/*
 * Fills one place for a gear bag, or shows it empty. Show keeps nothing from one call to the next
 * and may be called again whenever the bag or its time changes; whether the bag is ready decides
 * icon, colours, button and texts together.
 */
#include "game/store/LootBoxSlot.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Enum.h"
#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "engine/ui/Chooser.h"
#include "game/economy/LootBoxManager.h"
#include "game/foundation/StringExt.h"
#include "game/foundation/TimeUtil.h"

using namespace Engine;

ENGINE_TYPE(LootBoxSlot)

void LootBoxSlot::Show(const std::optional<LootBoxManager::LootBox>& box) {
    // An earlier bag may have been moved or shrunk here, and the next one has to start in its
    // place at full size.
    bag->shift = {0, 0};
    bag->object().transform.SetLocalScale({1, 1, 1});
    contents->SetActive(box.has_value());
    emptiness->SetActive(!box);
    if (!box) return;
    picture->ShowBag(box->rarityEnum);
    nameLabel->text = Localisation::Text(box->nameLocalizeKey);
    tierLabel->text = Localisation::Text("Menus/Bags/Tier", {{"TIER", std::to_string(box->tier)}});
    constexpr float darkness = 0.45f;  // so that the tier can be read
    // Goes 45 percent of the way from the colour of the rarity to ink: a channel of 1.0 moves
    // towards 0.2 as far as 0.64.
    tierPlate->colour =
        Lerp(Style::ColourOf(StringExt::ToLower(NameOf(box->rarityEnum))), Style::ColourOf("ink"), darkness);
    const bool isReady = box->isReady();
    timerIcon->texture = Resources::Load<Texture>(isReady ? "Icons/check" : "Icons/timer");
    timerIcon->colour = isReady ? Style::ColourOf("lagoon") : Brush::ink;
    openFace->look = isReady ? Slab::Look::Go : Slab::Look::Plain;
    // The hint is added on the first call and found again later, so repeated calls do not pile up
    // more of them.
    openFace->object().FindOrAdd<KeyHint>().isFinal = !isReady;
    timerLabel->text = isReady ? Localisation::Text("Menus/Bags/Done")
                               : Utils::TimeUtil::ToUIString(box->timeLeft(), -10, true);
    openLabel->text =
        isReady ? Localisation::Text("Menus/Bags/OpenNow")
                : Localisation::Text(
                      "Menus/Bags/Open",
                      {{"PRICE", "<sprite name=currency hard> " +
                                     std::to_string(LootBoxManager::GetInstantOpenLootBoxCost(*box))}});
}
