#include "game/garage/InventoryScroller.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(InventoryScroller)

void InventoryScroller::Show(int count, int selectedIndex, Fill fill) {
    numItems = count;
    selectedItem = std::clamp(selectedIndex, 0, std::max(count - 1, 0));
    fillItem = std::move(fill);
    // One thing stays above the chosen one, so that it is seen that there are more.
    const float pitch = itemHeight + spacing;
    const float hidden = pitch * static_cast<float>(count) - spacing - object().Find<Rectangle>()->size().y;
    ReloadData(hidden > 0 ? std::clamp(pitch * static_cast<float>(selectedItem - 1) / hidden, 0.f, 1.f) : 0);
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
