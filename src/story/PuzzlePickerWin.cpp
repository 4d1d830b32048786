/*
 * Offers the acts of one campaign as panels, each to be played or bought, depending on whether the
 * player has a record of the act. PuzzlePickerWin::Show finds the campaign, pairs each act with
 * its record and fills a panel, which is made on first need and reused later. A press goes from
 * the panel to the window, which stores campaign and act in StoryState before it raises its own
 * OnPuzzlePicked, so listeners find the choice there.
 */
#include "story/PuzzlePickerWin.h"

#include <algorithm>

#include "assets/UIResourceManager.h"
#include "base/Format.h"
#include "base/Lists.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "services/features/progress/CampaignService.h"
#include "story/StoryCaption.h"
#include "story/StoryState.h"
#include "story/StoryWidgets.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UIPopupWindow.h"

// Both numbers count only events that pass IsMatch. The total comes from the act and the solved
// ones from the player's records, so an act with five such events, three of them complete, ends in
// "(3/5)".
static std::string DescribeProgress(const Act& act, const IUserActData& progress) {
    int solved = 0, available = 0;
    for (const Ptr<Chapter>& chapter : act.Chapters)
        available += static_cast<int>(std::ranges::count_if(chapter->ChapterEvents, &IsMatch));
    for (const IUserChapterData& reached : progress.chapterData) {
        Ptr<Chapter> chapter = FindById(act.Chapters, reached.chapterId);
        for (const IUserChapterEventData& record : reached.chapterEventData) {
            // Records of a chapter or an event that the act doesn't contain find nothing and add
            // nothing.
            Ptr<ChapterEvent> event = chapter ? FindById(chapter->ChapterEvents, record.chapterEventId) : nullptr;
            solved += event && record.isComplete && IsMatch(event);
        }
    }
    return Format("{0} ({1}/{2})", Localized("common.dialog.play"), solved, available);
}

DESCRIBE(PuzzlePickerElement, _button, _titleText, _descriptionText, _bottomText, _actImage, _action);

void PuzzlePickerElement::Created() {
    _button->OnClick.Add(this, [this] { OnPuzzlePicked(_actId); });
}

void PuzzlePickerElement::Show(const Act& actContent, const IUserActData* userActData) {
    _actId = actContent.ResourceId.Id;
    Object().SetActive(true);
    _titleText->SetKey(actContent.DisplayNameKey.RawKey);
    _descriptionText->SetKey(
        (userActData ? actContent.DisplayDescriptionOwnedKey : actContent.DisplayDescriptionUnownedKey).RawKey);
    _bottomText->SetLocalizedText(userActData ? DescribeProgress(actContent, *userActData)
                                              : Localized("stories.select.button.buy"));
    _action->SetGold(userActData != nullptr);
    // Stays when the act has no picture.
    _actImage->SetSprite(UIResourceManager::Instance()->invalidImageSprite);
    // Under a hidden parent the panel can still be inactive; then no picture is loaded.
    if (Object().IsActive() && !actContent.DisplayIcon.empty())
        StartRoutine(StoryWidgets::LoadPicture(_actImage, actContent.DisplayIcon));
}

DESCRIBE(PuzzlePickerWin, _puzzlePanelsContainer);

void PuzzlePickerWin::Show(const Ptr<IUserCampaignData>& userCampaignData) {
    // A second call while the window is open only refreshes the panels, without playing the
    // animation again.
    if (!Object().IsActiveSelf())
        AnimationUtils::PlayStandardInAnimation(Object());
    // Panels left over from a campaign with more acts stay hidden, since only those filled below
    // switch themselves on again.
    for (const Ref<SceneObject>& panel : _puzzlePanelsContainer->Children())
        panel->SetActive(false);
    Ptr<Campaign> campaign = CampaignService::FindCampaign(userCampaignData->campaignId);
    if (!campaign) {
        Notices::Insist(
            {.TitleText = Localized("error.generic.title"),
             .TopBodyText = Localized("puzzlePicker.error.campaignFindFail", userCampaignData->campaignId)});
        return OnPuzzleCancel();
    }
    _campaignId = campaign->ResourceId.Id;
    const std::vector<IUserActData>& records = userCampaignData->actData;
    for (size_t i = 0; i < campaign->Acts.size(); i++) {
        const Act& act = *campaign->Acts[i];
        ElementAt(i).Show(act, Lists::Find(records, act.ResourceId.Id, &IUserActData::actId));
    }
}

void PuzzlePickerWin::Hide() {
    AnimationUtils::PlayStandardOutAnimation(Object());
}

PuzzlePickerElement& PuzzlePickerWin::ElementAt(size_t index) {
    // Adds at most one panel a call, so indexes have to be asked for in order from 0, as Show
    // does. The event is hooked up only when a panel is made, so reuse doesn't raise it twice.
    if (index == _puzzlePickerElements.size()) {
        Ref<SceneObject> first = _puzzlePanelsContainer->Child(0);
        Ref<SceneObject> panel = index == 0 ? first : SceneObject::Copy(*first, _puzzlePanelsContainer.Get());
        _puzzlePickerElements.push_back(panel->GetComponent<PuzzlePickerElement>());
        _puzzlePickerElements.back()->OnPuzzlePicked.Add(this, &PuzzlePickerWin::HandleOnPuzzlePicked);
    }
    return *_puzzlePickerElements[index];
}

void PuzzlePickerWin::HandleOnPuzzlePicked(int32_t puzzleActId) {
    StoryState::SetSelectedCampaignId(_campaignId);
    StoryState::SetSelectedActId(puzzleActId);
    OnPuzzlePicked(_campaignId, puzzleActId);
}
