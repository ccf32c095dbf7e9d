/*
 * Shows a long list with views for the rows in sight only. The reload methods merely note what is
 * wanted; OnFrame then measures all rows through the source, sets the place and lets ShowRows
 * exchange views. The active views are consecutive rows from top to bottom, and those that leave
 * wait in a pool from which TakeCellView serves the source.
 */
#include "engine/ui/GridScroller.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>

namespace Engine {

ENGINE_TYPE(GridScroller)

void GridScroller::SetSource(Source* newSource) {
    // The source is not owned, so it has to live until another one or null is set. With null the
    // rows stay as they are, and the reload waits for the next source.
    source = newSource;
    ReloadData();
}

void GridScroller::ReloadData(float scrollShare) {
    // The 0 only says that a reload is due. Reload looks at the share first, then at the row.
    reload = 0;
    reloadShare = scrollShare;
    reloadRow.reset();
}

void GridScroller::ReloadAt(int dataIndex) {
    reload = 0;
    // A share left from an earlier call would win over the row.
    reloadShare.reset();
    reloadRow = dataIndex;
}

void GridScroller::RefreshActiveCellViews() {
    for (const Ref<CellView>& view : active)
        if (view) view->RefreshCellView();
}

CellView& GridScroller::TakeCellView(const Template& rowTemplate) {
    // Views are matched by the address of their template, so a template has to stay where it is.
    // The first free one is taken, which is why Reload cares about their order.
    const auto free = std::ranges::find_if(
        unused, [&](const Ref<CellView>& view) { return view && view->source == &rowTemplate; });
    if (free != unused.end()) {
        CellView& view = **free;
        unused.erase(free);
        view.object().SetActive(true);
        return view;
    }
    SceneObject& row = rowTemplate.Instantiate(&content->object());
    CellView& view = row.FindOrAdd<CellView>();
    view.source = &rowTemplate;
    row.SetActive(true);
    return view;
}

CellView* GridScroller::CellViewAt(int dataIndex) const {
    for (const Ref<CellView>& view : active)
        if (view && view->dataIndex == dataIndex) return view;
    return nullptr;
}

// A row begins behind the end of the one before it: with heights of 50 and a spacing of 10 the
// ends are 50, 110, 170, and row 2 begins at 120.
float GridScroller::ScrollPositionOf(int dataIndex) const {
    if (dataIndex <= 0 || ends.empty()) return 0;
    return ends[static_cast<size_t>(std::min(dataIndex, numberOfCells())) - 1] + spacing;
}

void GridScroller::OnFrame() {
    if (source) content->SetWidth(view().size().x);  // rows stay as wide as a window that changes
    if (source && reload) Reload();
    ScrollView::OnFrame();
    // Comes last, so that the rows match the place where the list stands after this frame's
    // scrolling.
    if (source) ShowRows();
}

void GridScroller::Reload() {
    ends.clear();
    // Begins one spacing above the top, so that the first row has no gap before it. Without rows
    // it stays there, hence the limit of 0 below.
    float end = -spacing;
    for (int i = 0, count = source->GetNumberOfCells(*this); i < count; ++i)
        ends.push_back(end += spacing + source->GetCellViewSize(*this, i));
    content->SetHeight(std::max(end, 0.f));
    // They are the first to be used again, so that each row keeps its own, and with it the choice of keys.
    const auto spare = std::ssize(unused);
    for (const Ref<CellView>& view : active) Free(view);
    // Two spare views followed by the rows a, b become a, b and then the two spare ones.
    std::ranges::rotate(unused, unused.begin() + spare);
    active.clear();
    const float most = farthest().y;
    if (reloadRow) reload = ScrollPositionOf(*reloadRow);
    // A row near the end cannot become the uppermost: if it begins at 400 and the list scrolls
    // only to 300, the place is 300.
    const float place = reloadShare ? *reloadShare * most : std::min(*reload, most);
    reload.reset();
    reloadShare.reset();
    reloadRow.reset();
    SetScrolled({0, place});
}

void GridScroller::Free(const Ref<CellView>& view) {
    if (!view) return;
    view->object().SetActive(false);
    unused.push_back(view);
}

void GridScroller::ShowRows() {
    const float top = scrolled().y, bottom = top + view().size().y;
    // The first row whose lower edge is beyond a place: for ends of 50, 110, 170 both 50 and 60
    // give row 1. Without rows, last becomes -1 and nothing is shown.
    const auto firstBelow = [&](float place) {
        return static_cast<int>(std::ranges::upper_bound(ends, place) - ends.begin());
    };
    const int first = firstBelow(top), last = std::min(firstBelow(bottom), numberOfCells() - 1);
    while (!active.empty() && (!active.front() || active.front()->dataIndex < first)) {
        // Free reads this very element, so it is removed only afterwards.
        Free(active.front());
        active.pop_front();
    }
    while (!active.empty() && (!active.back() || active.back()->dataIndex > last)) {
        Free(active.back());
        active.pop_back();
    }

    const auto show = [&](int index) {
        CellView& view = source->GetCellView(*this, index);
        // Set after the source has answered, so GetCellView has to go by its argument and not by
        // this field.
        view.dataIndex = index;
        const size_t row = static_cast<size_t>(index);
        const float start = index ? ends[row - 1] + spacing : 0;
        Rectangle& place = view.object().FindOrAdd<Rectangle>();
        // The row hangs from the upper edge over the full width, and y falls downwards: one from
        // 60 to 110 gets the offsets -110 and -60.
        place.anchorMin = {0, 1};
        place.anchorMax = {1, 1};
        place.offsetMin = {0, -ends[row]};
        place.offsetMax = {0, -start};
        return Ref<CellView>(view);
    };
    // After a jump nothing is left, so one row starts the new stretch. The loops extend it at both
    // ends, which keeps it without gaps.
    if (active.empty() && first <= last) active.push_back(show(first));
    while (!active.empty() && active.front()->dataIndex > first)
        active.push_front(show(active.front()->dataIndex - 1));
    while (!active.empty() && active.back()->dataIndex < last)
        active.push_back(show(active.back()->dataIndex + 1));
}

}  // namespace Engine
