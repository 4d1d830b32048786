#pragma once

#include <vector>

#include "engine/SceneObject.h"

// Lays objects of a 3D scene out in rows and columns around a point.
class GridLayout3d : public Component {
    DESCRIBED(GridLayout3d, Component)

public:
    // Raised after every layout.
    Event<> OnUiUpdated;

    // Becomes a child of the grid. It finds its place in the next frame.
    void AddObject(SceneObject& object);
    // The objects stay where they are.
    void Clear() { _objects.clear(); }
    void SetShape(int rowsPerPage, int objectsPerRow);
    bool IsFull(int quantity) const { return quantity >= _rowsPerPage * _objectsPerRow; }

    // x is the way from column to column. y is the way from row to row, which leads along the scene's z. z is how much
    // higher each column lies than the one before it.
    void SetSpacing(const Vector3& spacing);
    const Vector3& GetCenter() const { return _center; }
    void SetCenter(const Vector3& center) { _center = center; }
    void UpdateUi();

    Ref<::Transform> GetUpNeighbor(const ::Transform& transform) const;
    Ref<::Transform> GetDownNeighbor(const ::Transform& transform) const;
    Ref<::Transform> GetLeftNeighbor(const ::Transform& transform) const;
    Ref<::Transform> GetRightNeighbor(const ::Transform& transform) const;

private:
    void Created() override;
    void EachFrame() override;
    int Count() const { return static_cast<int>(_objects.size()); }
    // -1 for one that is not in the grid.
    int IndexOf(const ::Transform& transform) const;
    // None outside the list.
    Ref<::Transform> At(int index) const;

    int _rowsPerPage = 2;
    int _objectsPerRow = 3;
    Vector3 _spacing;

    Vector3 _center;
    std::vector<Ref<::Transform>> _objects;
    int _lastObjectsLength = -1;
    Vector3 _lastSpacing;
};
