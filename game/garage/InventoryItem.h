#pragma once

#include "engine/ui/GridScroller.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Text.h"
#include "game/showroom/StatComparison.h"
#include "game/showroom/ThingPicture.h"

/// A row of an InventoryScroller. Its template has those of these parts that it needs.
class InventoryItem : public Engine::CellView {
public:
    Engine::Ref<Engine::SceneObject> selected, check;
    Engine::Ref<ThingPicture> picture;
    Engine::Ref<Engine::Text> kindLabel, label;
    Engine::Ref<StatComparison> stats;
    Engine::Ref<Engine::Plate> colour;
    Engine::Ref<Engine::Picture> sign, brand;

    Engine::Event<int> onClick;

    /// Shows the sign of who made it, or an icon when he has none.
    void SetBrand(std::string_view name, std::string_view icon = {});
    void OnClickItem() { onClick(dataIndex); }

    ENGINE_DESCRIBE(InventoryItem, (Component), selected, check, picture, kindLabel, label, stats, colour,
                    sign, brand, OnClickItem)
};
