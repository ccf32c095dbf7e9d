/*
 * Runs the rider page of the garage, where a tab is either one garment or the whole sets. The
 * chosen tab decides through garment() which lists are filled and which entry of the record a
 * click changes. Each choice is written to the record, saved and drawn at once. Clicks on decals
 * and sets are row numbers in ownedDecals and ownedSets, so the list must have been shown before.
 */
#include "game/garage/InventoryRiderTab.h"

#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/ItemColorManager.h"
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

// Whether the rider wears a set, in whatever colours.
bool IsWorn(const RiderGearSet* set) {
    // One garment with another decal is enough for the set not to count as worn.
    return std::ranges::all_of(RiderGearManager::garments(), [set](RiderGearType type) {
        return record().data.rider.GetRiderGearDecal(type) ==
               RiderGearManager::GetRiderGearSetDecal(*set, type);
    });
}

// -1 for none of them.
int IndexOf(const auto& things, auto worn) {
    return worn == things.end() ? -1 : static_cast<int>(worn - things.begin());
}

}  // namespace

void InventoryRiderTab::OnEnter() {
    OnChangeCategory(categories->chosen());
    GarageMenu::Show(record().data);
}

void InventoryRiderTab::OnChangeCategory(int) {
    // Set is a value of the same enum as the garments, but stands for the page of whole sets and
    // has no colours or decals of its own here.
    const bool showsSets = garment() == RiderGearType::Set;
    MenuBackground::Load().ShowGear(garment(), {.right = showsSets ? 368.f : 704.f});
    garmentPanels->SetActive(!showsSets);
    setPanel->SetActive(showsSets);
    showsSets ? ShowSets() : ShowGarment();
}

// --- Single garments

RiderGearSet::Garment InventoryRiderTab::ownColors() const {
    // They depend on the decal, so they must be asked for again after another one is put on.
    return RiderGearManager::GetOwnColors(garment(), record().data.rider.GetRiderGearDecal(garment()));
}

void InventoryRiderTab::ShowColors() {
    const auto show = [this](InventoryScroller& list, const Rider::Garments& worn, const std::string& own) {
        const auto color = worn.find(garment());
        const std::string id = color == worn.end() ? "none" : color->second;
        // A colour equal to the garment's own is passed on as empty. If both are "red", the last
        // row is marked, even when the player also owns red as a colour.
        GarageLists::ShowColors(list, id == own ? "" : id, ItemColorManager::GetColor(own, Colour::white));
    };
    const Rider& rider = record().data.rider;
    show(*colors0, rider.riderGearColor0, ownColors().color0);
    show(*colors1, rider.riderGearColor1, ownColors().color1);
}

void InventoryRiderTab::ShowGarment() {
    ShowColors();
    const Rider& rider = record().data.rider;
    ownedDecals = RiderGearManager::allRiderGearDecals().Owned();
    // Decals that come with a set are left out. While the rider wears one of them, nothing is
    // found and no row is marked.
    std::erase_if(ownedDecals, [this](const RiderGearDecal* decal) {
        return decal->type != garment() || decal->isPartOfSet;
    });
    const auto worn = std::ranges::find(ownedDecals, rider.GetRiderGearDecal(garment()));
    decals->Show(static_cast<int>(ownedDecals.size()), IndexOf(ownedDecals, worn),
                 [this](InventoryItem& item, int index) {
                     const RiderGearDecal& decal = *ownedDecals[static_cast<size_t>(index)];
                     item.label->text = decal.localizedName();
                     item.SetBrand(decal.brand, Thing{decal.id}.picture());
                     item.sign->object().SetActive(false);
                 });
}

// Going back to the garment's own colour stores that colour's id, where the bike page erases the
// entry. `own` may belong to a temporary of the caller, which lives until this call is over, so it
// must not be kept.
void InventoryRiderTab::ChooseColor(Rider::Garments Rider::*colors, const std::string& own, int index) {
    const std::string color = GarageLists::ColorAt(index);
    (record().data.rider.*colors)[garment()] = color.empty() ? own : color;
    Save();
}

void InventoryRiderTab::OnClickDecal(int index) {
    // The decal is set before the colours are shown again, because ownColors() reads it from the
    // record.
    record().data.rider.SetRiderGearDecal(garment(), ownedDecals[static_cast<size_t>(index)]->id);
    Save();
    ShowColors();  // it may come in others
}

// --- Whole sets

void InventoryRiderTab::ShowSets() {
    ownedSets = RiderGearManager::GetAllOwnedEquippableRiderGearSets();
    // If several sets match what the rider wears, the first one is marked.
    const auto worn = std::ranges::find_if(ownedSets, IsWorn);
    sets->Show(static_cast<int>(ownedSets.size()), IndexOf(ownedSets, worn),
               [this](InventoryItem& item, int index) {
                   item.label->text = ownedSets[static_cast<size_t>(index)]->localizedName();
                   // The jersey's brand speaks for the whole set; without a logo for it, the row
                   // gets the common icon.
                   item.SetBrand(ownedSets[static_cast<size_t>(index)]->GetBrand(RiderGearType::Jersey),
                                 "Icons/set");
                   item.sign->object().SetActive(false);
               });
}

void InventoryRiderTab::OnClickSet(int index) {
    record().data.rider.SetFromRiderGearSet(*ownedSets[static_cast<size_t>(index)]);
    Save();
}

// Nothing waits on this page, so the picture is drawn from the record itself.
void InventoryRiderTab::Save() {
    record().Save();
    GarageMenu::Show(record().data);
}
