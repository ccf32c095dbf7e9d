#pragma once

#include "engine/core/Event.h"
#include "engine/ui/GridScroller.h"

#include <functional>

namespace Engine {
class Text;
}

/// A list that the server fills: a wheel turns until its rows are there, or else it says why there are none.
/// Its template is "Board/List".
class BoardList : public Engine::Component, private Engine::GridScroller::Source {
public:
    using Fill = std::function<void(Engine::CellView& row, int index)>;

    std::shared_ptr<Engine::Template> rowTemplate;
    float rowHeight = 108;
    Engine::Ref<Engine::GridScroller> rows;
    Engine::Ref<Engine::SceneObject> loadingSpinner, nothingFound,
        errorScreen;  ///< at most one of them shows
    Engine::Ref<Engine::Text> errorLabel;
    Engine::Event<> onRetry;  ///< the player wants to try again after an error

    /// Empties the list and turns the wheel.
    void ShowLoading();
    void ShowError(const std::string& message);
    /// `fill` writes what a row shows, whenever it comes into view. At first the player's own row is in view,
    /// below some others. With no rows it says that there are none.
    void Show(int count, Fill fill, int ownRow = 0);
    /// Fills the rows that are seen anew.
    void Refresh() { rows->ReloadInPlace(); }

    void OnClickTryAgain() { onRetry(); }

    ENGINE_DESCRIBE(BoardList, (Engine::Component), rowTemplate, rowHeight, rows, loadingSpinner,
                    nothingFound, errorScreen, errorLabel, onRetry, OnClickTryAgain)

private:
    void ShowOnly(const Engine::SceneObject* sign, int count);

    int GetNumberOfCells(Engine::GridScroller&) override { return numRows; }
    float GetCellViewSize(Engine::GridScroller&, int) override { return rowHeight; }
    Engine::CellView& GetCellView(Engine::GridScroller& list, int dataIndex) override;

    int numRows = 0;
    Fill fillRow;
};
