/*
 * Fills the choice of a story's chapters from campaign content and the player's records. The
 * panel's Show and a change of the difficulty tab lead to UpdateUi, which checks the data and the
 * master lock before UpdateActs passes a StoryPlace to the elements of the acts, and these pass
 * one per chapter to their buttons. Presses travel the other way: button, act element and panel
 * each raise their own event, so a listener on the panel learns the place pressed. UpdateActs
 * links the buttons for gamepads after the elements are filled, because the links depend on which
 * slots and store overlays are active.
 */
#include "story/episodes/EpisodeSelectPanel.h"

#include <algorithm>
#include <ranges>

#include "base/Format.h"
#include "base/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "services/features/progress/CampaignService.h"
#include "story/StoryWidgets.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/QuorrinButton.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/input/TabGroup.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/QuorrinWindow.h"

// --- A difficulty ---

DESCRIBE(CampaignDifficultyButton, _lockIcon, _toggle, _text, _textColorUnlocked, _textColorLocked);

void CampaignDifficultyButton::UpdateUI(bool isLocked) {
    _lockIcon->SetActive(isLocked);
    _text->SetColour(isLocked ? _textColorLocked : _textColorUnlocked);
    _toggle->SetInteractable(!isLocked);
}

// --- A chapter ---

DESCRIBE(EpisodeSelectButton, _episodeTitle, _episodeIcon, _eventProgressContainer, _eventProgressText,
         _eventMasterCompleteContainer, _lockOverlay, _button, _incompleteFx);

void EpisodeSelectButton::Created() {
    _button->OnClick.Add(this, [this] {
        if (!_isLocked)
            OnPressed(_place);
    });
}

void EpisodeSelectButton::SetData(const StoryPlace& place) {
    Object().SetActive(true);
    _place = place;
    // The player's record of a chapter is what unlocks it. The content itself must exist, since it
    // is dereferenced on the next line without a check.
    _isLocked = !place.UserChapter();
    const Chapter& chapter = *place.FindChapter();
    int32_t earned = 0, total = 0;
    // Starts from the lock state, so a locked chapter can't end up complete, while an unlocked one
    // without events does.
    bool isComplete = !_isLocked;
    for (const Ptr<ChapterEvent>& event : chapter.ChapterEvents) {
        const int32_t cards = place.IsMastery ? event->MasterCardRewardUiCount : event->NormalCardRewardUiCount;
        total += cards;
        // With events worth 1, 2 and 3 cards and the first two complete, earned is 3 and total is
        // 6, which shows as "3/6".
        earned += place.IsComplete(*event) ? cards : 0;
        isComplete &= place.IsComplete(*event);
    }
    _episodeTitle->SetKey((_isLocked ? chapter.DisplayNameLockedKey : chapter.DisplayNameUnlockedKey).RawKey);
    _lockOverlay->SetActive(_isLocked);
    _eventProgressContainer->SetActive(!_isLocked && !place.IsMastery);
    _eventProgressText->SetText(Format("{0}/{1}", earned, total));
    _incompleteFx->SetActive(!_isLocked && !isComplete);
    _eventMasterCompleteContainer->SetActive(isComplete && place.IsMastery);
    _button->GetComponent<QuorrinButton>()->SetClickAudioName(_isLocked ? "globalui_nodelocked" : "MouseClickBtn");
    // Buttons are reused when the difficulty or campaign changes. A load still running for the
    // former chapter could finish late and put its picture over the new one.
    _iconLoad.Stop();
    _iconLoad = StartRoutine(StoryWidgets::LoadPicture(_episodeIcon, chapter.DisplayIcon));
}

void EpisodeSelectButton::Hide() {
    // GetHighestUnlockedEpisodeButton asks for the lock and not for visibility, so an empty slot
    // has to count as locked to be passed over.
    _isLocked = true;
    Object().SetActive(false);
}

// --- An act ---

DESCRIBE(EpisodeSelectMapElement, _mapNameText, _descriptionText, _episodeButtons, _purchaseOverlay, _purchaseButton);

void EpisodeSelectMapElement::Created() {
    for (const Ref<EpisodeSelectButton>& button : _episodeButtons)
        button->OnPressed.Add(this, [this](const StoryPlace& place) { OnMapEpisodeSelected(place); });
    _purchaseButton->OnClick.Add(this, [this] { OnStorePressed(); });
}

// Needs a place whose act exists and whose campaign has a user record, as both are dereferenced.
// The panel checks the record in UpdateUi before it gets here.
void EpisodeSelectMapElement::SetData(const StoryPlace& act) {
    const Act& content = *act.FindAct();
    const bool isOwned = std::ranges::count(act.UserCampaign()->ownedActs, act.ActId) > 0;
    _mapNameText->SetKey(content.DisplayNameKey.RawKey);
    _descriptionText->SetKey(
        (isOwned ? content.DisplayDescriptionOwnedKey : content.DisplayDescriptionUnownedKey).RawKey);
    _purchaseOverlay->SetActive(!isOwned);
    // Slots beyond the act's chapters are hidden. Chapters beyond the number of slots get no
    // button.
    for (size_t i = 0; i < _episodeButtons.size(); i++) {
        if (i < content.Chapters.size())
            _episodeButtons[i]->SetData(act.At(act.ActId, content.Chapters[i]->ResourceId.Id));
        else
            _episodeButtons[i]->Hide();
    }
}

Ref<Button> EpisodeSelectMapElement::GetHighestUnlockedEpisodeButton() const {
    // Goes from the last slot to the first, so the first hit is the furthest chapter. With
    // chapters 0 and 1 unlocked out of three, it returns the button of chapter 1.
    for (const Ref<EpisodeSelectButton>& button : _episodeButtons | std::views::reverse) {
        if (!button->IsLocked() && !_purchaseOverlay->IsActiveSelf())
            return button->GetButton();
    }
    return nullptr;
}

Ref<Button> EpisodeSelectMapElement::GetButtonAtIndex(ptrdiff_t episodeIndex) const {
    // The overlay is tested before the index, so even an index out of range gives the store button
    // here. The loops in UpdateActs need their own bounds for that reason.
    if (_purchaseOverlay->IsActiveSelf())
        return _purchaseButton;
    if (episodeIndex < 0 || episodeIndex >= std::ssize(_episodeButtons) ||
        !_episodeButtons[episodeIndex]->Object().IsActiveSelf())
        return nullptr;
    return _episodeButtons[episodeIndex]->GetButton();
}

// --- All acts ---

DESCRIBE(EpisodeSelectPanel, _campaignTitle, _difficultyTabGroup, _normalDifficultyButton, _masterDifficultyButton,
         _mapElements);

void EpisodeSelectPanel::Created() {
    _difficultyTabGroup->OnTabSelected.Add(this, &EpisodeSelectPanel::HandleOnDifficultyTabSelected);
    for (const Ref<EpisodeSelectMapElement>& act : _mapElements) {
        act->OnMapEpisodeSelected.Add(this, [this](const StoryPlace& place) { OnMapEpisodeSelected(place); });
        act->OnStorePressed.Add(this, [this] { OnStorePressed(); });
    }
}

void EpisodeSelectPanel::Show(int32_t campaignId, bool isMastery, std::function<void()> onComplete) {
    _campaignId = campaignId;
    // Set before the toggle is switched on, so that a tab event caused by the toggle finds the
    // value unchanged and doesn't start a second update. That is also why UpdateUi is called
    // directly below.
    _isMasterySelected = isMastery;
    AnimationUtils::PlayStandardInAnimation(Object(), {.CompleteCallback = std::move(onComplete)});
    (isMastery ? _masterDifficultyButton : _normalDifficultyButton)->GetToggle()->SetOn(true);
    UpdateUi();
}

void EpisodeSelectPanel::Hide(bool instant) {
    AnimationUtils::PlayStandardOutAnimation(Object(), {.Immediate = instant});
}

void EpisodeSelectPanel::HandleOnDifficultyTabSelected(int tabIndex) {
    const bool isMastery = tabIndex == 1;
    // Stores the new choice and compares the old one in a single step; selecting the current tab
    // again changes nothing.
    if (std::exchange(_isMasterySelected, isMastery) != isMastery)
        UpdateUi();
}

void EpisodeSelectPanel::UpdateUi() {
    if (!CampaignService::GetUserCampaignData(_campaignId))
        return Log::Error(Format("Failed to find userCampaignData from _campaignId {0}", _campaignId));
    Ptr<Campaign> campaign = CampaignService::FindCampaign(_campaignId);
    if (!campaign)
        return Log::Error(Format("Failed to find Campaign from userCampaignData id {0}", _campaignId));

    // One act with master difficulty unlocked is enough to open the tab. A campaign without acts
    // counts as locked.
    const bool isMasterLocked = std::ranges::none_of(campaign->Acts, [this](const Ptr<Act>& act) {
        return CampaignService::IsActMasterDifficultyUnlocked(_campaignId, act->ResourceId.Id);
    });
    _normalDifficultyButton->UpdateUI(false);
    _masterDifficultyButton->UpdateUI(isMasterLocked);
    if (isMasterLocked && _isMasterySelected)
        Log::Warning(
            "EpisodeSelectPanel.UpdateUi() difficulty tab logic was refactored, _isMasterySelected should no longer be "
            "able to be true if master difficulty is locked.");
    else
        UpdateActs(*campaign);
}

void EpisodeSelectPanel::UpdateActs(const Campaign& campaign) {
    _campaignTitle->SetKey(campaign.DisplayNameKey.RawKey);
    // With 3 acts and 5 elements, shown is 3 and the last two elements are switched off. With more
    // acts than elements, the surplus acts are left out.
    const ptrdiff_t shown = std::min(std::ssize(campaign.Acts), std::ssize(_mapElements));
    for (ptrdiff_t i = 0; i < std::ssize(_mapElements); i++) {
        _mapElements[i]->Object().SetActive(i < shown);
        // Chapter 0 is a placeholder for the act as a whole; the element puts in the real chapter
        // ids through At.
        if (i < shown)
            _mapElements[i]->SetData({_campaignId, campaign.Acts[i]->ResourceId.Id, 0, _isMasterySelected});
    }

    // Gives null outside the shown acts, so the edges of the grid simply get no neighbour. A
    // chapter index of -1 is left to GetButtonAtIndex.
    auto at = [&](ptrdiff_t act, ptrdiff_t chapter) {
        return act >= 0 && act < shown ? _mapElements[act]->GetButtonAtIndex(chapter) : nullptr;
    };
    for (ptrdiff_t i = 0; i < shown; i++) {
        // Stops at the first chapter without a button, which happens when an act has more chapters
        // than slots. For an act under the store overlay, at gives the same store button for each
        // j.
        for (ptrdiff_t j = 0; j < std::ssize(campaign.Acts[i]->Chapters) && at(i, j); j++) {
            const Ref<Button> target = at(i, j), above = at(i - 1, j), below = at(i + 1, j);
            UiSelectableUtils::SetSelectableNavigation(*target, above, below, at(i, j - 1), at(i, j + 1));
            // The way to the store stands for all chapters of its act. From there it goes to the last one.
            if (above)
                UiSelectableUtils::UpdateSelectableNavigationDown(*above, target);
            if (below)
                UiSelectableUtils::UpdateSelectableNavigationUp(*below, target);
        }
        // The last act with an unlocked chapter has the final say.
        if (Ref<Button> furthest = _mapElements[i]->GetHighestUnlockedEpisodeButton())
            Object().GetComponentInParents<QuorrinWindow>()->SelectAsDefault(&furthest->Object());
    }
}
