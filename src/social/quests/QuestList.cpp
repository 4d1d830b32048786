/*
 * Fills a container with one entry for each listed quest and enlarges one of them at a time
 * through a single extra copy. UpdateUi puts the former entries away, takes free or new ones from
 * two pools, hides the larger copy and rescales the list. Input reaches the list through the
 * handlers of ListenTo; TryExpandQuestEntry then enlarges a quest, and HideExpandedEntry undoes
 * it. The enlarged quest, the input that opened it and the one routine that waits on it are shared
 * state, so a new expansion first stops the old routine.
 */
#include "social/quests/QuestList.h"

#include <algorithm>

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "engine/GameTime.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/input/Mouse.h"
#include "engine/input/Touches.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Layout.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Selectable.h"
#include "menu/hints/NewPlayerQuests.h"
#include "services/core/ServicesManager.h"
#include "social/quests/QuestEntry.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/MobileUiSizer.h"
#include "ui/windows/UiInputController.h"
#include "ui/windows/WinManager.h"
#include "ui/windows/WindowUtils.h"

DESCRIBE(QuestList, _questEntryTemplate, _questEntryExpandedTemplate, _questEntryContainer, _noQuestsNotice,
         _mobileScaleCompleteMode, _mobileScaleNewMode, _mobileScaleExpanded, _greatestHeight, _allowQuestSkip,
         _showNewQuestsExpanded, _allowQuestClickCallback, _expandHoverDelay, _delayBetweenNewQuestAnimations);

// Without both flags an entry neither reacts nor catches the pointer, so a press goes to what lies
// behind it. The entry must carry a CanvasGroup.
static void SetTakesPointer(const QuestEntry& entry, bool takesPointer) {
    Ref<CanvasGroup> group = entry.GetComponent<CanvasGroup>();
    group->SetInteractable(takesPointer);
    group->SetBlocksPointer(takesPointer);
}

void QuestList::Created() {
    // Counted before the larger copy is made, so only the children that the scene itself put there
    // stay ahead of the entries.
    _questEntrySiblingIndexStart = _questEntryContainer->ChildCount();
    _expandedQuestEntry = MakeEntry(true);
    // The copy shares the container with the entries, and without this the layout would give it a
    // place among them.
    _expandedQuestEntry->GetComponent<LayoutElement>()->SetIgnoresLayout(true);
    _expandedQuestEntry->Object().SetActive(false);
    const Ref<SceneObject> shade = _expandedQuestEntry->Object().FindChild("Shade");
    shade->SetActive(PlatformUtils::IsMobileLayout());
    shade->SetAsFirstSibling();
    if (PlatformUtils::IsMobileLayout())
        CloseGapOfProgress();
}

// On phones the larger copy stands alone and hides how far the player is: its reward comes up to the note.
void QuestList::CloseGapOfProgress() {
    const SceneObject& copy = _expandedQuestEntry->Object();
    const float progress = Rectangle::Of(copy.FindChild("_progress")->Transform()).Width();
    const float rewardFromEdge = -Rectangle::Of(copy.FindChild("Reward")->Transform()).AnchoredPosition().x;
    Rectangle& whole = Rectangle::Of(copy.Transform());
    // A reward at x = -20 counts as 20 from its anchor. A copy 600 wide with a progress area of
    // 150 thus becomes 600 - 150 + 2 * 20 = 490 wide.
    whole.SetSize(Axis::Horizontal, whole.Width() - progress + 2 * rewardFromEdge);
}

void QuestList::Disabled() {
    CloseExpandedEntry();
    // Switched off outright, so it does not depend on the end of the shrinking animation that the
    // close may have started.
    if (_expandedQuestEntry)
        _expandedQuestEntry->Object().SetActive(false);
}

// --- The entries ---

bool QuestList::IsListed(const QuestDescription& quest, QuestDisplayMode mode, QuestFilterType filter) {
    if (quest.questType == "Title")
        return false;
    // With OnlyNonNPEQuests the right side is false, so a quest that IsNPEQuest accepts gives true
    // != false and is dropped.
    if (filter != QuestFilterType::All &&
        NewPlayerQuests::IsNPEQuest(quest.typeNameHash) != (filter == QuestFilterType::OnlyNPEQuests))
        return false;
    if (mode == QuestDisplayMode::OnlyQuestsThatHaveChanged)
        return QuestWin::HasUnseenProgress(quest);
    // AllQuests lists only unfinished quests here: 3 of 5 gives false == false and is listed, 5 of
    // 5 gives true == false and is not. For completed quests the results are reversed.
    return (quest.numAchieved >= quest.numRequired) == (mode == QuestDisplayMode::OnlyQuestsThatHaveCompleted);
}

void QuestList::UpdateUi(const std::vector<Ptr<QuestDescription>>& quests, QuestDisplayMode mode,
                         QuestFilterType filter) {
    // Being inactive is what makes an entry free for TakeEntry. If this came after the loop, none
    // of the old entries could be used again.
    for (const Ref<QuestEntry>& entry : std::exchange(_visibleQuestEntries, {}))
        entry->Object().SetActive(false);
    // Taken out at once, so a hash counts for one update only, even when its quest is not listed
    // in it.
    const std::vector<int32_t> newHashes = std::exchange(_newQuestHashes, {});
    const bool showsCompleted = mode == QuestDisplayMode::OnlyQuestsThatHaveCompleted;

    float delay = 0;
    for (const Ptr<QuestDescription>& quest : quests) {
        if (!IsListed(*quest, mode, filter)) {
            if (showsCompleted && quest->questType != "Title")
                Log::Info(
                    Format("QuestList.UpdateUi() questDisplayMode:OnlyQuestsThatHaveCompleted. skipping quest:{0}, "
                           "numAchieved:{1} / numRequired:{2}",
                           quest->typeName, quest->numAchieved, quest->numRequired));
            continue;
        }
        // Unfinished with negative seen progress means new: 0 of 3 with -1 seen is new, with 0
        // seen it is new only if its hash was added.
        const bool isNew = (quest->numAchieved < quest->numRequired && quest->numAchievedSeen < 0) ||
                           std::ranges::count(newHashes, quest->typeNameHash) > 0;
        const bool isPresented = isNew && _showNewQuestsExpanded && !showsCompleted;
        // A new quest that is presented large lets the pointer through, while a completed one,
        // just as large, takes it.
        Ref<QuestEntry> entry = TakeEntry(showsCompleted || isPresented, !isPresented);
        entry->SetData(*quest, _allowQuestSkip);
        if (showsCompleted)
            entry->PlayCompletion();
        // Added before use, so the first new quest waits as well: with 0.5 the delays are 0.5, 1
        // and 1.5. Among completed quests the delay stays 0.
        if (isNew && !showsCompleted)
            delay += _delayBetweenNewQuestAnimations;
        if (isNew)
            entry->StartNewQuestAnim(delay);
        // Only ever set here. Whoever lets the player go on has to clear it, as QuestWin does on a
        // press.
        IsWaitingForInput |= showsCompleted;
    }

    // Because the copy is already inactive, HideExpandedEntry below plays neither its sound nor
    // its animation.
    _expandedQuestEntry->Object().SetActive(false);
    // Who has just begun to point at a quest still gets its larger copy.
    if (_expandedSourceType != Source::PointerEnter || _expandedQuestDescription) {
        // The tap that closes the larger copy still does nothing else.
        if (!_isProcessingClickAnywhere)
            StopExpandedActions();
        // Forgets the enlarged quest, so it can be enlarged again after the fill. A hover that is
        // still counting skips this, and its routine ends by itself if its entry is gone.
        HideExpandedEntry();
    }
    if (_noQuestsNotice)
        _noQuestsNotice->SetActive(_visibleQuestEntries.empty());
    if (mode != QuestDisplayMode::AllQuests && _visibleQuestEntries.empty())
        Log::Warning(Format("QuestList.UpdateUi() shownQuestCount is 0! questDisplayMode:{0}, quests.Count:{1}", mode,
                            quests.size()));
    UpdateScale(mode);
}

// Shows a free entry, or a new one, below the others.
Ref<QuestEntry> QuestList::TakeEntry(bool isExpanded, bool takesPointer) {
    auto& pool = isExpanded ? _expandedQuestEntryPool : _questEntryPool;
    auto free = std::ranges::find_if(pool, [](const auto& entry) { return !entry->Object().IsActiveSelf(); });
    Ref<QuestEntry> entry = free != pool.end() ? *free : nullptr;
    if (!entry) {
        entry = pool.emplace_back(MakeEntry(isExpanded));
        // Only when an entry is made. A pooled one keeps its handlers, and adding them again would
        // run them twice.
        ListenTo(*entry);
    }
    AnimationUtils::FinishAnimations(*entry);
    SetTakesPointer(*entry, takesPointer);
    // Worked out before the entry joins the visible ones: after 2 fixed children and 3 shown
    // entries it gets index 5.
    entry->Object().SetSiblingIndex(_questEntrySiblingIndexStart + static_cast<int>(_visibleQuestEntries.size()));
    entry->Object().SetActive(true);

    Ref<Selectable> above = _visibleQuestEntries.empty() ? nullptr : _visibleQuestEntries.back()->GetSelectable();
    // The chain is built by hand from top to bottom. Setting it anew also drops links from the
    // entry's last use, and the entry above gets its own Up back along with its new Down.
    entry->GetSelectable()->SetNavigation({.Mode = NavigationMode::Explicit, .Up = above});
    if (above)
        above->SetNavigation(
            {.Mode = NavigationMode::Explicit, .Up = above->Navigation().Up, .Down = entry->GetSelectable()});
    _visibleQuestEntries.push_back(entry);
    return entry;
}

Ref<QuestEntry> QuestList::MakeEntry(bool isExpanded) {
    return SceneObject::Copy(isExpanded ? _questEntryExpandedTemplate : _questEntryTemplate, _questEntryContainer.Get())
        ->GetComponent<QuestEntry>();
}

void QuestList::ListenTo(QuestEntry& entry) {
    entry.OnQuestSkipped.Add(this, [this] { OnQuestSkipped(); });
    entry.OnGamepadSubmit.Add(this, [this](QuestEntry&) { OnGamepadSubmit(); });
    entry.OnGamepadCancel.Add(this, [this] { OnGamepadCancel(); });
    // The list enlarges the entry itself unless callbacks are allowed and somebody listens. While
    // the closing tap lasts, neither way does anything.
    entry.OnQuestClicked.Add(this, [this](QuestEntry& clicked) {
        if (!_allowQuestClickCallback || !OnQuestClicked.HasHandlers())
            ProcessQuestEntryClick(clicked);
        else if (!_isProcessingClickAnywhere)
            OnQuestClicked(clicked);
    });
    if (entry.IsExpanded())
        return;
    entry.OnQuestPointerEnter.Add(this, [this](QuestEntry& entered) {
        if (_expandedSourceType == Source::None && !SettingsManager::Instance()->UseTouchInput())
            TryExpandQuestEntry(entered, Source::PointerEnter);
    });
    // Leaving ends only a hover, whether it still counts or has already enlarged the quest. A
    // clicked copy stays until its closing press.
    entry.OnQuestPointerExit.Add(this, [this](QuestEntry&) {
        if (_expandedSourceType == Source::PointerEnter)
            CloseExpandedEntry();
    });
    entry.OnGamepadDeselect.Add(this, &QuestList::CloseExpandedEntry);
    entry.OnGamepadInspectChange.Add(this, [this](QuestEntry& inspected, bool isInspecting) {
        isInspecting ? TryExpandQuestEntry(inspected, Source::GamepadFocus) : CloseExpandedEntry();
    });
}

void QuestList::UpdateScale(QuestDisplayMode mode) {
    Ref<MobileUiSizer> sizer = GetComponent<MobileUiSizer>();
    if (!sizer)
        return;
    float scale = sizer->AwakeScale().x * sizer->GetActiveScale();
    if (PlatformUtils::IsMobileLayout() && mode == QuestDisplayMode::OnlyQuestsThatHaveCompleted)
        scale = _mobileScaleCompleteMode;
    else if (PlatformUtils::IsMobileLayout() && std::ranges::any_of(_visibleQuestEntries, &QuestEntry::IsExpanded))
        scale = _mobileScaleNewMode;
    if (_greatestHeight > 0) {
        Rectangle& area = Rectangle::Of(*this);
        // The entries have just changed, and the height read next must include them.
        Layout::RebuildNow(area);
        // With a limit of 900 a height of 600 caps the scale at 1.5, so 1.8 becomes 1.5; at 400
        // the cap is 2.25 and 1.8 stays. The floor of 1 prevents a division by 0 for an empty
        // area.
        scale = std::min(scale, _greatestHeight / std::max(area.Height(), 1.0f));
    }
    Transform().SetLocalScale({scale, scale, 1});
}

void QuestList::ToggleContainerTopPadding(bool usePadding) {
    if (Ref<LayoutGroup> group = _questEntryContainer->GetComponent<LayoutGroup>()) {
        Padding padding = group->Padding();
        // The bottom padding is the measure, because the former top value is lost once it has been
        // set to 0.
        padding.Top = usePadding ? padding.Bottom : 0;
        group->SetPadding(padding);
    }
}

// --- The larger copy of an entry ---

void QuestList::ProcessQuestEntryClick(QuestEntry& entry) {
    if (std::ranges::count(_visibleQuestEntries, Ref(&entry)) == 0)
        return Log::Warning(
            Format("QuestList.ProcessQuestEntryClick() called with invisible entry. hash:{0}", entry.TypeNameHash()));
    const bool isShown = _expandedQuestDescription && _expandedQuestDescription->typeNameHash == entry.TypeNameHash();
    if (!entry.IsExpanded() && !_isProcessingClickAnywhere && !isShown)
        TryExpandQuestEntry(entry, Source::Click);
}

// The source is set before ExpandQuestEntry, which reads it to decide whether the copy takes the
// pointer. A hover has to wait first, a click needs a watch for the closing press, and gamepad
// focus is ended by the entry's own events.
void QuestList::TryExpandQuestEntry(QuestEntry& entry, Source source) {
    StopExpandedActions();
    AnimationUtils::FinishAnimations(*_expandedQuestEntry);
    _expandedSourceType = source;
    if (source == Source::PointerEnter) {
        _expandedAction = StartRoutine(ExpandAfterHovering(&entry));
        return;
    }
    ExpandQuestEntry(entry);
    if (source == Source::Click)
        _expandedAction = StartRoutine(WatchForClosingClick());
}

Routine QuestList::ExpandAfterHovering(Ref<QuestEntry> entry) {
    for (float hovered = 0;; co_await NextFrame()) {
        // The list has been filled anew without it.
        if (!entry->Object().IsActive())
            co_return CloseExpandedEntry();
        const bool isOnArrow = entry->IsPointerOnRemoveBtn();
        // Time on the arrow does not count, and leaving it starts the full delay again. With 0.75
        // and frames of 0.25 seconds the quest is enlarged in the third frame.
        hovered = isOnArrow ? 0 : hovered + GameTime::Delta();
        // The larger copy would hide the arrow that replaces the quest, so it goes while the pointer rests on that.
        if (isOnArrow && _expandedQuestDescription) {
            HideExpandedEntry();
            // Hiding has reset the source to None, but this routine goes on, and the pointer's
            // exit must still recognise it as a hover to end it.
            _expandedSourceType = Source::PointerEnter;
        } else if (hovered >= _expandHoverDelay && !_expandedQuestDescription) {
            ExpandQuestEntry(*entry);
        }
    }
}

Routine QuestList::WatchForClosingClick() {
    constexpr float Pause = 0.3f;
    // Without this pause the press that opened the copy could also be taken for the one that
    // closes it.
    co_await WaitSeconds(Pause);
    // A finger that has come down meanwhile counts, too.
    co_await WaitUntil([this] {
        return UiInputController::HearsPress(*this) ||
               (Touches::Count() > 0 && !UiInputController::IsCovered(Object()));
    });
    _isProcessingClickAnywhere = true;
    // Not CloseExpandedEntry, which would stop this very routine and clear the flag while the
    // press still lasts.
    HideExpandedEntry();
    co_await WaitSeconds(Pause);
    // The press that closed the entry counts as a click only when it is let go.
    co_await WaitUntil([] { return Touches::Count() == 0 && !Mouse::IsHeld(MouseButton::Left); });
    // One more frame, so that a click raised by the release still finds the flag set.
    co_await NextFrame();
    _isProcessingClickAnywhere = false;
}

void QuestList::ExpandQuestEntry(QuestEntry& entry) {
    const auto& quests = ServicesManager::Instance()->Quests->QuestDescriptions();
    auto quest = std::ranges::find(quests, entry.TypeNameHash(), &QuestDescription::typeNameHash);
    if (quest == quests.end() || *quest == _expandedQuestDescription)
        return;
    _expandedQuestDescription = *quest;

    SceneObject& copy = _expandedQuestEntry->Object();
    copy.SetAsLastSibling();
    copy.SetActive(true);
    // By the time this runs the copy may show another quest or none, and then the arrow of this
    // entry is not covered and must stay.
    auto hideCoveredArrow = [this, entry = Ref(&entry), shown = _expandedQuestDescription] {
        if (entry && _expandedQuestDescription == shown)
            entry->HideRemoveBtn();
    };
    AnimationUtils::PlayFadeInGrowAnimation(PlaceExpandedEntry(entry), copy, hideCoveredArrow);
    _expandedQuestEntry->UpdateUiExpanded((*quest)->typeNameHash, QuestReward::Of(**quest));
    // On phones the tap that puts it back must not reach what its shade hides.
    SetTakesPointer(*_expandedQuestEntry, _expandedSourceType == Source::Click && PlatformUtils::IsMobileLayout());
    AudioPlaybackManager::PlayGenericEvent("ui_mouseover");
}

// Puts the larger copy over its quest, or on phones into the middle of the screen. Answers its scale.
Vector3 QuestList::PlaceExpandedEntry(const QuestEntry& entry) {
    ::Transform& copy = _expandedQuestEntry->Transform();
    copy.SetPosition(entry.Transform().Position());
    if (!PlatformUtils::IsMobileLayout())
        return {1, 1, 1};
    Vector3 middle = WindowUtils::GetCenteredWorldPoint();
    middle.z = copy.Position().z;
    copy.SetPosition(middle);
    constexpr float ScreenUsed = 0.94f;
    const SceneObject& root = *WinManager::Instance()->GetDynamicUiRoot();
    const Vector3 scaling = WindowUtils::GetScalingFactorToParent(_expandedQuestEntry->Object(), root);
    // On a root 1000 wide a copy of 500 may grow to 1.88, so 1.8 holds; a copy of 600 may grow
    // only to about 1.57, which then wins.
    const float most = ScreenUsed * Rectangle::Of(root.Transform()).Width() / Rectangle::Of(copy).Width();
    const float scale = std::min(_mobileScaleExpanded, most);
    // The parents' scaling is divided out, since it applies to the copy anyway: 1.8 with a factor
    // of 1.2 gives 1.5.
    return {scale / scaling.x, scale / scaling.y, 1};
}

// Also works when nothing is enlarged: the state is reset without sound or animation. It leaves
// the routine running, which both routines rely on when they call it.
void QuestList::HideExpandedEntry() {
    if (_expandedQuestEntry && _expandedQuestEntry->Object().IsActive()) {
        AudioPlaybackManager::PlayGenericEvent("ui_modal_close");
        AnimationUtils::PlayFadeOutShrinkAnimation(_expandedQuestEntry->Object());
    }
    for (const Ref<QuestEntry>& entry : _visibleQuestEntries) {
        if (entry)
            entry->RestoreRemoveBtnVisibility();
    }
    _expandedQuestDescription = nullptr;
    _expandedSourceType = Source::None;
}

void QuestList::StopExpandedActions() {
    _expandedAction.Stop();
    // The watch clears this flag only at its very end, so stopping it midway would otherwise leave
    // clicks ignored.
    _isProcessingClickAnywhere = false;
}

void QuestList::CloseExpandedEntry() {
    StopExpandedActions();
    HideExpandedEntry();
}
