/*
 * Shows one quest with its note, reward and progress, and turns input into events for its owner.
 * SetData and SetDataForChoice store what is shown and go through UpdateQuestDataUi, which stops
 * the entry's running routines before anything new starts. Removing a quest asks the player first,
 * then runs on WinManager, so it does not hang on the entry. Clicks count without a gamepad, and
 * submit, cancel, deselect and inspect count with one.
 */
#include "social/quests/QuestEntry.h"

#include <algorithm>

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "config/GameManager.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "engine/input/Mouse.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/LayoutElement.h"
#include "services/core/ServicesManager.h"
#include "social/quests/QuestNote.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(QuestEntry, _note, _reward, _progress, _progressBar, _flame, _progressText, _removeButton, _questButton,
         _newFx, _isExpanded, _heightWithThanks);

static void PlayToast() {
    AudioPlaybackManager::PlayFxSfxAudio("ui-questtoast", 0);
}

void QuestEntry::Created() {
    // Read before UpdateQuestDataUi can overwrite it, since a small entry returns to this height
    // when it has no thanks to show.
    _height = GetComponent<LayoutElement>()->PreferredHeight();
    _removeButton->OnClick.Add(this, &QuestEntry::AskToRemove);
    // The selection cannot land on this button. Gamepads reach it through OnCancel.
    _removeButton->SetNavigation({.Mode = NavigationMode::None});
    _questButton->OnClick.Add(this, [this] {
        // With a gamepad the press is reported by OnSubmit instead, so one press does not count
        // twice.
        if (!SettingsManager::UseGamepad())
            OnQuestClicked(*this);
    });
}

// --- What it shows ---

void QuestEntry::SetData(const QuestDescription& quest, bool allowRemoveBtn) {
    _questDisplayData = {quest.typeNameHash, quest.numAchieved, quest.numAchievedSeen};
    // Must come before ShowProgress is started, because it stops all routines of the entry.
    UpdateQuestDataUi(quest.typeNameHash, QuestReward::Of(quest), quest.numAchieved >= quest.numRequired);
    // The bar runs from what the player has seen to what is achieved now: with 1 seen, 3 achieved
    // and 5 required, from 0.2 to 0.6. A negative seen count starts at 0, but is stored unchanged
    // for IsEqualDisplayData.
    StartRoutine(ShowProgress(std::max(quest.numAchievedSeen, 0), quest.numAchieved, quest.numRequired));
    _showRemoveBtn = allowRemoveBtn && quest.isSkippable;
    RestoreRemoveBtnVisibility();
}

void QuestEntry::PlayCompletion() {
    _reward->PlayCompletion();
}

void QuestEntry::SetDataForChoice(const QuestChoiceStruct& questChoice) {
    _questDisplayData = {._typeNameHash = questChoice.questTypeHash, ._isChoice = true};
    UpdateUiExpanded(questChoice.questTypeHash, QuestReward::Of(questChoice));
}

// Does not touch the stored display data, so TypeNameHash keeps its value; SetDataForChoice sets
// it beforehand.
void QuestEntry::UpdateUiExpanded(int32_t questTypenameHash, const QuestReward& reward) {
    UpdateQuestDataUi(questTypenameHash, reward);
    _showRemoveBtn = false;
    HideRemoveBtn();
    _progress->SetActive(false);
}

void QuestEntry::UpdateQuestDataUi(int32_t questTypeHash, const QuestReward& reward, bool isComplete) {
    // A count still running for the former quest would go on writing its numbers over the new
    // ones.
    StopAllRoutines();
    if (_newFx)
        _newFx->SetActive(false);
    // The hash comes from the service and may be missing from the config. The note then shows the
    // quest as unknown, and a small entry keeps its normal height.
    const Ptr<Quest> quest = FindById(GameManager::Instance().Config->Quests, questTypeHash);
    if (quest)
        _note->Show(*quest, {.IsComplete = isComplete, .IsExpanded = _isExpanded});
    else
        _note->ShowUnknown(questTypeHash);
    // A small note tells what its giver says only when that is thanks, and is higher then.
    if (!_isExpanded) {
        const bool hasThanks = quest && isComplete;
        _note->ShowDescription(hasThanks);
        GetComponent<LayoutElement>()->SetPreferredHeight(hasThanks ? _heightWithThanks : _height);
    }
    _reward->Show(reward, questTypeHash);
}

Routine QuestEntry::ShowProgress(int32_t from, int32_t to, int32_t numRequired) {
    constexpr float Seconds = 1;
    auto show = [this, numRequired](float value, float) {
        // A requirement of 0 counts as 1 to avoid dividing by zero. The bar stops at full while
        // the text does not: 7 of 5 fills it and reads "7 / 5".
        const float part = std::min(value / static_cast<float>(std::max(numRequired, 1)), 1.0f);
        _progressBar->SetFillAmount(part);
        // Both anchors sit at the filled part of the width, so the flame follows the end of the
        // bar.
        _flame->SetAnchors({part, 0.5f}, {part, 0.5f});
        _flame->Object().SetActive(part > 0);
        _progressText->SetText(Format("{0} / {1}", static_cast<int32_t>(value), numRequired));
    };
    _progress->SetActive(true);
    // Sets the start at once, so the numbers of the former quest do not linger until the tween's
    // first step.
    show(static_cast<float>(from), 0);
    co_await AnimationUtils::TweenValue(static_cast<float>(from), static_cast<float>(to), Seconds, {.easeInOut = false},
                                        show);
}

// The entry shrinks into place while it fades in. The effect, if there is one, starts with it,
// swells to 1.1 in 0.3 seconds and settles to 1 in another 0.1, where the sound plays.
void QuestEntry::StartNewQuestAnim(float delay) {
    constexpr float Seconds = 0.4f;
    Tween::Scale(Transform(), {1, 1, 1}, {.From = Vector3(1.5f, 1.5f, 1), .Seconds = Seconds, .Delay = delay});
    // The entry stays invisible until its turn comes, or it would blink.
    GetComponent<CanvasGroup>()->SetAlpha(0);
    Tween::Alpha(*GetComponent<CanvasGroup>(), 1, {.From = 0, .Seconds = Seconds, .Delay = delay});
    if (!_newFx)
        return PlayToast();

    _newFx->SetActive(true);
    auto toBack = [effect = _newFx] { effect->SetAsFirstSibling(); };
    Ref<CanvasGroup> group = _newFx->GetComponent<CanvasGroup>();
    if (!group)
        return toBack();
    // The effect begins in front of its siblings and goes behind them when its fade is over, after
    // 0.2 of the 0.4 seconds.
    _newFx->SetAsLastSibling();
    auto settle = [effect = _newFx] {
        PlayToast();
        Tween::Scale(effect->Transform(), {1, 1, 1}, {.Seconds = Seconds / 4});
    };
    Tween::Scale(_newFx->Transform(), {1.1f, 1.1f, 1},
                 {.From = Vector3(), .Seconds = Seconds * 3 / 4, .Delay = delay, .OnEnd = settle});
    Tween::Alpha(*group, 1, {.From = 0, .Seconds = Seconds / 2, .Delay = delay, .OnEnd = toBack});
}

bool QuestEntry::IsEqualDisplayData(const QuestDescription& quest) const {
    // The flag for a choice is false here, so an entry that shows a choice never equals an active
    // quest.
    return _questDisplayData == QuestDisplayData{quest.typeNameHash, quest.numAchieved, quest.numAchievedSeen};
}

Ref<Selectable> QuestEntry::GetSelectable() const {
    return _questButton;
}

// --- Removing the quest ---

bool QuestEntry::IsPointerOnRemoveBtn() const {
    const Ref<Camera> camera = Canvas::Of(Object())->Camera();
    // Asks whether the button is meant to be shown, not whether it is active, so HideRemoveBtn
    // does not change the result.
    return _showRemoveBtn && Rectangle::Of(*_removeButton).ContainsScreenPoint(Mouse::Position(), camera.Get());
}

// Leaves _showRemoveBtn alone, so RestoreRemoveBtnVisibility can bring the button back.
void QuestEntry::HideRemoveBtn() {
    _removeButton->Object().SetActive(false);
}

void QuestEntry::RestoreRemoveBtnVisibility() {
    _removeButton->Object().SetActive(_showRemoveBtn);
}

void QuestEntry::AskToRemove() {
    // The entry may show another quest by the time the player has answered, and may be hidden before the backend has.
    auto skip = [this, hash = TypeNameHash()] { WinManager::Instance()->StartRoutine(Skip(hash, this)); };
    Notices::Ask({.TitleText = Localized("quests.dismiss.confirm.title"),
                  .TopBodyText = Localized("quests.dismiss.confirm.message"),
                  .ImageType = UIPopupWindow::GenericImageType::ReplaceQuest,
                  .AwaitsStillHands = true,
                  .ConfirmCallback = Bound(this, skip)});
}

// Static, with the hash passed in, so that it needs no living entry; the entry is just told of
// success if it still exists.
Routine QuestEntry::Skip(int32_t questTypeHash, Ref<QuestEntry> entry) {
    std::optional<LoadingScreenRequest> waiting;
    waiting.emplace("QuestEntry", LoadingScreenOptions{.HasClearBg = true});
    Answer<HTTPUtils::BaseResult> answer;
    ServicesManager::Instance()->Quests->SkipQuest(questTypeHash, answer);
    co_await waiting->For(answer);
    // The loading screen ends here rather than with the routine, before a failure notice opens.
    waiting.reset();
    // Without an answer there is neither a notice nor an event.
    if (!answer.IsGiven())
        co_return;
    if (answer.Value().resultCode != ResultCode::Ok)
        Notices::InsistOnFailure("quests.dismiss.error.title", Localized("quests.dismiss.error.message"));
    else if (entry)
        entry->OnQuestSkipped();
}

// --- Gamepads ---

void QuestEntry::OnDeselect(UiEvent&) {
    if (SettingsManager::UseGamepad())
        OnGamepadDeselect(*this);
}

void QuestEntry::OnSubmit(UiEvent&) {
    if (SettingsManager::UseGamepad())
        OnGamepadSubmit(*this);
}

void QuestEntry::OnCancel(UiEvent&) {
    if (!SettingsManager::UseGamepad())
        return;
    // Cancel means removing while the button can be used; otherwise the owner hears it, as
    // QuestChooseWin does for its background.
    if (_removeButton->IsUsable())
        AskToRemove();
    else
        OnGamepadCancel();
}

void QuestEntry::OnInspectChange(InspectEventData& event) {
    if (SettingsManager::UseGamepad())
        OnGamepadInspectChange(*this, event.IsInspecting);
}
