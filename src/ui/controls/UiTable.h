#pragma once

#include <functional>
#include <vector>

#include "engine/SceneObject.h"

// Rows of cells, each of which is filled by a function.
class UiTable : public Component {
    DESCRIBED(UiTable, Component)

public:
    // Gets the cell and the number of its row.
    using FillCell = std::function<void(SceneObject& cell, int row)>;

    void SetData(std::vector<std::vector<FillCell>> tableData, std::function<void(int row, int column)> onCellClicked);
    void UpdateUi();

private:
    void Created() override;
    void Enabled() override { UpdateUi(); }
    Ref<SceneObject> MakeRow(int row);

    Ref<SceneObject> _rowEntryTemplate;
    Ref<SceneObject> _rowEntryRoot;

    std::vector<std::vector<FillCell>> _tableData;
    std::function<void(int row, int column)> _onCellClicked;
    bool _isDataSet = false;
    bool _isInited = false;
};
