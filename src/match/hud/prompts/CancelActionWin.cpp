/*
 * Shows a prompt in one of two layouts, a fixed one or a small one beside a card, and reports a
 * press on cancel once through a callback. Show picks the layout and stores the callback, which
 * both cancel buttons reach through the same handler. While the small layout is up,
 * SetSmallPosition keeps it within this window's area and MakeWayFor fades it while a card lies
 * under it. Texts go to both layouts, so they need not be set again when the layout changes.
 */
#include "match/hud/prompts/CancelActionWin.h"

#include <algorithm>

#include "cards/Card3D.h"
#include "cards/CardLooks.h"
#include "cards/ScreenRects.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Rectangle.h"
#include "match/hud/AlphaStep.h"
#include "ui/controls/StillHands.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

// By CardRelativeEdgePosition.
static constexpr Vector2 Pivots[] = {{0.5f, 1}, {1, 0.5f}, {0.5f, 0}, {0, 0.5f}, {0.5f, 0.5f}};

DESCRIBE(CancelActionWin, FullLayout, SmallLayout, _cancelButtonFull, _cancelButtonSmall, _localizedText,
         _localizedSmallText);

void CancelActionWin::Created() {
    _cancelButtonFull->OnClick.Add(this, &CancelActionWin::HandleOnCancelPressed);
    _cancelButtonSmall->OnClick.Add(this, &CancelActionWin::HandleOnCancelPressed);
}

void CancelActionWin::Show(CancelLayout layout, bool showCancel, std::function<void()> onCancel) {
    _onCancel = std::move(onCancel);
    FullLayout->SetActive(layout == CancelLayout::Full);
    SmallLayout->SetActive(layout == CancelLayout::Small);
    _cancelButtonFull->Object().SetActive(showCancel);
    _cancelButtonSmall->Object().SetActive(showCancel);
}

void CancelActionWin::Hide() {
    FullLayout->SetActive(false);
    SmallLayout->SetActive(false);
}

bool CancelActionWin::IsShowing() const {
    return FullLayout->IsActive() || SmallLayout->IsActive();
}

// The pivot has to be set first, because the small window's area is measured from it and the
// limits below depend on that area.
void CancelActionWin::SetSmallPosition(const Vector3& position, CardRelativeEdgePosition windowPivot) {
    Rectangle& small = Rectangle::Of(SmallLayout->Transform());
    const Rectangle& room = Rectangle::Of(*this);
    small.SetPivot(Pivots[static_cast<size_t>(windowPivot)]);
    const Camera* camera = Canvas::Of(Object())->Camera().Get();
    const Vector2 wanted = room.ScreenToLocal(Vector2(camera->WorldToScreen(position)), camera).value_or(Vector2());
    // Beside a card at the edge of the board, the whole window must still be seen.
    const Vector2 least = room.Area().Min() - small.Area().Min();
    // With a room from -500 to 500 and a small window 200 wide whose pivot is at its right edge,
    // the area runs from -200 to 0. So x may go from -300 to 500, and a wanted 600 becomes 500. If
    // the window were larger than the room, the lower limit would win.
    const Vector2 most = room.Area().Max() - small.Area().Max();
    const Vector3 place{std::max(least.x, std::min(wanted.x, most.x)), std::max(least.y, std::min(wanted.y, most.y))};
    // It follows a creature that lands, and may come to lie where a quick player takes the next card.
    constexpr float SlowestStep = 5;
    // The step is measured before the window moves; afterwards the distance would be 0.
    if (Distance(small.LocalPosition(), place) > SlowestStep)
        _cancelButtonSmall->GetComponent<StillHands>()->Await();
    small.SetLocalPosition(place);
}

void CancelActionWin::MakeWayFor(const Card3D* card) {
    CanvasGroup& small = *SmallLayout->GetComponent<CanvasGroup>();
    const std::optional<Rect> area = card ? ScreenRects::Of(*card->CardUI->CardBaseMeshRenderer) : std::nullopt;
    // Without a card, or when the card has no area on the screen, the target is 1, so the window
    // fades back in.
    StepTowardsAlpha(small, area && ScreenRects::Overlap(*area, ScreenRects::Of(Rectangle::Of(small))) ? 0 : 1);
    // Another finger must not press what can't be seen.
    small.SetBlocksPointer(small.Alpha() > 0);
}

void CancelActionWin::SetTextKey(const std::string& key) {
    _localizedText->SetKey(key);
    _localizedSmallText->SetKey(key);
}

void CancelActionWin::SetText(const std::string& localizedText) {
    _localizedText->SetLocalizedText(localizedText);
    _localizedSmallText->SetLocalizedText(localizedText);
}

void CancelActionWin::HandleOnCancelPressed() {
    if (!_onCancel)
        return;
    // Hiding comes before the callback, so a callback that calls Show again leaves its new prompt
    // visible.
    Hide();
    // The member is emptied before the call: a second press finds nothing to run, and a new
    // callback stored during the call is kept.
    std::exchange(_onCancel, nullptr)();
}
