#pragma once

#include "engine/data/Template.h"
#include "engine/ui/ScrollView.h"

#include <deque>
#include <memory>
#include <vector>

namespace Engine {

/// One row of a GridScroller, on the root of its template. Rows that leave the view are used again for
/// others.
class CellView : public Component {
public:
    int dataIndex = -1;  ///< of the row that it shows

    /// The data changed, but not which row this is.
    virtual void RefreshCellView() {}

private:
    friend class GridScroller;
    const Template* source = nullptr;
};

/// A list of any length that has views only for the rows that are seen. It asks its source for everything.
class GridScroller : public ScrollView {
public:
    class Source {
    public:
        virtual ~Source() = default;
        virtual int GetNumberOfCells(GridScroller& scroller) = 0;
        /// The height in canvas units.
        virtual float GetCellViewSize(GridScroller& scroller, int dataIndex) = 0;
        /// A view that shows the row: take one with TakeCellView.
        virtual CellView& GetCellView(GridScroller& scroller, int dataIndex) = 0;
    };

    float spacing = 0;  ///< between rows

    void SetSource(Source* source);
    /// Asks for everything anew in the next frame, and shows a place between the top (0) and the end (1).
    void ReloadData(float scrollShare = 0);
    /// The same, with a row as the uppermost one, if there are enough behind it.
    void ReloadAt(int dataIndex);
    /// Asks for everything anew in the next frame, and stays where it is.
    void ReloadInPlace() { reload = scrolled().y; }
    void RefreshActiveCellViews();

    /// A view made from a template, or one of it that is free.
    CellView& TakeCellView(const Template& rowTemplate);
    /// The view of a row; none when it is not seen.
    CellView* CellViewAt(int dataIndex) const;

    int numberOfCells() const { return static_cast<int>(ends.size()); }
    /// How far to scroll so that the row is the uppermost one.
    float ScrollPositionOf(int dataIndex) const;

    void OnFrame() override;

    ENGINE_DESCRIBE(GridScroller, (ScrollView), spacing)

private:
    void Reload();
    void ShowRows();
    void Free(const Ref<CellView>& view);

    Source* source = nullptr;
    std::optional<float> reload;  ///< where to be after asking anew
    std::optional<float> reloadShare;
    std::optional<int> reloadRow;
    std::vector<float> ends;  ///< for each row the distance of its lower edge from the top
    std::deque<Ref<CellView>> active;
    std::vector<Ref<CellView>> unused;
};

}  // namespace Engine
