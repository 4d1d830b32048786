/*
 * Shows one chapter in the row and turns clicks and gamepad focus on it into events. UpdateUI
 * fills it: it stores the chapter id, picks which of the looks is active, sets the toggle silently
 * and starts loading the picture. Later clicks on the toggle or the treasure send out the stored
 * id. GetSelectable reads the look back from the active objects, so it depends on UpdateUI having
 * run.
 */
#include "story/chapters/ChapterSelectIcon.h"

#include "assets/UIResourceManager.h"
#include "engine/Bound.h"
#include "engine/CoroutineHandler.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "services/features/progress/StoryPlace.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/QuorrinButton.h"
#include "ui/controls/TooltipManager.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/input/EventTriggers.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(ChapterSelectIcon, AnimateSelectedDelaySec, AnimateSelectedDurationSec, SelectedSizeDelta, _lockedImage,
         _treasureButton, _completedImage, _toggleContainer, _chapterToggle, _chapterImage, _bossImage, _bossContainer,
         _roadLamps);

void ChapterSelectIcon::Created() {
    // Each look has its own selectable object, and since the look can change with every update,
    // all of them are wired once here.
    for (SceneObject* control :
         {_lockedImage.Get(), _bossContainer.Get(), &_treasureButton->Object(), &_chapterToggle->Object()})
        ListenForFocus(*control);
    _chapterToggle->OnValueChanged.Add(this, &ChapterSelectIcon::HandleOnToggleValueChanged);
    _treasureButton->OnClick.Add(this, [this] { OnTreasureClicked(_chapterId); });
}

void ChapterSelectIcon::ListenForFocus(SceneObject& control) {
    control.AddComponent<SelectEventTrigger>()->Handler =
        [this, selectable = control.GetComponent<Selectable>()](UiEvent& event) {
            event.Use();
            // Focus also moves with mouse and keyboard, so it is passed on only while a gamepad is
            // in use.
            if (SettingsManager::UseGamepad())
                OnGamepadNavigationSelected(selectable);
        };
    control.AddComponent<DeselectEventTrigger>()->Handler = [](UiEvent&) {
        if (Ref<TooltipManager> tooltips = TooltipManager::Instance())
            tooltips->HideTooltip();
    };
}

void ChapterSelectIcon::UpdateUI(const Chapter& chapter, const Look& look, const std::string& tooltipKey) {
    AnimationUtils::PlayFadeInAnimation(Object());
    // True when this icon showed the same chapter locked and it is now open. It must be worked out
    // before the id and the lamps are overwritten below; an icon that is reused for another
    // chapter does not play the opening.
    const bool hasOpened =
        _chapterId == chapter.ResourceId.Id && !look.IsLocked && !_roadLamps->Object().IsActiveSelf();
    _chapterId = chapter.ResourceId.Id;
    _roadLamps->Object().SetActive(!look.IsLocked);
    if (hasOpened)
        _roadLamps->Play("LightUp");
    GetComponent<TooltipTrigger>()->SetLocKeys({tooltipKey});
    ShowKind(chapter, look);
    // Silent, so that filling the row does not raise OnSelected. The handler is skipped too, which
    // is why the size is set by hand on the next line.
    _chapterToggle->SetOnSilently(look.IsSelected);
    UpdateSelectedState(look.IsSelected, true);
    LoadPicture(chapter.DisplayIcon);
}

// Shows the chapter as a medal, a boss, a treasure or a plain lock.
void ChapterSelectIcon::ShowKind(const Chapter& chapter, const Look& look) {
    // A locked chapter with UseTreasureLockedIcon is a boss if it has a match and a treasure if
    // not; without that flag it is a plain lock. A dummy treasure icon is a treasure in either
    // case.
    const bool isSpecial = look.IsLocked && !look.IsDummyTreasureIcon && chapter.UseTreasureLockedIcon;
    const bool isBoss = isSpecial && HasMatch(chapter);
    const bool isTreasure = look.IsDummyTreasureIcon || (isSpecial && !isBoss);
    _toggleContainer->Object().SetActive(!look.IsLocked);
    _completedImage->SetActive(!look.IsLocked && look.IsCompleted);
    _bossContainer->SetActive(isBoss);
    _treasureButton->Object().SetActive(isTreasure);
    _lockedImage->SetActive(look.IsLocked && !isBoss && !isTreasure);

    QuorrinButton& treasure = *_treasureButton->GetComponent<QuorrinButton>();
    // The dummy treasure sounds like a normal button. A locked chapter that merely looks like a
    // treasure is silent on hover and gives the locked sound on a click.
    treasure.SetHoverAudioName(look.IsDummyTreasureIcon ? "MouseOverBtn" : "");
    treasure.SetClickAudioName(look.IsDummyTreasureIcon ? "MouseClickBtn" : "globalui_nodelocked");
}

void ChapterSelectIcon::LoadPicture(const std::string& path) {
    auto show = [this](const Asset<Sprite>& sprite) {
        if (!sprite)
            return;
        // Both images get the sprite, so the picture is right whether the chapter shows as a medal
        // or a boss.
        _chapterImage->SetSprite(sprite);
        _bossImage->SetSprite(sprite);
    };
    // Ends the load for the former chapter, whose picture could otherwise arrive late and replace
    // the new one.
    _loadImageRoutine.Stop();
    // Loads outside of this component, whose routines would stop when the row is switched off for a film.
    _loadImageRoutine = CoroutineHandler::Start(UIResourceManager::RequestImageSprite(path, Bound(this, show)));
}

Ref<Selectable> ChapterSelectIcon::GetSelectable() const {
    // The toggle is the answer when none of these is active, which is the look of an open chapter.
    for (SceneObject* look : {&_treasureButton->Object(), _lockedImage.Get(), _bossContainer.Get()}) {
        if (look->IsActiveSelf())
            return look->GetComponent<Selectable>();
    }
    return _chapterToggle;
}

// Switching off arrives here as well, also through Deselect(). It shrinks the icon but raises no
// event.
void ChapterSelectIcon::HandleOnToggleValueChanged(bool isOn) {
    UpdateSelectedState(isOn, false);
    if (!isOn)
        return;
    TooltipManager::Instance()->HideTooltip();
    OnSelected(_chapterId);
}

void ChapterSelectIcon::UpdateSelectedState(bool selected, bool isImmediate) {
    // With the default of 20, an unselected icon gets a size delta of -20 on both axes and a
    // selected one 0, its full size.
    const float delta = selected ? 0 : -SelectedSizeDelta;
    // A resize still under way would go on changing the size set below.
    Tween::StopAll(*_toggleContainer);
    if (isImmediate)
        _toggleContainer->SetSizeDelta({delta, delta});
    else
        Tween::SizeDelta(*_toggleContainer, {delta, delta},
                         {.Seconds = AnimateSelectedDurationSec, .Delay = AnimateSelectedDelaySec});
    // The selected toggle takes no clicks, so the player cannot switch it off and leave the row
    // without a selection.
    _chapterToggle->SetInteractable(!selected);
}
