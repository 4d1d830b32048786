/*
 * Offers up to two new quests in a window and sends the chosen one to the quest service. Offer
 * fills the window through UpdateUi, which plays the intro. A press on an entry plays the ending
 * and then reports, while the background reports a single quest at once. Report passes the hash to
 * a routine on WinManager, which hides the window, selects the quest and refreshes the list under
 * a loading screen. The displayed hashes tell how many quests are on offer, and the handle of the
 * ending keeps a second press from counting.
 */
#include "social/quests/QuestChooseWin.h"

#include <algorithm>

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "engine/Answer.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/HorizontalGroup.h"
#include "menu/hints/MenuHints.h"
#include "services/core/HTTPUtils.h"
#include "services/core/ServicesManager.h"
#include "social/quests/QuestEntry.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(QuestChooseWin, _quorrinWindow, _bkdButton, _title, _orDivider, _questEntryContainer, _questEntries,
         _questEntryIntroFx, IntroAnimEntryFadeCurve, IntroAnimSpacingDuration, IntroAnimSpacingEaseCurve,
         IntroAnimOrFadeInDuration, IntroAnimEntryFadeDuration, IntroAnimGrowDuration, IntroAnimGrowCurve,
         ExitAnimSpacingDuration, ExitAnimFadeOutDuration);

// At the closed spacing the two entries lie on top of each other.
static constexpr float ClosedSpacing = -315;
static constexpr float OpenSpacing = 50;
// Both the length of the chosen entry's pulse and the wait before a single quest is reported.
static constexpr float PulseSeconds = 0.15f;

// Takes its arguments by value, because they must outlast the waits. Exactly one path skips
// OnFailed: the quest was accepted and the new list arrived.
static Routine HandleOnQuestChoiceClicked(int32_t questTypeHash, QuestChooseWin::Listener listener) {
    if (listener.Name)
        Log::Info(
            Format("{0}.HandleOnQuestChoiceClicked() about to hide QuestChooseWin, show LoadingWin, and call service "
                   "SelectQuest with hash:{1}",
                   listener.Name, questTypeHash));
    WinManager::Instance()->HideWindow(QuestChooseWin::WindowName);
    // Lives as long as the routine, so one loading screen spans both waits and is still held when
    // OnFailed is called.
    LoadingScreenRequest loadingScreen(QuestChooseWin::WindowName);
    const Ref<Quests> quests = ServicesManager::Instance()->Quests;
    Answer<HTTPUtils::BaseResult> selected;
    quests->SelectQuest(questTypeHash, selected);
    co_await loadingScreen.For(selected);
    if (listener.Name && selected.IsGiven())
        Log::Info(Format(
            "{0}.HandleOnQuestChoiceClicked() Quest service SelectQuest callback. resultCode:{1}, questTypeHash:{2}",
            listener.Name, selected.Value().resultCode, questTypeHash));
    if (selected.IsGiven() && selected.Value().resultCode == ResultCode::Ok) {
        if (listener.OnTaken)
            listener.OnTaken(questTypeHash);
        // The list at hand still offers the choice.
        Answer<> refreshed;
        quests->Refresh(refreshed);
        co_await loadingScreen.For(refreshed);
        // An answer alone does not mean that the list arrived, so the status is asked too. If the
        // fetch failed, OnFailed follows although OnTaken was called already.
        if (refreshed.IsGiven() && quests->Status() != Quests::StatusType::FetchFailed)
            co_return;
    }
    if (listener.OnFailed)
        listener.OnFailed();
}

void QuestChooseWin::Offer(std::vector<QuestChoiceStruct> choices, Listener listener) {
    if (IsOffering(choices))
        return Log::Info(
            "QuestWin.ShowQuestChoices() QuestChooseWin is already visible, with the same quest choices. Doing "
            "nothing");
    // The choices and the listener move into the lambda, so it does not depend on the arguments of
    // Offer.
    auto fill = [choices = std::move(choices), listener = std::move(listener)](SceneObject& window) {
        auto chooser = window.GetComponent<QuestChooseWin>();
        chooser->OnQuestChoiceClicked = [listener](int32_t questTypeHash) {
            // WinManager runs the routine, since its first step hides the very window that
            // reported the choice.
            WinManager::Instance()->StartRoutine(HandleOnQuestChoiceClicked(questTypeHash, listener));
        };
        chooser->UpdateUi(choices);
    };
    WinManager::Instance()->ShowWindow(WindowName, fill, {.IsFront = true});
}

bool QuestChooseWin::IsOffering(const std::vector<QuestChoiceStruct>& choices) {
    Ref<SceneObject> window = WinManager::Instance()->GetWindow(WindowName);
    if (!window || !window->IsActive())
        return false;
    // The window shows two choices at most, so only as many are compared. With three on offer, the
    // first two must match the displayed ones in the same order; otherwise the window is filled
    // anew.
    auto offered = std::span(choices).first(std::min(choices.size(), MaxChoiceCount_));
    return std::ranges::equal(window->GetComponent<QuestChooseWin>()->_displayedChoiceHashes, offered, {}, {},
                              &QuestChoiceStruct::questTypeHash);
}

void QuestChooseWin::Created() {
    for (size_t i = 0; i < _questEntries.size(); i++) {
        // The index is captured rather than a quest, since UpdateUi may put another quest into the
        // same entry. An entry raises its click without a gamepad and its submit with one, so both
        // can lead here.
        auto choose = [this, i](QuestEntry&) { HandleOnQuestChoicePressed(i); };
        _questEntries[i]->OnQuestClicked.Add(this, choose);
        _questEntries[i]->OnGamepadSubmit.Add(this, choose);
        _questEntries[i]->OnGamepadCancel.Add(this, [this] { _bkdButton->Click(); });
    }
    _bkdButton->OnClick.Add(this, &QuestChooseWin::HandleOnBackground);
    // Cancel counts as a press on the background: it takes a single quest, and does nothing while
    // there are two.
    _quorrinWindow->CancelHandler = [this](UiEvent& event) {
        event.Use();
        _bkdButton->Click();
    };
}

// Can be called again while the window is open. Entries beyond the choices are switched off, and
// choices beyond the second are ignored.
void QuestChooseWin::UpdateUi(const std::vector<QuestChoiceStruct>& choices) {
    const size_t count = std::min(choices.size(), MaxChoiceCount_);
    // An ending still running for the last choices would otherwise report its index against the
    // new hashes.
    _ending.Stop();
    _title->SetActive(count > 1);
    _orDivider->Object().SetActive(count > 1);
    _displayedChoiceHashes.clear();
    std::vector<Ref<Selectable>> row;
    for (size_t i = 0; i < _questEntries.size(); i++) {
        QuestEntry& entry = *_questEntries[i];
        entry.Object().SetActive(i < count);
        if (i >= count)
            continue;
        _displayedChoiceHashes.push_back(choices[i].questTypeHash);
        entry.SetDataForChoice(choices[i]);
        // It may still be fading away beside the last choice.
        Tween::StopAll(*entry.GetComponent<CanvasGroup>());
        entry.GetComponent<CanvasGroup>()->SetAlpha(1);
        // Navigation covers just the entries in use, so the selection cannot move to a hidden one.
        row.push_back(entry.GetSelectable());
    }
    UiSelectableUtils::NavigateInRow(row);
    _quorrinWindow->SelectAsDefault(&_questEntries[0]->Object());
    AudioPlaybackManager::PlayFxSfxAudio("ui-questtoast", 0);
    PlayIntro();
}

int32_t QuestChooseWin::GetDisplayedChoiceAtIndex(int choiceIndex) const {
    const bool isShown = choiceIndex >= 0 && choiceIndex < GetDisplayedChoiceCount();
    return isShown ? _displayedChoiceHashes[static_cast<size_t>(choiceIndex)] : 0;
}

// A single quest grows from nothing. Two slide apart, and the divider between them fades in at the
// end of the slide.
void QuestChooseWin::PlayIntro() {
    for (const Ref<CanvasGroup>& effect : _questEntryIntroFx)
        Tween::Alpha(*effect, 0, {.From = 1, .Seconds = IntroAnimEntryFadeDuration, .Curve = IntroAnimEntryFadeCurve});
    if (_displayedChoiceHashes.size() < 2) {
        Tween::Scale(_questEntries[0]->Transform(), {1, 1, 1},
                     {.From = Vector3(), .Seconds = IntroAnimGrowDuration, .Curve = IntroAnimGrowCurve});
        return;
    }
    MoveSpacing(ClosedSpacing, OpenSpacing, IntroAnimSpacingDuration, 0);
    // The divider's fade ends together with the slide: with 0.75 and 0.25 seconds it starts after
    // 0.5. A fade longer than the slide starts at once.
    const float delay = std::max(IntroAnimSpacingDuration - IntroAnimOrFadeInDuration, 0.0f);
    // It stays invisible until its turn comes, or it would blink.
    _orDivider->SetAlpha(0);
    Tween::Alpha(*_orDivider, 1, {.From = 0, .Seconds = IntroAnimOrFadeInDuration, .Delay = delay});
}

// Stops the tween at work on the row first, or an intro cut short by a quick choice would fight
// the ending over the spacing.
void QuestChooseWin::MoveSpacing(float from, float to, float seconds, float delay) {
    Tween::StopAll(*_questEntryContainer);
    Tween::Value(*_questEntryContainer, to, [row = _questEntryContainer](float spacing) { row->SetSpacing(spacing); },
                 {.From = from, .Seconds = seconds, .Delay = delay, .Curve = IntroAnimSpacingEaseCurve});
}

void QuestChooseWin::HandleOnQuestChoicePressed(size_t index) {
    // Further presses during the ending are dropped, so the choice cannot change or be reported
    // twice.
    if (_ending.IsRunning())
        return;
    AudioPlaybackManager::PlayGenericEvent("ui_button_quest");
    _ending = StartRoutine(PlayEnding(index));
}

// Plays the ending and reports only after it, as the report leads to the window being hidden. The
// index must be that of a displayed choice.
Routine QuestChooseWin::PlayEnding(size_t chosen) {
    AnimateQuestEntryChosen(*_questEntries[chosen]);
    if (_displayedChoiceHashes.size() < 2) {
        co_await WaitSeconds(PulseSeconds);
    } else {
        // With two entries, 1 - chosen is the other one: 0 gives 1, and 1 gives 0.
        for (const Ref<CanvasGroup>& group : {_orDivider, _questEntries[1 - chosen]->GetComponent<CanvasGroup>()})
            Tween::Alpha(*group, 0, {.From = 1, .Seconds = ExitAnimFadeOutDuration});
        // The entries close up once the fade is over, so the wait below is the sum of both: 0.25 +
        // 0.75 = 1 second by default.
        MoveSpacing(OpenSpacing, ClosedSpacing, ExitAnimSpacingDuration, ExitAnimFadeOutDuration);
        co_await WaitSeconds(ExitAnimFadeOutDuration + ExitAnimSpacingDuration);
    }
    Report(chosen);
}

void QuestChooseWin::AnimateQuestEntryChosen(QuestEntry& entry) {
    ::Transform& transform = entry.Transform();
    Tween::Scale(transform, {1.1f, 1.1f, 1}, {.From = Vector3(1, 1, 1), .Seconds = PulseSeconds / 2});
    // Has no start value and is delayed by half the pulse, so it takes over where the growth ends,
    // after 0.075 seconds.
    Tween::Scale(transform, {1, 1, 1}, {.Seconds = PulseSeconds / 2, .Delay = PulseSeconds / 2});
}

// A press on the background takes the only quest on offer. Between two the player has to choose.
void QuestChooseWin::HandleOnBackground() {
    // Reports without an ending of its own. If a press on the entry has started one, that one will
    // report.
    if (_displayedChoiceHashes.size() == 1 && !_ending.IsRunning())
        Report(0);
}

void QuestChooseWin::Report(size_t index) {
    // The player chooses a quest already, and needs no hint about where quests are.
    if (auto hints = MenuHints::Instance())
        hints->ResetDoinkersByClientEventType(DoinkerClientEventType::Menu_DailyQuestTutorialStarted);
    // The index must be below the number of displayed hashes. Both callers see to that, with 0 for
    // a single quest or the index of an active entry.
    if (OnQuestChoiceClicked)
        OnQuestChoiceClicked(_displayedChoiceHashes[index]);
}
