#include "tests/support/app/LayoutFaults.h"

#include "base/Format.h"
#include "cards/Card3D.h"
#include "cards/ScreenRects.h"
#include "collection/cards/DeckCard.h"
#include "collection/cards/DeckCardSmall.h"
#include "engine/SceneObject.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "engine/ui/Mask.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/TextField.h"
#include "tests/support/engine/TestClient.h"
#include "ui/PlatformUtils.h"
#include "ui/display/UiTickerTextAnimation.h"
#include "ui/windows/QuorrinWindow.h"

namespace {

template <class T>
bool HasOrLiesUnder(const SceneObject& object) {
    return object.GetComponent<T>() || (object.Parent() && HasOrLiesUnder<T>(*object.Parent()));
}

bool IsInSight(const SceneObject& object) {
    constexpr float Faint = 0.05f;
    return Canvas::Of(object) && CanvasGroup::Over(object).Alpha > Faint;
}

bool RunsOutOfItsBox(Label& label) {
    // Both move their texts to and fro.
    if (HasOrLiesUnder<TextField>(label.Object()) || HasOrLiesUnder<UiTickerTextAnimation>(label.Object()))
        return false;
    TextLayout& text = label.UpToDate();
    Rect box = text.Box(), lines = text.TextBounds();
    // A line is higher than its letters.
    float across = text.FontSize() * 0.2f, upwards = text.FontSize() * 0.6f;
    return (box.width > 0 && lines.width > box.width + across) ||
           (box.height > 0 && lines.height > box.height + upwards);
}

Vector3 OnScreen(const Label& label, Vector3 point) {
    const Ref<Camera> camera = Canvas::Of(label.Object())->Camera();
    const Vector3 inWorld = label.Object().Transform().ToWorld(point);
    return camera ? camera->WorldToScreen(inWorld) : inWorld;
}

// The edge of a line is air.
Rect LettersOnScreen(Label& label) {
    const Rect text = label.UpToDate().TextBounds();
    const Vector2 low(OnScreen(label, Vector3(text.Min()))), high(OnScreen(label, Vector3(text.Max())));
    const float air = (high.y - low.y) / 5;
    return {low.x, low.y + air, high.x - low.x, high.y - low.y - 2 * air};
}

// Below or above the screen. Lists that are moved have a mask, and cards of the hand stand half below the edge.
bool IsCutOff(Label& label) {
    if (HasOrLiesUnder<Mask>(label.Object()) || HasOrLiesUnder<DeckCard>(label.Object()) ||
        HasOrLiesUnder<Card3D>(label.Object()))
        return false;
    const Rect letters = LettersOnScreen(label);
    return letters.y < 0 || letters.Max().y > static_cast<float>(Screen::Height());
}

bool LeavesTheScreen(Selectable& control) {
    auto* rectangle = dynamic_cast<Rectangle*>(&control.Object().Transform());
    if (!rectangle || HasOrLiesUnder<Mask>(control.Object()))
        return false;
    Ref<Camera> camera = Canvas::Of(control.Object())->Camera();
    Rect area = rectangle->Area();
    // Edges may be cut off; what is written on a control lies within its inner part.
    constexpr float InnerPart = 0.7f;
    Vector3 middle = rectangle->ToWorld(Vector3(area.Centre()));
    Vector3 onScreen = camera ? camera->WorldToScreen(middle) : middle;
    auto isOutside = [room = Screen::SafeArea()](Vector3 point) {
        return point.x < room.x || point.y < room.y || point.x > room.Max().x || point.y > room.Max().y;
    };
    if (isOutside(onScreen))
        return true;
    // One that catches presses beside a window is meant to be larger than the screen.
    bool isBackdrop = area.width >= 1920;
    return !isBackdrop && std::ranges::any_of(rectangle->WorldCorners(), [&](Vector3 corner) {
        Vector3 inner = Lerp(middle, corner, InnerPart);
        return isOutside(camera ? camera->WorldToScreen(inner) : inner);
    });
}

// As high as it would be on a screen of 1280 x 720.
float HeightOf(Label& label) {
    const float pixels = Distance(OnScreen(label, Vector3(0, label.UpToDate().FontSize(), 0)), OnScreen(label, {}));
    return pixels / std::min(static_cast<float>(Screen::Width()) / 1280, static_cast<float>(Screen::Height()) / 720);
}

// Panels that are no window of their own lie directly on the canvas.
Ref<const SceneObject> WindowOf(const SceneObject& object) {
    const Ref<SceneObject> parent = object.Parent();
    return object.GetComponent<QuorrinWindow>() || !parent || parent->GetComponent<Canvas>()
               ? Ref<const SceneObject>(&object)
               : WindowOf(*parent);
}

// In the same window: a dialog may cover what lies behind it. What catches presses beside a window lies under all of
// it.
Ref<Selectable> FindCover(const Selectable& control) {
    const SceneObject& object = control.Object();
    const Ref<SceneObject> hit = Pointer::HitAt(TestClient::Place(Ref<SceneObject>(&control.Object())).Position).Object;
    const Ref<Selectable> other = hit ? hit->GetComponentInParents<Selectable>() : nullptr;
    // One without a picture holds a gamepad's place; cards may lie over each other.
    const bool isDrawn = object.GetComponentInChildren<Graphic>() && !HasOrLiesUnder<DeckCard>(object);
    if (!other || !isDrawn || other->Object().IsOrLiesUnder(object) || object.IsOrLiesUnder(other->Object()) ||
        WindowOf(other->Object()) != WindowOf(object))
        return nullptr;
    auto sizeOf = [](const SceneObject& each) {
        auto* rectangle = dynamic_cast<Rectangle*>(&each.Transform());
        return rectangle ? rectangle->Width() * rectangle->Height() : 0;
    };
    constexpr float Backdrop = 4;
    const float own = sizeOf(object), others = sizeOf(other->Object());
    return own > Backdrop * others || others > Backdrop * own ? nullptr : other;
}

// A window keeps the pointer from what lies behind it.
bool LiesBehindAWindow(const SceneObject& object, Vector2 place) {
    const Ref<SceneObject> hit = Pointer::HitAt(place).Object;
    return hit && hit->GetComponentInParents<QuorrinWindow>() && WindowOf(*hit) != WindowOf(object);
}

}  // namespace

std::string PathOf(const SceneObject& object) {
    return object.Parent() ? PathOf(*object.Parent()) + "/" + object.Name() : object.Name();
}

std::vector<std::string> FindLayoutFaults() {
    std::vector<std::string> faults;
    for (const Ref<Label>& label : SceneObject::FindAll<Label>()) {
        if (!label->IsEnabled() || label->Text().empty() || !IsInSight(label->Object()))
            continue;
        if (RunsOutOfItsBox(*label))
            faults.push_back(Format("\"{0}\" runs out of {1}", label->Text(), PathOf(label->Object())));
        if (IsCutOff(*label))
            faults.push_back(Format("\"{0}\" is cut off by the screen at {1}", label->Text(), PathOf(label->Object())));
    }
    for (const Ref<Selectable>& control : SceneObject::FindAll<Selectable>()) {
        if (control->IsInteractable() && IsInSight(control->Object()) && LeavesTheScreen(*control))
            faults.push_back(PathOf(control->Object()) + " lies outside the screen");
    }
    return faults;
}

std::vector<std::string> FindSmallTexts() {
    std::vector<std::string> faults;
    // On phones capitals are at least 1.5 mm high then. A gamepad may bring their layout to larger screens.
    const bool isPhone = PlatformUtils::IsMobilePlatform() && PlatformUtils::IsMobileLayout();
    const float leastHeight = isPhone ? 23.3f : 14;
    constexpr float Rounding = 0.1f;
    for (const Ref<Label>& label : SceneObject::FindAll<Label>()) {
        if (!label->IsEnabled() || label->Text().empty() || !IsInSight(label->Object()) ||
            HasOrLiesUnder<DeckCard>(label->Object()) || HasOrLiesUnder<Card3D>(label->Object()))
            continue;
        // What somebody writes into a field shrinks before it is cut off.
        if (label->Format().IsPlain && HasOrLiesUnder<TextField>(label->Object()))
            continue;
        if (const float height = HeightOf(*label); height < leastHeight - Rounding)
            faults.push_back(
                Format("\"{0}\" is only {1:0.0} pixels high at {2}", label->Text(), height, PathOf(label->Object())));
    }
    return faults;
}

std::vector<std::string> FindWordsUnder(const Rectangle& box) {
    std::vector<std::string> faults;
    const Rect cover = ScreenRects::Of(box);
    // The pointer looks through the box, which may take presses itself.
    CanvasGroup& group = *box.GetComponent<CanvasGroup>();
    group.SetBlocksPointer(false);
    for (const Ref<Label>& label : SceneObject::FindAll<Label>()) {
        const SceneObject& object = label->Object();
        // Of many cards and numbers, some may be covered for a while.
        if (!label->IsEnabled() || !IsInSight(object) || HasOrLiesUnder<DeckCard>(object) ||
            HasOrLiesUnder<DeckCardSmall>(object) || WindowOf(object) == WindowOf(box.Object()) ||
            std::ranges::all_of(label->Text(), [](char letter) { return letter >= '0' && letter <= '9'; }))
            continue;
        const Rect words = LettersOnScreen(*label);
        if (ScreenRects::Overlap(cover, words) && !LiesBehindAWindow(object, words.Centre()))
            faults.push_back(Format("\"{0}\" at {1}", label->Text(), PathOf(object)));
    }
    group.SetBlocksPointer(true);
    return faults;
}

std::vector<std::string> FindCoveredControls() {
    std::vector<std::string> faults;
    for (const Ref<Selectable>& control : SceneObject::FindAll<Selectable>()) {
        if (!control->IsInteractable() || !IsInSight(control->Object()) || HasOrLiesUnder<Mask>(control->Object()))
            continue;
        if (Ref<Selectable> cover = FindCover(*control))
            faults.push_back(PathOf(control->Object()) + " lies under " + PathOf(cover->Object()));
    }
    return faults;
}
