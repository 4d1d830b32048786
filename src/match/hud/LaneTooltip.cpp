#include "match/hud/LaneTooltip.h"

#include "assets/UIResourceManager.h"
#include "cards/HudPictures.h"
#include "engine/motion/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rectangle.h"
#include "ui/PlatformUtils.h"
#include "ui/controls/DynamicTextUtilities.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

DESCRIBE(LaneTooltip, _canvasGroup, _title, _description, _icon, _delayDuration, _fadeDuration);
DESCRIBE(LaneTooltipTrigger, laneTooltip);

void LaneTooltip::SetData(Ptr<LaneDisplayData> displayData) {
    _laneDisplayData = std::move(displayData);
    if (!_laneDisplayData)
        return;
    _icon->SetSprite(UIResourceManager::Instance()->invalidImageSprite);
    _imageToLoad = _laneDisplayData->Image;
}

void LaneTooltip::Show() {
    Object().SetActive(true);
    if (PlatformUtils::IsMobileLayout()) {
        // The signs stand at the edges of the board there.
        const float sign = Rectangle::Of(Object().Parent()->Transform()).AnchoredPosition().x;
        Rectangle::Of(*this).SetPivot({sign > 0 ? 0.9f : 0.1f, 0});
    }
    _title->SetKey(_laneDisplayData->TitleKey.RawKey);
    _description->SetLocalizedText(
        DynamicTextUtilities::FixupStringTags(Localized(_laneDisplayData->DescriptionKey.RawKey)));
    _canvasGroup->SetAlpha(0);
    Tween::Alpha(*_canvasGroup, 1,
                 {.From = 0, .Seconds = _fadeDuration, .Delay = _delayDuration, .Curve = Curve::EaseIn});
    if (!_imageToLoad.empty())
        StartRoutine(LoadImage());
}

Routine LaneTooltip::LoadImage() {
    co_await HudPictures::Load(_icon, _imageToLoad);
    _imageToLoad.clear();
}

void LaneTooltip::Hide() {
    Tween::StopAll(*_canvasGroup);
    Object().SetActive(false);
}
