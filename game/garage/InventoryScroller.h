#pragma once

#include "game/garage/InventoryItem.h"

#include <functional>

/// A list of the garage, in which one thing is chosen. It has views only for what is seen.
class InventoryScroller : public Engine::GridScroller, private Engine::GridScroller::Source {
public:
    using Fill = std::function<void(InventoryItem& item, int index)>;

    std::shared_ptr<Engine::Template> itemTemplate;
    float itemHeight = 100;
    Engine::Event<int> onChoose;  ///< the player has chosen something

    /// Shows another list, where nothing is chosen when there is no such row. `fill` writes a thing into its
    /// row.
    void Show(int count, int selectedIndex, Fill fill);
    int selectedItemIndex() const { return selectedItem; }

    void OnCreate() override { SetSource(this); }
    void OnFrame() override;

    ENGINE_DESCRIBE(InventoryScroller, (GridScroller), itemTemplate, itemHeight, onChoose)

private:
    int GetNumberOfCells(GridScroller&) override { return numItems; }
    float GetCellViewSize(GridScroller&, int) override { return itemHeight; }
    Engine::CellView& GetCellView(GridScroller& scroller, int dataIndex) override;
    void OnClickItem(int index);
    float pitch() const { return itemHeight + spacing; }
    float height() const { return pitch() * static_cast<float>(numItems) - spacing; }
    void FitPanel() const;

    int numItems = 0;
    int selectedItem = 0;
    Fill fillItem;
};
