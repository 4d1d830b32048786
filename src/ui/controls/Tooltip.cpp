/*
 * Shows a panel of texts beside a rectangle or a mesh and keeps it within the screen. Show starts
 * the routine ShowWhenDue, which waits out the delay, refreshes the settings from the triggers,
 * fills the boxes, places the panel and reveals it after a layout. It then follows the triggers
 * frame by frame until the object is gone, the texts are empty or the time on a mobile platform is
 * up, and ends in Hide. The panel serves one object at a time, and a new Show drops the routine of
 * the last.
 */
#include "ui/controls/Tooltip.h"

#include <algorithm>

#include "engine/GameTime.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/Pointer.h"
#include "ui/PlatformUtils.h"
#include "ui/controls/DynamicTextUtilities.h"
#include "ui/controls/ITooltipTrigger.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

DESCRIBE(Tooltip, canvasGroup, MessageBoxes);

namespace {

constexpr float MaxMobileVisibilityDuration_ = 15;
constexpr float ScreenEdgePadding_ = 20;

// Without a camera, a unit of the world is a pixel.
Vector2 ToScreen(const Vector3& world, const Ref<Camera>& camera) {
    return static_cast<Vector2>(camera ? camera->WorldToScreen(world) : world);
}

// The offset runs from left to right or from bottom to top. On an area from (0, 0) to (200, 100),
// Right with 0.25 gives (200, 25).
Vector2 PointOnEdge(const Rect& area, RectangleEdge edge, float offset) {
    Vector2 low = area.Min(), high = area.Max();
    Vector2 along{low.x + (high.x - low.x) * offset, low.y + (high.y - low.y) * offset};
    switch (edge) {
        case RectangleEdge::Left:
            return {low.x, along.y};
        case RectangleEdge::Right:
            return {high.x, along.y};
        case RectangleEdge::Top:
            return {along.x, high.y};
        default:
            return {along.x, low.y};
    }
}

Vector2 PointAtRectangle(const Rectangle& anchor, RectangleEdge edge, float offset) {
    return ToScreen(anchor.ToWorld(Vector3(PointOnEdge(anchor.Area(), edge, offset))),
                    Canvas::CameraOf(anchor.Object()));
}

// A point on an edge of what the mesh covers on the screen. The top and the bottom edge have changed places there.
Vector2 PointAtMesh(const MeshRenderer& anchor, RectangleEdge edge, float offset) {
    auto cameraObject = SceneObject::Find("Camera_Main");
    Ref<Camera> camera = cameraObject ? cameraObject->GetComponent<Camera>() : Camera::Main();
    const Vector3 least = anchor.WorldBounds().Min(), most = anchor.WorldBounds().Max();
    // Through a camera, each of the eight corners can become the outermost one, so all are
    // projected. Both limits start at a real corner, as a start at zero would stretch the area to
    // the origin.
    Vector2 low = ToScreen(least, camera), high = low;
    for (float x : {least.x, most.x}) {
        for (float y : {least.y, most.y}) {
            for (float z : {least.z, most.z}) {
                const Vector2 corner = ToScreen({x, y, z}, camera);
                low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
                high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
            }
        }
    }
    if (edge == RectangleEdge::Top || edge == RectangleEdge::Bottom)
        edge = edge == RectangleEdge::Top ? RectangleEdge::Bottom : RectangleEdge::Top;
    return PointOnEdge({low.x, low.y, high.x - low.x, high.y - low.y}, edge, offset);
}

Vector2 AnchorPoint(const TooltipShowSettings& settings) {
    float offset = std::clamp(settings.anchorEdgeOffset, 0.f, 1.f);
    // A rectangle goes before a mesh, and without either the anchor is the point (0, 0).
    if (settings.anchorRectTransform)
        return PointAtRectangle(*settings.anchorRectTransform, settings.anchorEdge, offset);
    if (settings.anchorMeshRenderer)
        return PointAtMesh(*settings.anchorMeshRenderer, settings.anchorEdge, offset);
    return {};
}

Vector2 Outwards(RectangleEdge edge) {
    // Indexed by the edge, so the order must stay Left, Right, Top, Bottom.
    constexpr Vector2 ways[] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}};
    return ways[static_cast<size_t>(edge)];
}

}  // namespace

void Tooltip::Created() {
    for (const Ref<SceneObject>& box : MessageBoxes)
        AddMessageBox(box);
}

void Tooltip::Show(const TooltipShowSettings& showSettings, const Ref<SceneObject>& triggeredObject, bool instant) {
    StopAllRoutines();
    _triggeredObject = triggeredObject;
    // The routine needs an active object, so the panel is hidden by its alpha alone while it waits
    // and is laid out.
    Object().SetActive(true);
    canvasGroup->SetAlpha(0);
    StartRoutine(ShowWhenDue(showSettings, triggeredObject, instant));
}

void Tooltip::Hide() {
    StopAllRoutines();
    Object().SetActive(false);
    for (const MessageBox& box : _boxes) {
        if (box.Text)
            box.Text->SetLocalizedText("");
    }
}

void Tooltip::HideIfOf(const SceneObject& triggeredObject) {
    // A late call for the previous object must not close the panel of the next one.
    if (_triggeredObject.Get() == &triggeredObject)
        Hide();
}

// False during the delay, when the object is active but its alpha is 0.
bool Tooltip::IsVisible() const {
    return Object().IsActive() && canvasGroup->Alpha() > 0;
}

Routine Tooltip::ShowWhenDue(TooltipShowSettings settings, Ref<SceneObject> triggeredObject, bool instant) {
    auto isGone = [triggeredObject] { return !triggeredObject || !triggeredObject->IsActive(); };
    // Taken before the delay, so the wait counts towards the length of the tap.
    const double tapEnds = GameTime::ExactNow() + Pointer::LongestTap;
    if (!instant)
        co_await WaitSeconds(settings.delaySeconds);
    if (isGone()) {
        Hide();
        co_return;
    }
    FollowTriggers(settings, *triggeredObject);
    Object().SetAsLastSibling();
    FillMessages(settings);
    PlaceAtAnchor(settings);
    // The boxes have their size only after the layout.
    co_await EndOfFrame();
    KeepOnScreen();
    canvasGroup->SetAlpha(1);

    bool mayPress = !instant && settings.delaySeconds > 0;
    double end = GameTime::ExactNow() + MaxMobileVisibilityDuration_;
    auto isDue = [&] {
        return !isGone() && settings.HasText() && (!PlatformUtils::IsMobilePlatform() || GameTime::ExactNow() < end);
    };
    for (; isDue(); co_await NextFrame()) {
        // Whoever holds a control to read its tooltip doesn't want to press it; a slow tap still does.
        if (mayPress && GameTime::ExactNow() >= tapEnds) {
            Pointer::SpendTouchOn(*triggeredObject);
            mayPress = false;
        }
        // Emptied texts are left to isDue, which ends the loop in the next frame.
        if (!FollowTriggers(settings, *triggeredObject) || !settings.HasText())
            continue;
        FillMessages(settings);
        co_await EndOfFrame();
        KeepOnScreen();
    }
    Hide();
}

// The thing may have changed its texts since it asked for the tooltip. Answers whether it has.
bool Tooltip::FollowTriggers(TooltipShowSettings& settings, const SceneObject& triggeredObject) {
    // Kept for the comparison, since the loop overwrites them. With several triggers the last one
    // wins, and a change of the width alone is not reported.
    const std::vector<std::string> keys = settings.locKeys, messages = settings.messages;
    for (const Ref<ITooltipTrigger>& trigger : triggeredObject.GetComponents<ITooltipTrigger>()) {
        if (trigger->OnTooltipShow)
            trigger->OnTooltipShow();
        settings.locKeys = trigger->TooltipSettings.locKeys;
        settings.messages = trigger->TooltipSettings.messages;
        settings.fixedWidth = trigger->TooltipSettings.fixedWidth;
    }
    return settings.locKeys != keys || settings.messages != messages;
}

// --- What it says ---

void Tooltip::FillMessages(const TooltipShowSettings& settings) {
    // Keys go before messages. Empty texts take no box: A, empty, B fill boxes 0 and 1, and the
    // loop at the end hides the rest.
    bool hasKeys = !settings.locKeys.empty();
    size_t filled = 0;
    for (const std::string& text : hasKeys ? settings.locKeys : settings.messages) {
        if (text.empty())
            continue;
        const MessageBox& box = GetMessageBox(filled++);
        box.Object->SetActive(true);
        if (!box.Text)
            continue;
        box.Text->SetLocalizedText(hasKeys ? DynamicTextUtilities::FixupStringTags(Localized(text)) : text);
        // A width of 0 or less becomes -1, so that a fixed width from earlier texts doesn't stay
        // on a box that is used again.
        if (auto layout = box.Text->GetComponent<LayoutElement>())
            layout->SetPreferredWidth(settings.fixedWidth > 0 ? settings.fixedWidth : -1);
    }
    for (; filled < _boxes.size(); filled++)
        _boxes[filled].Object->SetActive(false);
}

void Tooltip::AddMessageBox(const Ref<SceneObject>& box) {
    _boxes.push_back({box, box->GetComponentInChildren<LocalizeScrivenTelvo>(Inactive::Include)});
}

// Asked for index 3 with two boxes, it copies the first one twice. At least one box must come from
// MessageBoxes. The reference holds only until another box is added, which may move the list.
const Tooltip::MessageBox& Tooltip::GetMessageBox(size_t index) {
    while (index >= _boxes.size()) {
        const SceneObject& first = *_boxes.front().Object;
        AddMessageBox(SceneObject::Copy(first, first.Parent().Get()));
    }
    return _boxes[index];
}

// --- Where it stands ---

void Tooltip::PlaceAtAnchor(const TooltipShowSettings& settings) {
    float offset = std::clamp(settings.tooltipEdgeOffset, 0.f, 1.f);
    // The pivot lies in a unit square, so the Left edge with 0.5 gives (0, 0.5). It must be set
    // before the move, which puts the pivot on the given point.
    Rectangle::Of(*this).SetPivot(PointOnEdge({0, 0, 1, 1}, settings.tooltipEdge, offset));
    MoveTo(AnchorPoint(settings) + Outwards(settings.anchorEdge) * settings.distanceFromAnchor);
}

void Tooltip::KeepOnScreen() {
    auto corners = Rectangle::Of(*this).WorldCorners();
    Vector2 low = ToScreen(corners[0], Canvas::CameraOf(Object())),
            high = ToScreen(corners[2], Canvas::CameraOf(Object()));
    // On a screen 1920 wide this is 1900, and a panel that ends at 1950 moves by -50.
    float right = static_cast<float>(Screen::Width()) - ScreenEdgePadding_;
    float top = static_cast<float>(Screen::Height()) - ScreenEdgePadding_;
    // A panel that is too large for the screen shows its beginning.
    Vector2 correction{low.x < ScreenEdgePadding_ ? ScreenEdgePadding_ - low.x : std::min(right - high.x, 0.f),
                       high.y > top ? top - high.y : std::max(ScreenEdgePadding_ - low.y, 0.f)};
    if (correction != Vector2())
        MoveTo(ToScreen(Transform().Position(), Canvas::CameraOf(Object())) + correction);
}

void Tooltip::MoveTo(Vector2 screen) {
    Ref<Camera> camera = Canvas::CameraOf(Object());
    // Where the point has no place in the world, the panel stays where it is.
    if (auto place = Rectangle::Of(*this).ScreenToWorld(screen, camera.Get()))
        Transform().SetPosition(*place);
}
