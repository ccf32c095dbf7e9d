/*
 * Shows what a reward holds as a row of cards, one for each thing, and closes itself once all of
 * them are taken. Init sorts the things, fills `displays` and looks for a matching gear set;
 * OnFrame and OnClickEquipAll then work on what it left there. Init adds to `displays` without
 * emptying it, so it is meant to run once for each popup.
 */
#include "game/store/ShowStorePurchasePopup.h"

#include "engine/core/Application.h"
#include "engine/data/Resources.h"
#include "engine/data/Type.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slab.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/RiderGearManager.h"
#include "game/economy/records/Equipment.h"

#include <algorithm>

using namespace Engine;
using ZarvoNet::Qrux::UserData::Equipment;

ENGINE_TYPE(ShowStorePurchasePopup)

namespace {

constexpr double shouldCloseInSeconds = 0.7;

// Parts before all others, money last.
int RankOf(const Thing& thing) {
    // A known type ranks by its enum value, so the order of ItemType is also the order of the
    // cards. Unknown items get 5 and money gets 6.
    constexpr int others = 5;
    const auto type = StoreManager::GetItemType(thing.id);
    if (!thing.isItem()) return others + 1;
    return type == StoreManager::ItemType::Unknown ? others : static_cast<int>(type);
}

// The set whose garments are all among these things.
const RiderGearSet* FindSet(const std::vector<Thing>& things) {
    const auto sets = RiderGearManager::GetAllOwnedEquippableRiderGearSets();
    const auto set = std::ranges::find_if(sets, [&](const RiderGearSet* each) {
        return std::ranges::all_of(RiderGearManager::garments(), [&](RiderGearType type) {
            // A set that has no garment of some type does not match. Other things in the reward do
            // no harm.
            const RiderGearDecal* garment = RiderGearManager::GetRiderGearSetDecal(*each, type);
            return garment && std::ranges::count(things, garment->id, &Thing::id) > 0;
        });
    });
    return set == sets.end() ? nullptr : *set;
}

}  // namespace

void ShowStorePurchasePopup::Init(const std::string& heading, const Reward& reward,
                                  const RewardResult& result) {
    title->text = heading;
    auto things = Thing::Of(reward);
    std::ranges::stable_sort(things, {}, RankOf);
    for (const Thing& thing : things) {
        displays.emplace_back(*Resources::Load<Template>("Store/Bought")
                                   ->Instantiate(contentParent.get())
                                   .Find<DisplayItemWidget>());
        // A thing that the result does not mention counts as new and gets 0.
        const auto got = std::ranges::find(result.items, thing.id, &RewardResult::ItemResult::id);
        displays.back()->Init(thing, got == result.items.end() ? 0 : got->duplicateSoftCurrency);
    }
    gearSet = FindSet(things);
    equipAllButton->SetActive(displays.size() > 1);
    if (displays.size() == 1) displays.front()->equipButton->Find<Slab>()->look = Slab::Look::Go;
    const bool hasWear =
        std::ranges::any_of(displays, [](const auto& display) { return display->canEquip(); });
    equipAllText->SetTerm(hasWear ? "Menus/Garage/EquipAll" : "Menus/Garage/ClaimAll");
}

void ShowStorePurchasePopup::OnFrame() {
    sideArrows->SetActive(contentParent->FindInParents<ScrollView>()->farthest().x > 0);
    // With no displays at all this test passes too, so an empty popup also closes after the delay.
    if (!std::ranges::all_of(displays, [](const auto& display) { return display->isTaken(); })) return;
    allTaken += Application::Current().clock.unscaledFrameTime;
    if (allTaken >= shouldCloseInSeconds) Close();
}

void ShowStorePurchasePopup::OnClickEquipAll() {
    for (const auto& display : displays) display->OnClickEquip();
    if (!gearSet) return;
    auto& equipment = UserDataManager::Get<Equipment>();
    equipment.data.rider.SetFromRiderGearSet(*gearSet);  // it has colours of its own
    equipment.Save();
}
