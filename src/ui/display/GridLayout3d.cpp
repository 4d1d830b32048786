/*
 * Places 3D objects in rows and columns by their order in one list, and shifts its own transform
 * by half their extent. EachFrame lays them out again when their number or the spacing has
 * changed, while SetSpacing does so at once. The neighbour lookups reckon with the same list and
 * row length.
 */
#include "ui/display/GridLayout3d.h"

#include <algorithm>

DESCRIBE(GridLayout3d, _rowsPerPage, _objectsPerRow, _spacing);

void GridLayout3d::Created() {
    _center = Transform().Position();
}

void GridLayout3d::AddObject(SceneObject& object) {
    object.SetParent(&Object(), Placement::KeepLocal);
    _objects.push_back(&object.Transform());
}

// Only stores the shape; the next UpdateUi applies it.
void GridLayout3d::SetShape(int rowsPerPage, int objectsPerRow) {
    _rowsPerPage = rowsPerPage;
    _objectsPerRow = objectsPerRow;
}

void GridLayout3d::SetSpacing(const Vector3& spacing) {
    _spacing = spacing;
    UpdateUi();
}

void GridLayout3d::EachFrame() {
    bool hasNewObjects = !_objects.empty() && Count() != _lastObjectsLength;
    if (!hasNewObjects && _spacing == _lastSpacing)
        return;
    _lastObjectsLength = Count();
    _lastSpacing = _spacing;
    UpdateUi();
}

void GridLayout3d::UpdateUi() {
    if (_objects.empty() || _objectsPerRow <= 0)
        return;
    // Objects beyond the first page stay where they are.
    int placed = std::min(Count(), _rowsPerPage * _objectsPerRow);
    for (int i = 0; i < placed; i++) {
        // Rows run along z by _spacing.y, and _spacing.z raises each column: with 4 in a row and a
        // spacing of (2, 3, 0.1), object 5 lands at (2, 0.1, 3).
        auto column = static_cast<float>(i % _objectsPerRow), row = static_cast<float>(i / _objectsPerRow);
        if (const Ref<::Transform>& object = _objects[static_cast<size_t>(i)])
            object->SetLocalPosition({column * _spacing.x, column * _spacing.z, row * _spacing.y});
    }
    // A page that overflows counts one row more.
    int lastRow = placed < Count() ? _rowsPerPage : (placed - 1) / _objectsPerRow;
    // A single row counts only the columns in use: 3 objects end at column 2 and shift by one
    // whole _spacing.x.
    int lastColumn = lastRow >= 1 ? _objectsPerRow - 1 : Count() - 1;
    Transform().SetLocalPosition(_center - Vector3(static_cast<float>(lastColumn) * 0.5f * _spacing.x, 0,
                                                   static_cast<float>(lastRow) * 0.5f * _spacing.y));
    OnUiUpdated();
}

// --- Neighbours ---

int GridLayout3d::IndexOf(const ::Transform& transform) const {
    auto found = std::ranges::find_if(_objects, [&](const auto& object) { return object.Get() == &transform; });
    return found == _objects.end() ? -1 : static_cast<int>(found - _objects.begin());
}

Ref<Transform> GridLayout3d::At(int index) const {
    return index >= 0 && index < Count() ? _objects[static_cast<size_t>(index)] : nullptr;
}

Ref<Transform> GridLayout3d::GetUpNeighbor(const ::Transform& transform) const {
    // An unknown transform has index -1 and stays below 0 here; going down it needs a check, as -1
    // + _objectsPerRow could be a real place.
    return At(IndexOf(transform) - _objectsPerRow);
}

Ref<Transform> GridLayout3d::GetDownNeighbor(const ::Transform& transform) const {
    int index = IndexOf(transform);
    return index < 0 ? nullptr : At(index + _objectsPerRow);
}

Ref<Transform> GridLayout3d::GetLeftNeighbor(const ::Transform& transform) const {
    int index = IndexOf(transform);
    return index % _objectsPerRow == 0 ? nullptr : At(index - 1);
}

Ref<Transform> GridLayout3d::GetRightNeighbor(const ::Transform& transform) const {
    // An unknown transform gives 0 here and so has no neighbour, like the last one in a row: with
    // 4 in a row, index 3 gives 4.
    int next = IndexOf(transform) + 1;
    return next % _objectsPerRow == 0 ? nullptr : At(next);
}
