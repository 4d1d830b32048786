#pragma once

#include <span>
#include <vector>

#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"

class Grid;

// Where the arrow keys and the gamepad lead from one control to another.
namespace UiSelectableUtils {

using Neighbour = Ref<Selectable>;

// Exactly these neighbours; none = nowhere.
void SetSelectableNavigation(Selectable& targetSelectable, Neighbour up, Neighbour down, Neighbour left,
                             Neighbour right);
// None keeps the neighbour that the control has.
void UpdateSelectableNavigation(Selectable& targetSelectable, Neighbour up, Neighbour down, Neighbour left,
                                Neighbour right);
inline void UpdateSelectableNavigationUp(Selectable& targetSelectable, Neighbour up) {
    UpdateSelectableNavigation(targetSelectable, up, nullptr, nullptr, nullptr);
}
inline void UpdateSelectableNavigationDown(Selectable& targetSelectable, Neighbour down) {
    UpdateSelectableNavigation(targetSelectable, nullptr, down, nullptr, nullptr);
}
inline void UpdateSelectableNavigationLeft(Selectable& targetSelectable, Neighbour left) {
    UpdateSelectableNavigation(targetSelectable, nullptr, nullptr, left, nullptr);
}
inline void UpdateSelectableNavigationRight(Selectable& targetSelectable, Neighbour right) {
    UpdateSelectableNavigation(targetSelectable, nullptr, nullptr, nullptr, right);
}
// Left and right lead along the row; up, down and the ways beyond its ends lead to what is around it.
void NavigateInRow(const std::vector<Ref<Selectable>>& row, const Navigation& around = {});
// The arrows lead from each control to its neighbours in a grid with a fixed number of columns, and nowhere else.
void NavigateInGrid(std::span<const Ref<Selectable>> controls, const Grid& grid);
// The keys lead through a form in this order, and back.
void SetNavigationOrder(const std::vector<Ref<Selectable>>& controls);
// Arrows lead nowhere; the control may still be selected by other means, or not at all.
void DisableNavigation(Selectable& targetSelectable, bool allowSelection = false);
inline void LeadNowhere(Selectable& targetSelectable) {
    DisableNavigation(targetSelectable, true);
}

// --- Controls that lie on a table in the world: right is along x, up along z ---

void Determine3dSelectableNavigation(const Ref<Selectable>& targetSelectable,
                                     const std::vector<Ref<Selectable>>& selectables,
                                     bool allowNavigationToNonInteractable = false);
// The nearest and straightest one in a direction; none when all lie behind.
Ref<Selectable> FindSelectable(const Selectable& targetSelectable, bool allowNavigationToNonInteractable,
                               const std::vector<Ref<Selectable>>& selectables, const Vector3& dir);

// Scrolls just far enough to show a child with some room beside it, given as a part of the child's height.
void SnapScrollRectVertToSelectedChild(ScrollView& scrollRect, const Rectangle& childTrans, float scrollMarginPercent);

// Tells both controls as if the selection had moved, and leaves the selection itself alone.
void TryExecuteSelectionChange(const Ref<Selectable>& oldSelectable, const Ref<Selectable>& newSelectable);

}  // namespace UiSelectableUtils
