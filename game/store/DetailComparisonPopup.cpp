/*
 * Shows a new part and the one of its type on the player's bike side by side. Init looks both up
 * and has Show fill side 0 with the current part and side 1 with the new one.
 */
#include "game/store/DetailComparisonPopup.h"

#include "engine/data/Type.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/records/Equipment.h"
#include "game/foundation/StringExt.h"

ENGINE_TYPE(DetailComparisonPopup)

void DetailComparisonPopup::Init(const std::string& itemId) {
    const BikePart* part = BikePartManager::GetBikePart(StringExt::Trim(itemId));
    if (!part) {
        Engine::Log::Error("Cannot find part '" + itemId + "'");
        return Close();
    }
    newPart = {part->id};
    const auto& equipment = UserDataManager::Get<ZarvoNet::Qrux::UserData::Equipment>().data;
    // The bike must have a part of this type.
    const BikePart& current = *equipment.bike.GetPart(part->type);
    Show(0, current, *part);
    Show(1, *part, current);
    // Just one of the two buttons shows, depending on whether the bike has this very part already.
    newPartEquipButton->SetActive(*part != current);
    newPartKeepButton->SetActive(*part == current);
}

void DetailComparisonPopup::Show(size_t side, const BikePart& part, const BikePart& other) {
    const Thing thing{part.id};
    pictures[side]->Show(thing);
    kindLabels[side]->text = thing.kind();
    nameLabels[side]->text = thing.name();
    // The two sides pass the parts in opposite order, so each compares its own with the other.
    comparisons[side]->Init(StoreManager::CompareParts(part, other));
}

void DetailComparisonPopup::OnClickEquip() {
    newPart.Equip();
    OnClickBack();
}
