/*
 * Shows a lane's rules beside its sign while the pointer is over it. New data only replaces the
 * rules and resets the picture; the texts, the place and the loading of the picture wait until the
 * tooltip is shown. Showing it puts it at the sign, moves it to the other side if it would cover a
 * lesson's text, and fades it in after a delay.
 */
#include "match/hud/LaneTooltip.h"

#include "assets/UIResourceManager.h"
#include "cards/ScreenRects.h"
#include "cards/UiPictures.h"
#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Rectangle.h"
#include "ui/PlatformUtils.h"
#include "ui/controls/DynamicTextUtilities.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/neighbours/Tutorial.h"

DESCRIBE(LaneTooltip, _canvasGroup, _title, _description, _icon, _delayDuration, _fadeDuration);
DESCRIBE(LaneTooltipTrigger, laneTooltip);

void LaneTooltip::SetData(Ptr<LaneDisplayData> displayData) {
    _laneDisplayData = std::move(displayData);
    if (!_laneDisplayData)
        return;
    _icon->SetSprite(UIResourceManager::Instance()->invalidImageSprite);
    // The picture on its way is that of the rules before.
    if (_imageToLoad != _laneDisplayData->Image)
        StopAllRoutines();
    _imageToLoad = _laneDisplayData->Image;
}

void LaneTooltip::Show(SceneObject& sign) {
    Object().SetActive(true);
    if (PlatformUtils::IsMobileLayout()) {
        // On phones the signs of the lanes stand at the edges of the board, so the tooltip opens towards its middle.
        const bool isOnTheRight = Rectangle::Of(sign.Transform()).AnchoredPosition().x > 0;
        Rectangle::Of(*this).SetPivot({isOnTheRight ? 0.9f : 0.1f, 0});
    }
    _title->SetKey(_laneDisplayData->TitleKey.RawKey);
    _description->SetLocalizedText(
        DynamicTextUtilities::FixupStringTags(Localized(_laneDisplayData->DescriptionKey.RawKey)));
    // The texts are set by now, because the check for a lesson measures the tooltip at its full
    // size.
    PlaceAt(sign, false);
    if (CoversLesson())
        PlaceAt(sign, true);
    // The fade begins after its delay, and until then the tooltip must not be seen.
    _canvasGroup->SetAlpha(0);
    Tween::Alpha(*_canvasGroup, 1,
                 {.From = 0, .Seconds = _fadeDuration, .Delay = _delayDuration, .Curve = Curve::EaseIn});
    // A picture is loaded at the first look, so a lane that nobody points at loads none.
    if (!_imageToLoad.empty())
        StartRoutine(LoadImage());
}

// The player has asked for it, so nothing that speaks unasked may cover it.
void LaneTooltip::PlaceAt(SceneObject& sign, bool isBelow) {
    Rectangle& rectangle = Rectangle::Of(*this);
    rectangle.SetPivot({rectangle.Pivot().x, isBelow ? 1.0f : 0.0f});
    // The stored offset counts from the sign, so the tooltip becomes its child for a moment. It
    // then moves to the canvas at the same place in the world and goes last, to be drawn over its
    // siblings.
    Object().SetParent(&sign, Placement::KeepLocal);
    Transform().SetLocalPosition(isBelow ? -_placeAtSign : _placeAtSign);
    Transform().SetLocalScale(Vector3::One);
    Object().SetParent(&Canvas::Of(sign)->Object(), Placement::KeepWorld);
    Object().SetAsLastSibling();
}

bool LaneTooltip::CoversLesson() const {
    const Ref<SceneObject> lesson = Tutorial::Get().VisibleTextbox();
    if (!lesson)
        return false;
    Rectangle& rectangle = Rectangle::Of(*this);
    // Without this the area could still be that of the texts or the pivot before.
    Layout::RebuildNow(rectangle);
    const Rect area = ScreenRects::Of(rectangle);
    return std::ranges::any_of(lesson->GetComponentsInChildren<LocalizeScrivenTelvo>(), [&](const auto& text) {
        return ScreenRects::Overlap(area, ScreenRects::Of(Rectangle::Of(*text)));
    });
}

Routine LaneTooltip::LoadImage() {
    co_await UiPictures::Load(_icon, _imageToLoad);
    // Without it, the next look tries again.
    if (_icon->Sprite() != UIResourceManager::Instance()->invalidImageSprite)
        _imageToLoad.clear();
}

void LaneTooltip::Hide() {
    // The fade may still be waiting or running when the pointer leaves.
    Tween::StopAll(*_canvasGroup);
    Object().SetActive(false);
}
