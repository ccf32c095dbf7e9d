#pragma once

#include "engine/ui/LocalisedText.h"
#include "engine/ui/Slab.h"
#include "game/economy/BikePart.h"
#include "game/economy/records/Equipment.h"
#include "game/garage/InventoryScroller.h"
#include "game/garage/InventoryTab.h"
#include "game/menus/TabBar.h"

#include <functional>
#include <map>

/// The garage's page for the bike. A part that the player picks is shown at once and waits for the button
/// that equips it; colours and decals count at once, and belong to the part.
class InventoryBikeTab : public InventoryTab {
public:
    Engine::Ref<TabBar> subTabs, categories;
    Engine::Ref<Engine::SceneObject> ecuTab, statsPanel, equipButton;
    std::vector<Engine::Ref<Engine::Text>> statLabels;  ///< speed, acceleration, traction, weight, handling
    std::vector<Engine::Ref<Engine::Picture>> statArrows;  ///< beside them
    Engine::Ref<Engine::SceneObject> partPanel, colorPanel0, colorPanel1, decalPanel;
    Engine::Ref<InventoryScroller> parts, colors0, colors1, decals;
    Engine::Ref<Engine::LocalisedText> colorTitle0;

    /// Does something when the player has decided about the parts that he picked but did not equip; not when
    /// he goes on picking.
    void ShowEquipDialog(std::function<void()> callback);

    void OnEnter() override;
    void OnLeave() override;
    void OnClickEquip();
    void OnChangeSubTab(int subTab);
    void OnChangeCategory(int category);
    void OnClickBikePart(int index);
    void OnClickBikeColor0(int index) { ChooseColor(&Equipment::overrideBikePartColor0, index); }
    void OnClickBikeColor1(int index) { ChooseColor(&Equipment::overrideBikePartColor1, index); }
    void OnClickBikeDecal(int index);

    ENGINE_DESCRIBE(InventoryBikeTab, (InventoryTab), subTabs, categories, ecuTab, statsPanel, equipButton,
                    statLabels, statArrows, partPanel, colorPanel0, colorPanel1, decalPanel, parts, colors0,
                    colors1, decals, colorTitle0, OnClickEquip, OnChangeSubTab, OnChangeCategory,
                    OnClickBikePart, OnClickBikeColor0, OnClickBikeColor1, OnClickBikeDecal)

private:
    using Equipment = ZarvoNet::Qrux::UserData::Equipment;
    using Choices = decltype(Equipment::overrideBikePartColor0);

    /// The player's equipment with the parts that wait.
    Equipment visualEquipment() const;
    const BikePart& shownPart() const;
    bool isDesign() const { return subTabs->chosen() == 1; }

    void ShowCategory();
    void ShowParts();
    void ShowColors(InventoryScroller& list, const Choices& choices, const Engine::Colour& original);
    void ShowDecals();
    void UpdateBikeStats();
    void ChooseColor(Choices Equipment::*choices, int index);
    void Save();

    BikePartType currentPartType = BikePartType::Plastic;
    std::map<BikePartType, const BikePart*> selectedParts;  ///< that wait
    std::vector<const BikePart*> ownedParts;
    std::vector<const BikePartDecal*> fittingDecals;
};
