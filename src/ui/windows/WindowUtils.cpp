/*
 * Helpers without state of their own, for short dialogs, the wording of times, and the placing and
 * scaling of rectangles. Dialogs go through Notices or directly to a popup of WinManager. The
 * rectangle functions that take a Ref log an error and change nothing when it is null. WinManager
 * must exist for the loading dialog and the centre point, while GetScalingFactorToParent() copes
 * without it.
 */
#include "ui/windows/WindowUtils.h"

#include <cmath>

#include "base/Format.h"
#include "base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Rectangle.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

// --- Simple dialogs ---

void WindowUtils::OpenAlertDialog(const std::string& text, std::function<void()> onAccept) {
    Notices::Insist({.TitleText = text,
                     .ConfirmBtnText = Localized("common.dialog.accept"),
                     .ClickingBackgroundTriggersHide = true,
                     .ConfirmCallback = std::move(onAccept)});
}

void WindowUtils::OpenConfirmationDialog(const std::string& text, std::function<void()> onAccept,
                                         std::function<void()> onCancel) {
    Notices::Offer({.TitleText = text,
                    .ConfirmBtnText = Localized("common.dialog.accept"),
                    .CancelBtnText = Localized("common.dialog.cancel"),
                    .ConfirmCallback = std::move(onAccept),
                    .CancelCallback = std::move(onCancel)});
}

void WindowUtils::OpenLoadingDialog(const std::string& text) {
    WinManager::Instance()->Popup()->Show({.TitleText = text});
}

bool WindowUtils::IsThere(const SceneObject& window) {
    const Ref<QuorrinWindow> frame = window.GetComponent<QuorrinWindow>();
    // A window without a QuorrinWindow has no animation state to ask, so being active is enough.
    return window.IsActive() && !(frame && frame->AnimState() == QuorrinWindow::AnimationState::FadeOut);
}

std::string WindowUtils::GetQuorrinString(TimeSpan timeSpan) {
    // Days are rounded up, so 2.5 days read as 3. Exactly 2 days are not above the limit and give
    // "48:00:00".
    if (timeSpan.TotalDays() > 2)
        return Localized("quorrin.days", static_cast<int>(std::ceil(timeSpan.TotalDays())));
    return Format("{0:00}:{1:00}:{2:00}", static_cast<int>(timeSpan.TotalHours()), timeSpan.Minutes(),
                  timeSpan.Seconds());
}

std::string WindowUtils::MinutesAndSeconds(double seconds) {
    const auto whole = static_cast<int32_t>(seconds);
    // 3725 seconds are 62 whole minutes, of which 2 remain without the hour, and 5 seconds:
    // "02:05". Fractions of a second are cut off.
    return Format("{0:D2}:{1:D2}", whole / 60 % 60, whole % 60);
}

// --- Places ---

Vector2 WindowUtils::MoveToWorldSpacePoint(Rectangle& rectTransform, Vector3 worldPosition) {
    if (worldPosition.z > 0)
        worldPosition.z -= 1;
    auto point = static_cast<Vector2>(Camera::Main()->WorldToView(worldPosition));
    // Both anchors meet in one point, so the rectangle follows that place but does not stretch
    // with its parent.
    rectTransform.SetAnchors(point, point);
    return point;
}

void WindowUtils::MatchRectTransform(const Ref<SceneObject>& source, const Ref<SceneObject>& target) {
    if (!source || !target) {
        Log::Error("Null game objects passed into MatchRectTransform");
        return;
    }
    auto from = source->GetComponent<Rectangle>();
    auto to = target->GetComponent<Rectangle>();
    if (!from || !to) {
        Log::Error("No RectTransforms found on object passed itno MatchRectTransform");
        return;
    }
    // Position and size are relative to the pivot and the anchors, so all of them have to be
    // copied together. Scale and rotation stay the target's own.
    to->SetPivot(from->Pivot());
    to->SetAnchors(from->AnchorMin(), from->AnchorMax());
    to->SetAnchoredPosition(from->AnchoredPosition());
    to->SetSizeDelta(from->SizeDelta());
}

void WindowUtils::InflateRectTransform(const Ref<SceneObject>& object, Vector2 inflateAmount) {
    if (!object) {
        Log::Error("Null game object passed into InflateRectTransform");
        return;
    }
    auto rectangle = object->GetComponent<Rectangle>();
    if (!rectangle) {
        Log::Error("No RectTransform found on object passed itno InflateRectTransform");
        return;
    }
    // Growth spreads out from the pivot, so the position must make up for a pivot off the middle.
    // With a pivot x of 0 and an amount of 10, the position moves 10 to the left and the width
    // grows by 20, which is 10 on each side. With a pivot of 0.5 the position stays.
    Vector2 fromMiddle = Vector2(0.5f, 0.5f) - rectangle->Pivot();
    rectangle->SetAnchoredPosition(rectangle->AnchoredPosition() -
                                   Vector2(2 * inflateAmount.x * fromMiddle.x, 2 * inflateAmount.y * fromMiddle.y));
    rectangle->SetSizeDelta(rectangle->SizeDelta() + inflateAmount * 2);
}

void WindowUtils::CenterRectTransform(SceneObject& object) {
    // The pivot goes to the middle first, so that the middle and not an edge lands on the parent's
    // origin.
    if (auto rectangle = object.GetComponent<Rectangle>())
        rectangle->SetPivot({0.5f, 0.5f});
    object.Transform().SetLocalPosition({});
}

Vector3 WindowUtils::GetCenteredWorldPoint() {
    auto camera = WinManager::Instance()->GetUICamera();
    return camera->ViewToWorld({0.5f, 0.5f, camera->NearPlane()});
}

Vector3 WindowUtils::GetScalingFactorToParent(const SceneObject& child, const SceneObject& parent) {
    const SceneObject* top = &parent;
    // If the child is not under the given parent, its topmost ancestor below the canvas takes the
    // parent's place. Off the canvas, or without one, the factor is 1.
    if (!child.IsOrLiesUnder(parent)) {
        auto manager = WinManager::Instance();
        Ref<SceneObject> canvas = manager ? manager->GetCanvasTransform() : nullptr;
        if (!canvas || &child == canvas.Get() || !child.IsOrLiesUnder(*canvas))
            return {1, 1, 1};
        top = &child;
        // Ends for certain, as the checks above have shown that the canvas lies above the child.
        while (top->Parent() != canvas)
            top = top->Parent().Get();
    }
    Vector3 factor{1, 1, 1};
    // The child's own scale is left out and that of the top is included. Two objects above it with
    // scales of 2 and 0.5 give 1; a child that is itself the top gives 1, too.
    for (const SceneObject* object = &child; object != top;) {
        object = object->Parent().Get();
        const Vector3& scale = object->Transform().LocalScale();
        factor = {factor.x * scale.x, factor.y * scale.y, factor.z * scale.z};
    }
    return factor;
}

void WindowUtils::RemoveChildren(SceneObject& object) {
    for (const Ref<SceneObject>& child : object.Children())
        SceneObject::Destroy(child);
}
