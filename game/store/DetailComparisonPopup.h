#pragma once

#include "game/menus/Popup.h"
#include "game/showroom/StatComparison.h"
#include "game/showroom/ThingPicture.h"

/// A new part beside the one that is on the bike.
class DetailComparisonPopup : public Popup<DetailComparisonPopup> {
public:
    // Each list has the part on the bike, then the new one.
    std::vector<Engine::Ref<ThingPicture>> pictures;
    std::vector<Engine::Ref<Engine::Text>> kindLabels, nameLabels;
    std::vector<Engine::Ref<StatComparison>> comparisons;
    Engine::Ref<Engine::SceneObject> newPartEquipButton, newPartKeepButton;

    void Init(const std::string& itemId);

    void OnClickEquip();

    ENGINE_DESCRIBE(DetailComparisonPopup, (Popup), pictures, kindLabels, nameLabels, comparisons,
                    newPartEquipButton, newPartKeepButton, OnClickEquip)

private:
    void Show(size_t side, const BikePart& part, const BikePart& other);

    Thing newPart;
};
