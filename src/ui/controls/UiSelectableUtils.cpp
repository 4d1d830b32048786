/*
 * Links controls for moving the selection by direction: in a row, a grid, a plain order or by
 * their places in the world. These all end in SetSelectableNavigation, which replaces the whole
 * navigation of one control at a time. Scrolling to a child and telling two controls of a
 * selection change stand apart and set no links.
 */
#include "ui/controls/UiSelectableUtils.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Layout.h"

void UiSelectableUtils::SetSelectableNavigation(Selectable& targetSelectable, Neighbour up, Neighbour down,
                                                Neighbour left, Neighbour right) {
    targetSelectable.SetNavigation(
        {.Mode = NavigationMode::Explicit, .Up = up, .Down = down, .Left = left, .Right = right});
}

// A null neighbour means no change here, so this cannot take a link away. The mode becomes
// Explicit whatever it was before.
void UiSelectableUtils::UpdateSelectableNavigation(Selectable& targetSelectable, Neighbour up, Neighbour down,
                                                   Neighbour left, Neighbour right) {
    const Navigation& now = targetSelectable.Navigation();
    SetSelectableNavigation(targetSelectable, up ? up : now.Up, down ? down : now.Down, left ? left : now.Left,
                            right ? right : now.Right);
}

void UiSelectableUtils::NavigateInRow(const std::vector<Ref<Selectable>>& row, const Navigation& around) {
    for (size_t i = 0; i < row.size(); i++)
        SetSelectableNavigation(*row[i], around.Up, around.Down, i > 0 ? row[i - 1] : around.Left,
                                i + 1 < row.size() ? row[i + 1] : around.Right);
}

void UiSelectableUtils::NavigateInGrid(std::span<const Ref<Selectable>> controls, const Grid& grid) {
    const bool hasColumns = grid.Constraint() == GridConstraint::FixedColumnCount;
    // Without a fixed column count all controls form one row, so nothing lies above or below. With
    // 3 columns and 5 controls, index 2 has 1 on its left, nothing on its right as it ends its
    // row, and nothing below, since 5 is outside.
    const ptrdiff_t count = std::ssize(controls), columns = hasColumns ? grid.ConstraintCount() : count;
    auto at = [&](ptrdiff_t index) { return index >= 0 && index < count ? controls[index] : nullptr; };
    for (ptrdiff_t i = 0; i < count; i++)
        SetSelectableNavigation(*controls[i], at(i - columns), at(i + columns), i % columns ? at(i - 1) : nullptr,
                                (i + 1) % columns ? at(i + 1) : nullptr);
}

void UiSelectableUtils::SetNavigationOrder(const std::vector<Ref<Selectable>>& controls) {
    for (size_t i = 0; i < controls.size(); i++) {
        Ref<Selectable> before = i > 0 ? controls[i - 1] : nullptr;
        Ref<Selectable> after = i + 1 < controls.size() ? controls[i + 1] : nullptr;
        SetSelectableNavigation(*controls[i], before, after, before, after);
    }
}

// With selection allowed, the mode is Explicit but no neighbours are filled in, so no direction
// leads away from the control. Links from other controls to it stay.
void UiSelectableUtils::DisableNavigation(Selectable& targetSelectable, bool allowSelection) {
    Navigation nowhere;
    nowhere.Mode = allowSelection ? NavigationMode::Explicit : NavigationMode::None;
    targetSelectable.SetNavigation(nowhere);
}

void UiSelectableUtils::Determine3dSelectableNavigation(const Ref<Selectable>& targetSelectable,
                                                        const std::vector<Ref<Selectable>>& selectables,
                                                        bool allowNavigationToNonInteractable) {
    if (!targetSelectable) {
        Log::Error("UiSelectableUtils.Determine3dSelectableNavigation() received a null targetSelectable.");
        return;
    }
    auto find = [&](const Vector3& dir) {
        return FindSelectable(*targetSelectable, allowNavigationToNonInteractable, selectables, dir);
    };
    SetSelectableNavigation(*targetSelectable, find({0, 0, 1}), find({0, 0, -1}), find({-1, 0, 0}), find({1, 0, 0}));
}

Ref<Selectable> UiSelectableUtils::FindSelectable(const Selectable& targetSelectable,
                                                  bool allowNavigationToNonInteractable,
                                                  const std::vector<Ref<Selectable>>& selectables, const Vector3& dir) {
    Vector3 direction = dir.Normalized();
    Ref<Selectable> best;
    float bestScore = 0;
    for (const Ref<Selectable>& candidate : selectables) {
        if (!candidate || candidate.Get() == &targetSelectable ||
            (!allowNavigationToNonInteractable && !candidate->IsInteractable()))
            continue;
        Vector3 way = candidate->Transform().Position() - targetSelectable.Transform().Position();
        float ahead = Dot(direction, way);
        // Drops what lies behind or exactly sideways, and with it a way of zero length, which
        // would divide by zero below.
        if (ahead <= 0)
            continue;
        // Weighs direction against nearness: the part of the way along `dir`, divided by the
        // squared distance. Toward +x, a control at (3, 0, 0) gets 3/9 and one at (1, 0, 1) gets
        // 1/2, so the near diagonal one wins. On a tie the earlier one stays.
        if (float score = ahead / Dot(way, way); score > bestScore) {
            best = candidate;
            bestScore = score;
        }
    }
    return best;
}

void UiSelectableUtils::SnapScrollRectVertToSelectedChild(ScrollView& scrollRect, const Rectangle& childTrans,
                                                          float scrollMarginPercent) {
    Layout::Settle();
    const Rectangle& content = *scrollRect.Content();
    float viewHeight = scrollRect.Viewport().Height(), hidden = content.Height() - viewHeight;
    if (hidden <= 0)
        return;
    // Heights above the content's lower edge.
    auto heightOf = [&](const Vector3& corner) { return content.ToLocal(corner).y - content.Area().y; };
    auto corners = childTrans.WorldCorners();
    float bottom = heightOf(corners[0]), top = heightOf(corners[1]);
    // `lowerEdge` is the height of the view's lower edge within the content. With content 1000,
    // view 400 and position 0.5 it is 300. A child from 750 to 800 with a margin of 0.2 moves it
    // to 800 + 10 - 400 = 410, which is position 0.68.
    float margin = (top - bottom) * scrollMarginPercent, lowerEdge = hidden * scrollRect.VerticalPosition();
    if (top > lowerEdge + viewHeight)
        lowerEdge = top + margin - viewHeight;
    else if (bottom < lowerEdge)
        lowerEdge = bottom - margin;
    else
        return;
    // The clamp matters at both ends of the content, where the margin can ask for more than there
    // is to scroll.
    scrollRect.SetVerticalPosition(std::clamp(lowerEdge / hidden, 0.f, 1.f));
}

void UiSelectableUtils::TryExecuteSelectionChange(const Ref<Selectable>& oldSelectable,
                                                  const Ref<Selectable>& newSelectable) {
    UiEvent event;
    if (oldSelectable)
        UiEvents::Send(&oldSelectable->Object(), &DeselectHandler::OnDeselect, event);
    if (newSelectable)
        UiEvents::Send(&newSelectable->Object(), &SelectHandler::OnSelect, event);
}
