/*
 * Fills the panels around the chapter row: skills, kinds of rewards, a new ally and the treasure
 * window with its items. The skills and rewards widgets remember what the last update found, so
 * TryShow can bring them back after a film without the chapter, and hides them if there was
 * nothing. Their update must therefore come before TryShow. The ally and treasure windows are
 * given their content directly by the caller.
 */
#include "story/chapters/ChapterSelectWidgets.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "story/StoryWidgets.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/StillHands.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/UIPopupWindow.h"

static void SetKeyBelow(SceneObject& line, const std::string& key) {
    // Inactive children are searched too, because the line or its label may still be switched off
    // when its text is set.
    line.GetComponentInChildren<LocalizeScrivenTelvo>(Inactive::Include)->SetKey(key);
}

// Also when it is in sight already, because it tells of another chapter then.
static void FadeInAnew(SceneObject& widget, bool hasContent) {
    if (hasContent)
        AnimationUtils::PlayFadeInAnimation(widget);
    else
        StoryWidgets::HideAtOnce(widget);
}

// --- Skills ---

DESCRIBE(ChapterSelectSkillsWidget, _skillsTexts);

void ChapterSelectSkillsWidget::UpdateUi(const Chapter& chapter) {
    const std::vector<LocalizedStringKey>& keys = chapter.SkillsTaughtKeys;
    if (keys.size() > _skillsTexts.size())
        Log::Warning(Format(
            "ChapterSelectSkillsWidget.UpdateUi() not enough _skillsTexts({0}) to show chapter.SkillsTaughtKeys({1})",
            _skillsTexts.size(), keys.size()));
    // Limited by the lines that exist: five keys with three lines show the first three, after the
    // warning above.
    _visibleSkillCount = std::min(keys.size(), _skillsTexts.size());
    // Runs over the lines and not the keys, so lines left from a chapter with more skills are
    // switched off.
    for (size_t i = 0; i < _skillsTexts.size(); i++) {
        _skillsTexts[i]->SetActive(i < _visibleSkillCount);
        if (i < _visibleSkillCount)
            SetKeyBelow(*_skillsTexts[i], keys[i].RawKey);
    }
    // Asked before TryShow, which makes the widget active. The lines therefore come in one by one
    // when the widget appears, but not when it changes from one chapter to another while in sight.
    if (!Object().IsActiveSelf())
        StoryWidgets::WriteOneByOne(_skillsTexts);
    TryShow();
}

void ChapterSelectSkillsWidget::TryShow() {
    FadeInAnew(Object(), _visibleSkillCount > 0);
}

// --- Kinds of rewards ---

DESCRIBE(ChapterSelectRewardsWidget, _cardsIcon, _goldIcon, _gemsIcon, _decksIcon, _packsIcon, _ticketIcon);

void ChapterSelectRewardsWidget::UpdatUi(const Chapter& chapter, const Ref<Selectable>& chapterSelectPlayBtn) {
    // From left to right.
    const std::pair<Ref<Selectable>, bool> icons[] = {
        {_cardsIcon, chapter.HasRewardCards}, {_goldIcon, chapter.HasRewardGold},
        {_gemsIcon, chapter.HasRewardGems},   {_decksIcon, chapter.HasRewardDecks},
        {_packsIcon, chapter.HasRewardPacks}, {_ticketIcon, chapter.HasRewardEventTicket}};
    // Rebuilt in display order on each update. TryShow and GetFirstSelectable both rely on it.
    _shownIcons.clear();
    for (const auto& [icon, isShown] : icons) {
        icon->Object().SetActive(isShown);
        if (isShown)
            _shownIcons.push_back(icon);
    }
    // The first icon is read here, so the list must not be empty. Its present target below is
    // handed to the whole row, and Left leads to the Play button.
    if (!_shownIcons.empty())
        UiSelectableUtils::NavigateInRow(
            _shownIcons, {.Down = _shownIcons.front()->Navigation().Down, .Left = chapterSelectPlayBtn});
    TryShow();
}

void ChapterSelectRewardsWidget::TryShow() {
    FadeInAnew(Object(), !_shownIcons.empty());
}

void ChapterSelectRewardsWidget::UpdateNavigationDown(const Ref<Selectable>& downSelectable) {
    // Also those that only the next chapter shows.
    for (const Ref<Selectable>& icon : {_cardsIcon, _goldIcon, _gemsIcon, _decksIcon, _packsIcon, _ticketIcon})
        UiSelectableUtils::UpdateSelectableNavigationDown(*icon, downSelectable);
}

// --- A new ally ---

DESCRIBE(ChapterSelectNewAllyWin, _bkdButton, _allyImage, _text);

void ChapterSelectNewAllyWin::Created() {
    _bkdButton->OnClick.Add(this, &ChapterSelectNewAllyWin::Hide);
}

// The text is there at once, while the picture follows when it has loaded. If it cannot be loaded,
// the image keeps what it showed before.
void ChapterSelectNewAllyWin::Show(const std::string& imagePath, const std::string& textLocKey) {
    AnimationUtils::PlayStandardInAnimation(Object());
    _text->SetKey(textLocKey);
    StartRoutine(StoryWidgets::LoadPicture(_allyImage, imagePath));
}

bool ChapterSelectNewAllyWin::HandleEscape() {
    // Escape closes the window through its button, the same way as a click, but not before
    // StillHands reports that it has been seen.
    if (_bkdButton->GetComponent<StillHands>()->HasBeenSeen())
        _bkdButton->Click();
    // Escape counts as handled even when the window stays open, so it does not reach whatever lies
    // behind.
    return true;
}

void ChapterSelectNewAllyWin::Hide() {
    AnimationUtils::PlayStandardOutAnimation(Object());
}

// --- The treasure ---

DESCRIBE(ChapterSelectRewardsWin, _rewardItemContainer, _unlockItemContainer);
DESCRIBE(ChapterSelectRewardItem, _itemType, _rewardText);

// Reward items are already in the layout and are matched by type: one without data is hidden.
// Unlock lines vary in number and are copied as needed.
void ChapterSelectRewardsWin::SetData(const std::vector<RewardItemData>& rewardItemDatas,
                                      const std::vector<std::string>& unlockLocKeys) {
    for (const auto& item : _rewardItemContainer->GetComponentsInChildren<ChapterSelectRewardItem>(Inactive::Include)) {
        const RewardItemData* data = Lists::Find(rewardItemDatas, item->ItemType(), &RewardItemData::ItemType);
        item->Object().SetActive(data != nullptr);
        if (data)
            item->SetAmount(data->Amount);
    }
    // The first line is both a line and the model for the others, so the container needs at least
    // one child. Three keys use it once and copy it twice; with no keys it is hidden.
    SceneObject& first = *_unlockItemContainer->Child(0);
    first.SetActive(!unlockLocKeys.empty());
    for (size_t i = 0; i < unlockLocKeys.size(); i++)
        SetKeyBelow(i == 0 ? first : *SceneObject::Copy(first, _unlockItemContainer.Get()), unlockLocKeys[i]);
    // Comes after the copying, so that the new lines take part in the sequence. Each needs a
    // canvas group.
    StoryWidgets::WriteOneByOne(_unlockItemContainer->Children());
}

void ChapterSelectRewardsWin::Show(UIPopupWindow& popupWindow) {
    popupWindow.SetTitleText(Localized("campaign.scenariobook.button.Signpost"));
    popupWindow.SetConfirmButtonText(Localized("common.dialog.ok"));
    popupWindow.Show(UIPopupWindow::Content{
        .Object = &Object(), .ShowCloseBtn = true, .ShowConfirmBtn = true, .ClickingBackgroundTriggersHide = true});
}

void ChapterSelectRewardItem::SetAmount(int32_t rewardAmount) {
    // The texts for each type of reward: for one piece, and for more.
    constexpr const char* Keys[][2] = {
        {"campaign.chapterSelect.rewards.card.single", "campaign.chapterSelect.rewards.card.multiple"},
        {"campaign.chapterSelect.rewards.gold", "campaign.chapterSelect.rewards.gold"},
        {"campaign.chapterSelect.rewards.gems", "campaign.chapterSelect.rewards.gems"},
        {"campaign.chapterSelect.rewards.deck.single", "campaign.chapterSelect.rewards.deck.multiple"},
        {"campaign.chapterSelect.rewards.pack.single", "campaign.chapterSelect.rewards.pack.multiple"},
        {"campaign.chapterSelect.rewards.ticket.single", "campaign.chapterSelect.rewards.ticket.multiple"}};
    // The type is used as the row, so the table must keep the order of RewardItemType, and a new
    // type needs its row at the same place. The comparison gives column 0 or 1: three packs read
    // row 4, column 1, the text for more, while an amount of 1 or less reads column 0.
    _rewardText->SetLocalizedText(Localized(Keys[static_cast<size_t>(_itemType)][rewardAmount >= 2], rewardAmount));
}
