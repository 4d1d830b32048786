/*
 * Keeps track of one selected child of a scroll view and moves the selection on the player's
 * input. SelectChild puts a move trigger on the control and cuts its own links to neighbours, so
 * moves arrive in HandleSelectionOnMove. That method works out the layout, turns the direction
 * into a step through the active children, and selects the usable child it finds if it lies in the
 * same row or column. ProcessInput scrolls by the stick, adopts selections made elsewhere and
 * brings the child into view.
 */
#include "ui/input/ScrollRectGamepadInput.h"

#include <algorithm>
#include <cmath>

#include "engine/Bound.h"
#include "engine/GameTime.h"
#include "engine/ui/HorizontalGroup.h"
#include "engine/ui/Selection.h"
#include "engine/ui/VerticalGroup.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/input/EventTriggers.h"
#include "ui/input/GamepadInputManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/QuorrinWindow.h"

DESCRIBE(ScrollRectGamepadInput, _forceChildSelection, sensitivityMult, scrollAcceleration);

namespace {

using Child = ScrollRectGamepadInput::Child;
using ContentLayout = ScrollRectGamepadInput::ContentLayout;
using enum ScrollRectGamepadInput::ContentLayoutType;

// --- Children of the content; inactive ones don't count ---

std::vector<Ref<SceneObject>> GetActiveChildTransforms(const SceneObject& transform) {
    std::vector<Ref<SceneObject>> children = transform.Children();
    std::erase_if(children, [](const Ref<SceneObject>& child) { return !child->IsActiveSelf(); });
    return children;
}

int GetActiveChildCount(const SceneObject& transform) {
    return static_cast<int>(GetActiveChildTransforms(transform).size());
}

// Also of a child that was hidden while it was selected.
int GetActiveSiblingIndex(const Ref<SceneObject>& child) {
    const auto siblings = child->Parent()->Children();
    // Counts the active siblings ahead of the child. With A active, B hidden and C active, C gets
    // 1, and so does B.
    return static_cast<int>(
        std::ranges::count_if(siblings.begin(), std::ranges::find(siblings, child), &SceneObject::IsActiveSelf));
}

// Climbs until the parent is the ancestor. The result is none if the descendant is the ancestor
// itself or doesn't lie below it.
Ref<SceneObject> GetDirectChildTransform(const SceneObject& ancestor, Ref<SceneObject> descendant) {
    while (descendant && descendant->Parent().Get() != &ancestor)
        descendant = descendant->Parent();
    return descendant;
}

// --- Their places ---

struct Place {
    int Column = -1, Row = -1;
};

// Splits the index among active children into line and position. With rows of 4, index 6 is column
// 2, row 1; with columns of 3, index 7 is column 2, row 1. If the length is unknown, the children
// count as one single line.
Place PlaceOf(const Child& child, const ContentLayout& layout) {
    if (!child.ContentChildTransform)
        return {};
    int index = GetActiveSiblingIndex(child.ContentChildTransform);
    bool fillsColumns = layout.FillAxis == Axis::Vertical;
    int length = fillsColumns ? layout.RowCount : layout.ColumnCount;
    int line = length > 0 ? index / length : 0, within = length > 0 ? index % length : index;
    return fillsColumns ? Place{line, within} : Place{within, line};
}

// Five children in a vertical line give 1 column and 5 rows; without children both counts are 0.
ContentLayout LineLayout(Axis axis, const SceneObject& content) {
    int count = GetActiveChildCount(content), across = std::min(count, 1);
    return axis == Axis::Vertical ? ContentLayout{Vertical, axis, across, count}
                                  : ContentLayout{Horizontal, axis, count, across};
}

// The sign of the step is the direction, and unusable children are passed over in whole steps:
// from index 6, a step of -4 looks at 2 and then ends. A step of 0 has to be refused, as the loop
// would never leave an unusable child.
Child FindSelectableChild(const SceneObject& container, const Child& start, int step) {
    // Grids without a layout group have no rows to jump over.
    if (step == 0)
        return {};
    auto children = GetActiveChildTransforms(container);
    int index = 0;
    // Without a valid start the search begins at child 0 itself. Going backwards, it then looks at
    // that one only.
    if (ScrollRectGamepadInput::IsValidChild(container, start))
        index = GetActiveSiblingIndex(start.ContentChildTransform) + step;
    for (; index >= 0 && index < static_cast<int>(children.size()); index += step) {
        const Ref<SceneObject>& child = children[static_cast<size_t>(index)];
        if (auto selectable = ScrollRectGamepadInput::GetValidatedSelectable(container, child))
            return {selectable, child};
    }
    return {};
}

}  // namespace

// --- The selected child ---

void ScrollRectGamepadInput::Created() {
    // Content() goes through this reference, so it must be set before Enabled runs.
    _scrollRect = GetComponent<ScrollView>();
}

void ScrollRectGamepadInput::Enabled() {
    UiGamepadInputProcessor::Enabled();
    auto window = Object().GetComponentInParents<QuorrinWindow>();
    // The window's default control takes precedence if it lies in this content and can be used,
    // even when child selection isn't forced.
    if (window && window->DefaultSelectable()) {
        if (auto selectable = GetValidatedSelectable(Content(), window->DefaultSelectable())) {
            SelectChild(selectable);
            return;
        }
    }
    _selectedChild = {};
    if (_forceChildSelection)
        SelectDefaultChild();
}

void ScrollRectGamepadInput::OnFocus() {
    // A child that was hidden or disabled in the meantime is dropped; otherwise the player returns
    // to the one selected before.
    if (!IsValidChild(Content(), _selectedChild))
        _selectedChild = {};
    if (_forceChildSelection)
        SelectDefaultChild();
}

void ScrollRectGamepadInput::SetForceChildSelection(bool forces) {
    _forceChildSelection = forces;
    // While the object is inactive only the flag is kept, and Enabled makes the selection later.
    if (forces && Object().IsActive())
        SelectDefaultChild();
}

void ScrollRectGamepadInput::SelectDefaultChild() {
    // The conditional yields a copy of the reference. This matters because SelectChild clears
    // _selectedChild before it reads its argument.
    SelectChild(_selectedChild.Selectable ? _selectedChild.Selectable
                                          : FindNextSelectableChild(Content(), {}, 1).Selectable);
}

void ScrollRectGamepadInput::SelectChild(const Ref<Selectable>& selection) {
    _selectedChild = {};
    if (!selection)
        return;
    // A control that was selected before still has its trigger, so it is reused and not added
    // twice.
    auto trigger = selection->GetComponent<MoveEventTrigger>();
    if (!trigger)
        trigger = selection->Object().AddComponent<MoveEventTrigger>();
    trigger->Handler = Bound(this, &ScrollRectGamepadInput::HandleSelectionOnMove);
    // Only this component moves the selection.
    UiSelectableUtils::LeadNowhere(*selection);
    // Without a gamepad the engine's selection stays untouched, but the child is still remembered
    // as the starting point for later.
    if (SettingsManager::UseGamepad())
        selection->Select();
    // The control may sit deeper, such as a button inside a row; steps and places are counted by
    // the row, the direct child of the content.
    _selectedChild = {selection, GetDirectChildTransform(Content(), &selection->Object())};
}

void ScrollRectGamepadInput::HandleSelectionOnMove(const MoveEvent& event) {
    if (!_forceChildSelection || event.Direction == MoveDirection::None)
        return;
    ContentLayout layout = DetermineContentLayout(*_scrollRect);
    bool isSideways = event.Direction == MoveDirection::Left || event.Direction == MoveDirection::Right;
    // A line answers only to moves along it, a grid to all four directions. An unknown layout
    // ignores them all.
    if (layout.Type != DynamicGrid && layout.Type != (isSideways ? Horizontal : Vertical))
        return;
    bool fillsColumns = layout.FillAxis == Axis::Vertical;
    int jump = 1;
    // A move across the order of filling has to jump a whole line. In a grid of 4 columns filled
    // row by row, Right leads from index 1 to 2, but Down leads from 1 to 5.
    if (isSideways == fillsColumns)
        jump = fillsColumns ? layout.RowCount : layout.ColumnCount;

    bool isBack = event.Direction == MoveDirection::Left || event.Direction == MoveDirection::Up;
    Child found = isBack ? FindPreviousSelectableChild(Content(), _selectedChild, jump)
                         : FindNextSelectableChild(Content(), _selectedChild, jump);
    if (!found.Selectable)
        return;
    // Keeps a move from running over the edge: with 4 columns, Right from index 3 finds index 4,
    // which lies in the next row and is refused.
    Place from = PlaceOf(_selectedChild, layout), to = PlaceOf(found, layout);
    if (!_selectedChild.Selectable || (isSideways ? from.Row == to.Row : from.Column == to.Column))
        SelectChild(found.Selectable);
}

// --- In front ---

void ScrollRectGamepadInput::ProcessInput() {
    constexpr float Margin = 0.5f;
    ScrollByStick();
    Ref<SceneObject> selected = Selection::Current();
    // An unchanged selection isn't snapped into view again, so the view stays where the stick has
    // scrolled it.
    if (!selected || selected == _lastSelectedGameObject)
        return;
    if (_forceChildSelection) {
        // A control selected in some other way is adopted, so that the next move starts from it. A
        // selection outside the content isn't, and the view snaps to the child held so far.
        auto selectable = GetValidatedSelectable(Content(), selected);
        if (selectable && selectable != _selectedChild.Selectable)
            SelectChild(selectable);
        if (_selectedChild.ContentChildTransform)
            UiSelectableUtils::SnapScrollRectVertToSelectedChild(
                *_scrollRect, Rectangle::Of(_selectedChild.ContentChildTransform->Transform()), Margin);
    }
    _lastSelectedGameObject = selected;
}

void ScrollRectGamepadInput::ScrollByStick() {
    // At full tilt the speed builds up: with the default acceleration of 0.1 it reaches 0.2 after
    // two seconds from rest. Below that it follows the tilt directly, and dividing by the height
    // turns it into a share of the content.
    float up = -GamepadInputManager::Instance().GetSecondaryStick().y, seconds = GameTime::UnscaledDelta();
    // Letting go discards the gathered speed, so the next push starts from rest.
    if (up == 0) {
        _scrollSpeed = 0;
        return;
    }
    // Below full tilt the length of the frame counts twice: for the speed, and for the way.
    if (std::abs(up) < 1)
        _scrollSpeed = _scrollRect->Sensitivity() * up * sensitivityMult / _scrollRect->Content()->Height() * seconds;
    else
        _scrollSpeed += scrollAcceleration * up * seconds;
    _scrollRect->SetVerticalPosition(_scrollRect->VerticalPosition() + _scrollSpeed * seconds);
}

// --- Searches ---

Ref<Selectable> ScrollRectGamepadInput::GetValidatedSelectable(const SceneObject& container,
                                                               const Ref<SceneObject>& child) {
    if (!child || !child->IsActive() || !child->IsOrLiesUnder(container))
        return nullptr;
    // Only the control returned here is judged. If it can't be used, the whole child counts as
    // unusable, even if it holds another one.
    auto selectable = child->GetComponentInChildren<Selectable>();
    return selectable && selectable->IsInteractable() ? selectable : nullptr;
}

bool ScrollRectGamepadInput::IsValidChild(const SceneObject& container, const Child& child) {
    return child.Selectable && child.ContentChildTransform &&
           GetValidatedSelectable(container, &child.Selectable->Object());
}

Child ScrollRectGamepadInput::FindNextSelectableChild(const SceneObject& container, const Child& start, int jump) {
    return FindSelectableChild(container, start, jump);
}

Child ScrollRectGamepadInput::FindPreviousSelectableChild(const SceneObject& container, const Child& start, int jump) {
    return FindSelectableChild(container, start, -jump);
}

// --- Layouts ---

ContentLayout ScrollRectGamepadInput::DetermineContentLayout(const ScrollView& scrollRect) {
    const SceneObject& content = scrollRect.Content()->Object();
    auto group = content.GetComponent<LayoutGroup>();
    if (group.As<VerticalGroup>())
        return LineLayout(Axis::Vertical, content);
    if (group.As<HorizontalGroup>())
        return LineLayout(Axis::Horizontal, content);
    if (auto grid = group.As<Grid>())
        return DetermineGridLayoutType(content, grid->StartAxis(), grid->Constraint(), grid->ConstraintCount());
    // Some other kind of group, or a view that doesn't scroll, gives the unknown layout.
    if (group || (!scrollRect.MovesHorizontally() && !scrollRect.MovesVertically()))
        return {};
    // The counts stay 0 here, so left and right step through the children one by one, while up and
    // down get a jump of 0 and find nothing.
    if (scrollRect.MovesHorizontally() && scrollRect.MovesVertically())
        return {DynamicGrid};
    return LineLayout(scrollRect.MovesVertically() ? Axis::Vertical : Axis::Horizontal, content);
}

ContentLayout ScrollRectGamepadInput::DetermineGridLayoutType(const SceneObject& content, Axis startAxis,
                                                              GridConstraint constraint, int constraintCount) {
    // A grid held to one column or row is a line. In a single column filled row by row the jump
    // for Down is the column count, 1, so it still leads to the next child.
    if (constraintCount == 1 && constraint != GridConstraint::Flexible) {
        ContentLayout line =
            LineLayout(constraint == GridConstraint::FixedColumnCount ? Axis::Vertical : Axis::Horizontal, content);
        line.FillAxis = startAxis;
        return line;
    }
    auto children = GetActiveChildTransforms(content);
    // The counting below needs a first child to compare with.
    if (children.empty())
        return {DynamicGrid, startAxis};

    auto positionOf = [](const Ref<SceneObject>& child, Axis axis) {
        Vector2 position = Rectangle::Of(child->Transform()).AnchoredPosition();
        return axis == Axis::Horizontal ? position.x : position.y;
    };
    auto countBesideFirst = [&](Axis axis) {
        float first = positionOf(children.front(), axis);
        return static_cast<int>(std::ranges::count(
            children, first, [&](const Ref<SceneObject>& child) { return positionOf(child, axis); }));
    };
    // Children at the same height as the first one make up its row, so their number is that of the
    // columns, and the other way round. Seven children in rows of 3 give 3 columns and, through
    // indices 0, 3 and 6, 3 rows. The positions are compared exactly, as they stand at this
    // moment.
    int columns = countBesideFirst(Axis::Vertical), rows = countBesideFirst(Axis::Horizontal);
    return {DynamicGrid, startAxis, columns, rows};
}
