/*
 * Feeds a scroller that asks for its rows one by one: the stored fill function writes a row when
 * GetCellView hands it out. Loading, error and result all go through ShowOnly, which sets the
 * visible sign and the row count together.
 */
#include "game/menus/boards/BoardList.h"

#include "engine/data/Type.h"
#include "engine/ui/Text.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(BoardList)

void BoardList::ShowLoading() {
    ShowOnly(loadingSpinner, 0);
}

void BoardList::ShowError(const std::string& message) {
    errorLabel->text = message;
    ShowOnly(errorScreen, 0);
}

void BoardList::Show(int count, Fill fill, int ownRow) {
    constexpr int rowsAbove = 3;
    fillRow = std::move(fill);
    ShowOnly(count ? nullptr : nothingFound.get(), count);
    // Own row 10 starts the list at row 7, own row 2 at row 0.
    rows->ReloadAt(std::max(ownRow - rowsAbove, 0));
}

void BoardList::ShowOnly(const SceneObject* sign, int count) {
    for (SceneObject* each : {loadingSpinner.get(), nothingFound.get(), errorScreen.get()})
        each->SetActive(each == sign);
    numRows = count;
    rows->SetSource(this);
}

CellView& BoardList::GetCellView(GridScroller& list, int dataIndex) {
    CellView& row = list.TakeCellView(*rowTemplate);
    fillRow(row, dataIndex);
    return row;
}
