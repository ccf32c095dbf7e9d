#include "game/garage/InventoryRiderTab.h"

#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/RiderGearManager.h"
#include "game/garage/GarageLists.h"
#include "game/garage/GarageMenu.h"
#include "game/showroom/MenuBackground.h"

#include <algorithm>

using namespace Engine;
using ZarvoNet::Qrux::UserData::Equipment;

ENGINE_TYPE(InventoryRiderTab)

namespace {

auto& record() {
    return UserDataManager::Get<Equipment>();
}

const Colour plainColor{0.5f, 0.5f, 0.5f, 1};

// Whether the rider wears a set, in whatever colours.
bool IsWorn(const RiderGearSet* set) {
    return std::ranges::all_of(RiderGearManager::garments(), [set](RiderGearType type) {
        return record().data.rider.GetRiderGearDecal(type) ==
               RiderGearManager::GetRiderGearSetDecal(*set, type);
    });
}

}  // namespace

void InventoryRiderTab::OnEnter() {
    if (record().data.rider.isUsingGearSet) categories->Choose(static_cast<int>(RiderGearType::Set));
    OnChangeCategory(categories->chosen());
}

void InventoryRiderTab::OnChangeCategory(int) {
    const bool showsSets = garment() == RiderGearType::Set;
    MenuBackground::Load().ShowGear(garment(), {.right = showsSets ? 368.f : 704.f});
    ChangeLook(showsSets);
    garmentPanels->SetActive(!showsSets);
    setPanel->SetActive(showsSets);
    showsSets ? ShowSets() : ShowGarment();
    GarageMenu::Show(record().data);
}

void InventoryRiderTab::ChangeLook(bool usesSet) {
    Rider& rider = record().data.rider;
    if (rider.isUsingGearSet == usesSet) return;
    if (usesSet) {
        rider.StashRiderGearMixed();
        rider.ApplyStashedRiderGearSet();
        // What was put aside are the garments; the set knows its colours.
        const auto all = RiderGearManager::GetAllRiderEquippableSets();
        if (const auto set = std::ranges::find_if(all, IsWorn); set != all.end())
            rider.SetFromRiderGearSet(**set);
    } else {
        rider.StashRiderGearSet();
        rider.ApplyStashedRiderGearMixed();
    }
    rider.isUsingGearSet = usesSet;
    Save();
}

// --- Single garments

void InventoryRiderTab::ShowGarment() {
    const Rider& rider = record().data.rider;
    const auto idOf = [this](const Rider::Garments& worn) {
        const auto found = worn.find(garment());
        return found == worn.end() ? std::string() : found->second;
    };
    GarageLists::ShowColors(*colors0, idOf(rider.riderGearColor0), plainColor);
    GarageLists::ShowColors(*colors1, idOf(rider.riderGearColor1), plainColor);

    ownedDecals = RiderGearManager::allRiderGearDecals().Owned();
    std::erase_if(ownedDecals, [this](const RiderGearDecal* decal) {
        return decal->type != garment() || decal->isPartOfSet;
    });
    const auto worn = std::ranges::find(ownedDecals, rider.GetRiderGearDecal(garment()));
    decals->Show(static_cast<int>(ownedDecals.size()), static_cast<int>(worn - ownedDecals.begin()),
                 [this](InventoryItem& item, int index) {
                     const RiderGearDecal& decal = *ownedDecals[static_cast<size_t>(index)];
                     item.label->text = decal.localizedName();
                     item.SetBrand(decal.brand, Thing{decal.id}.picture());
                     item.sign->object().SetActive(false);
                 });
}

void InventoryRiderTab::ChooseColor(Rider::Garments Rider::*colors, int index) {
    const std::string color = GarageLists::ColorAt(index);
    if (color.empty())
        (record().data.rider.*colors).erase(garment());
    else
        (record().data.rider.*colors)[garment()] = color;
    Save();
}

void InventoryRiderTab::OnClickDecal(int index) {
    record().data.rider.SetRiderGearDecal(garment(), ownedDecals[static_cast<size_t>(index)]->id);
    Save();
}

// --- Whole sets

void InventoryRiderTab::ShowSets() {
    ownedSets = RiderGearManager::GetAllOwnedEquippableRiderGearSets();
    const auto worn = std::ranges::find_if(ownedSets, IsWorn);
    sets->Show(static_cast<int>(ownedSets.size()),
               worn == ownedSets.end() ? 0 : static_cast<int>(worn - ownedSets.begin()),
               [this](InventoryItem& item, int index) {
                   item.label->text = ownedSets[static_cast<size_t>(index)]->localizedName();
                   item.SetBrand(ownedSets[static_cast<size_t>(index)]->GetBrand(RiderGearType::Jersey),
                                 "Icons/set");
                   item.sign->object().SetActive(false);
               });
}

void InventoryRiderTab::OnClickSet(int index) {
    record().data.rider.ChangeToSet(*ownedSets[static_cast<size_t>(index)]);
    Save();
}

void InventoryRiderTab::Save() {
    record().Save();
    GarageMenu::Show(record().data);
}
