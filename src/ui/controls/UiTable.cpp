/*
 * Fills a pool of row objects under one root from a table of cell functions. Data set before
 * creation is kept until Enabled draws it; data set later is drawn at once. Missing rows are
 * copied from the template, and spare ones are switched off and used again when the table grows.
 */
#include "ui/controls/UiTable.h"

#include "engine/ui/Button.h"

DESCRIBE(UiTable, _rowEntryTemplate, _rowEntryRoot);

void UiTable::Created() {
    _rowEntryTemplate->SetParent(&Object(), Placement::KeepWorld);
    _rowEntryTemplate->SetActive(false);
    _isInited = true;
}

void UiTable::SetData(std::vector<std::vector<FillCell>> tableData,
                      std::function<void(int row, int column)> onCellClicked) {
    _tableData = std::move(tableData);
    _onCellClicked = std::move(onCellClicked);
    _isDataSet = true;
    UpdateUi();
}

void UiTable::UpdateUi() {
    if (!_isInited || !_isDataSet)
        return;
    int rows = static_cast<int>(_tableData.size());
    for (int r = 0; r < rows; r++) {
        // Children of the root are taken for rows by index, so nothing else may stand among them.
        Ref<SceneObject> row = r < _rowEntryRoot->ChildCount() ? _rowEntryRoot->Child(r) : MakeRow(r);
        row->SetActive(true);
        int column = 0;
        // Cells go by position, so the row needs a child for each function; further children keep
        // what they showed.
        for (const FillCell& fill : _tableData[static_cast<size_t>(r)])
            fill(*row->Child(column++), r);
    }
    for (int r = rows; r < _rowEntryRoot->ChildCount(); r++)
        _rowEntryRoot->Child(r)->SetActive(false);
}

// Rows keep their places, so their buttons always report the same ones.
Ref<SceneObject> UiTable::MakeRow(int row) {
    Ref<SceneObject> made = SceneObject::Copy(*_rowEntryTemplate, _rowEntryRoot.Get());
    if (!_onCellClicked)
        return made;
    for (int column = 0; column < made->ChildCount(); column++) {
        auto button = made->Child(column)->GetComponent<Button>();
        if (!button)
            continue;
        button->OnClick.Add(this, [this, row, column] {
            // Read at the click, so a callback that is set later also serves rows made before.
            if (_onCellClicked)
                _onCellClicked(row, column);
        });
    }
    return made;
}
