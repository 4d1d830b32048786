#pragma once

#include "engine/ui/Grid.h"
#include "engine/ui/ScrollView.h"
#include "ui/windows/UiGamepadInputProcessor.h"

// Leads the player through the contents of a scroll view: one of them is always selected and in view, and the right
// stick scrolls freely.
class ScrollRectGamepadInput : public UiGamepadInputProcessor {
    DESCRIBED(ScrollRectGamepadInput, UiGamepadInputProcessor)

public:
    NESTED_ENUM(ContentLayoutType, int32_t, Unknown, Vertical, Horizontal, DynamicGrid);

    // A control, and the direct child of the content that holds it.
    struct Child {
        Ref<::Selectable> Selectable;
        Ref<SceneObject> ContentChildTransform;
    };
    struct ContentLayout {
        ContentLayoutType Type = ContentLayoutType::Unknown;
        // Horizontal when one row is filled after the other, vertical for columns.
        Axis FillAxis = Axis::Horizontal;
        // 0 where that is not known.
        int ColumnCount = 0;
        int RowCount = 0;
    };

    void SetForceChildSelection(bool forces);
    void SelectDefaultChild();
    void SelectChild(const Ref<Selectable>& selection);
    void HandleSelectionOnMove(const MoveEvent& event);

    void ProcessInput() override;
    void OnFocus() override;

    // None unless the child lies in the container and can be used.
    static Ref<Selectable> GetValidatedSelectable(const SceneObject& container, const Ref<SceneObject>& child);
    static bool IsValidChild(const SceneObject& container, const Child& child);
    // The next usable child, in steps of `jump`; without a start the first one.
    static Child FindNextSelectableChild(const SceneObject& container, const Child& start, int jump);
    static Child FindPreviousSelectableChild(const SceneObject& container, const Child& start, int jump);

    static ContentLayout DetermineContentLayout(const ScrollView& scrollRect);
    static ContentLayout DetermineGridLayoutType(const SceneObject& content, Axis startAxis, GridConstraint constraint,
                                                 int constraintCount);

private:
    void Created() override;
    void Enabled() override;

    SceneObject& Content() const { return _scrollRect->Content()->Object(); }
    void ScrollByStick();

    Ref<ScrollView> _scrollRect;
    Ref<SceneObject> _lastSelectedGameObject;
    Child _selectedChild;
    bool _forceChildSelection = true;
    float sensitivityMult = 1000;
    float scrollAcceleration = 0.1f;
    // Parts of the content a second.
    float _scrollSpeed = 0;
};
