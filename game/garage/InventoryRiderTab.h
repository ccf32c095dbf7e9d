#pragma once

#include "game/economy/RiderGearSet.h"
#include "game/economy/records/Equipment.h"
#include "game/garage/InventoryScroller.h"
#include "game/garage/InventoryTab.h"
#include "game/menus/TabBar.h"

/// The garage's page for the rider. Every choice counts at once. A set fills his look in one go, and what he
/// then changes of it are single garments again.
class InventoryRiderTab : public InventoryTab {
public:
    Engine::Ref<TabBar> categories;  ///< in the order of RiderGearType
    Engine::Ref<Engine::SceneObject> garmentPanels, setPanel;
    Engine::Ref<InventoryScroller> colors0, colors1, decals, sets;

    void OnEnter() override;
    void OnChangeCategory(int category);
    void OnClickColor0(int index) { ChooseColor(&Rider::riderGearColor0, ownColors().color0, index); }
    void OnClickColor1(int index) { ChooseColor(&Rider::riderGearColor1, ownColors().color1, index); }
    void OnClickDecal(int index);
    void OnClickSet(int index);

    ENGINE_DESCRIBE(InventoryRiderTab, (InventoryTab), categories, garmentPanels, setPanel, colors0, colors1,
                    decals, sets, OnChangeCategory, OnClickColor0, OnClickColor1, OnClickDecal, OnClickSet)

private:
    using Rider = ZarvoNet::Qrux::UserData::Equipment::Rider;

    RiderGearType garment() const { return static_cast<RiderGearType>(categories->chosen()); }
    void ShowGarment();
    void ShowColors();
    void ShowSets();
    /// Of the garment that he wears.
    RiderGearSet::Garment ownColors() const;
    void ChooseColor(Rider::Garments Rider::*colors, const std::string& own, int index);
    void Save();

    std::vector<const RiderGearDecal*> ownedDecals;
    std::vector<const RiderGearSet*> ownedSets;
};
