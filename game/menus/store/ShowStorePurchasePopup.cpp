/*
 * Shows what a purchase brought, one widget for each thing, and closes by itself soon after all
 * are taken. Init fills displays, which OnFrame then polls and the equip-all click walks through.
 */
#include "game/menus/store/ShowStorePurchasePopup.h"

#include "engine/core/Application.h"
#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Type.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(ShowStorePurchasePopup)

namespace {

constexpr double shouldCloseInSeconds = 0.7;

// Parts before all others, money last.
int RankOf(const Thing& thing) {
    using enum StoreManager::ItemType;
    const auto type = StoreManager::GetItemType(thing.id);
    if (!thing.isItem()) return 5;
    return type == BikePart ? 0 : type == BikeDecal ? 1 : type == Color ? 2 : type == RiderGear ? 3 : 4;
}

}  // namespace

void ShowStorePurchasePopup::Init(const StoreManager::StoreOffer& offer,
                                  const StoreManager::Purchase& purchase) {
    title->text = Localisation::Text(offer.nameLocKey);
    auto things = Thing::Of(purchase.reward);
    // The sort is stable, so things of equal rank keep the order they had in the reward.
    std::ranges::stable_sort(things, {}, RankOf);
    for (const Thing& thing : things) {
        displays.emplace_back(*Resources::Load<Template>("Store/Bought")
                                   ->Instantiate(contentParent.get())
                                   .Find<DisplayItemWidget>());
        displays.back()->Init(thing);
    }
    equipAllButton->SetActive(displays.size() > 1);
    sideArrows->SetActive(displays.size() > 4);
}

void ShowStorePurchasePopup::OnFrame() {
    // all_of also holds for an empty list, so a purchase without things closes after the same
    // delay.
    if (!std::ranges::all_of(displays, [](const auto& display) { return display->isTaken(); })) return;
    // Unscaled frame time is added up, so a slowed or stopped game clock does not hold up the
    // closing.
    allTaken += Application::Current().clock.unscaledFrameTime;
    if (allTaken >= shouldCloseInSeconds) Close();
}

void ShowStorePurchasePopup::OnClickEquipAll() {
    for (const auto& display : displays) display->OnClickEquip();
}
