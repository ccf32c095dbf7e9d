#include "game/garage/InventoryScroller.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(InventoryScroller)

void InventoryScroller::Show(int count, int selectedIndex, Fill fill) {
    numItems = count;
    selectedItem = selectedIndex;
    fillItem = std::move(fill);
    FitPanel();
    // One thing stays above the chosen one, so that it is seen that there are more.
    const float hidden = height() - view().size().y, above = pitch() * static_cast<float>(selectedItem - 1);
    ReloadData(hidden > 0 ? std::clamp(above / hidden, 0.f, 1.f) : 0);
}

void InventoryScroller::OnFrame() {
    FitPanel();  // the window may have another size now
    GridScroller::OnFrame();
}

// It hangs from the top of its place, and is no higher than the list.
void InventoryScroller::FitPanel() const {
    Rectangle& panel = *object().parent()->Find<Rectangle>();
    const Rectangle& place = *panel.object().parent()->Find<Rectangle>();
    const float edges = panel.size().y - view().size().y;
    panel.SetHeight(std::min(height() + edges, place.size().y));
}

CellView& InventoryScroller::GetCellView(GridScroller& scroller, int dataIndex) {
    auto& item = static_cast<InventoryItem&>(scroller.TakeCellView(*itemTemplate));
    item.selected->SetActive(dataIndex == selectedItem);
    fillItem(item, dataIndex);
    item.onClick.Clear();
    item.onClick.Add(*this, [this](int index) { OnClickItem(index); });
    return item;
}

void InventoryScroller::OnClickItem(int index) {
    selectedItem = index;
    onChoose(index);
    ReloadInPlace();
}
