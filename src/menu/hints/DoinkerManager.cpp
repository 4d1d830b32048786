/*
 * Gives each showing or hiding of a hint a record and carries it through its life. AddStateData
 * stores the record. Activate then either ends the hint that the record names for hiding, or
 * starts ShowWhenSeen, which waits for MayAppear, puts up arrows and box, plays the voice and
 * counts down the time. Endings by time, press, confirmation or another record all go through
 * Deactivate, which takes away what was shown. Subclasses supply the arrows and follow along
 * through OnActivated, OnShown and OnEnded. LoadDoinkerAudio has to finish before a hint is shown
 * if the voice is to set its duration.
 */
#include "menu/hints/DoinkerManager.h"

#include <algorithm>

#include "assets/AssetBundleLoadOperation.h"
#include "base/Format.h"
#include "base/Log.h"
#include "base/Preferences.h"
#include "config/GameManager.h"
#include "engine/GameTime.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/sound/SoundGroup.h"
#include "engine/sound/SoundSource.h"
#include "menu/hints/DoinkerArrowManager.h"
#include "menu/hints/TutorialTextBoxManager.h"
#include "services/core/AccountWide.h"
#include "ui/PlatformUtils.h"
#include "ui/localisation/LocalizationManager.h"

// In seconds, for hints that have no loaded voice clip to set their length.
constexpr float DefaultDuration_ = 5;
// In seconds. The press that opened a screen must not end the hint that appears there.
constexpr float TextBoxClickIgnoreDuration_ = 1;

DESCRIBE(DoinkerManager) {}

void DoinkerManager::FirstFrame() {
    TutorialTextBoxManager& boxes = *TutorialTextBoxManager::Instance();
    boxes.OnClickDetected.Add(this, &DoinkerManager::HandleTextBoxClickDetected);
    boxes.OnConfirm.Add(this, &DoinkerManager::HandleTextBoxConfirmClick);
}

Ptr<DoinkerData> DoinkerManager::FindDoinker(UniqueResourceReference reference) {
    if (reference.resourceId == UniqueResourceId::InvalidResourceId_)
        return nullptr;
    return FindById(GameManager::Instance().Config->Doinkers, reference.resourceId);
}

void DoinkerManager::WarnOfUnknown(const char* operation, UniqueResourceReference show, UniqueResourceReference hide) {
    Log::Warning(Format("{0}() failed to find DoinkerData given DoinkerIdShow:{1} and DoinkerIdHide:{2}", operation,
                        show.resourceId, hide.resourceId));
}

// Counts from Activate on, so a hint that still waits for MayAppear is included although nothing
// of it is on the screen yet.
int32_t DoinkerManager::GetVisibleDoinkerCount() const {
    return static_cast<int32_t>(std::ranges::count_if(
        _doinkerStateDatas, [](const StateData& state) { return state->IsActive && state->DoinkerToShow; }));
}

// --- What the player has learnt ---

static std::string LearntKey(const std::string& hint) {
    return AccountNotes::KeyOf("Hint." + hint);
}

bool DoinkerManager::IsLearnt(const std::string& hint) {
    return Preferences::GetInt(LearntKey(hint)) != 0;
}

void DoinkerManager::SetLearnt(const std::string& hint) {
    Preferences::SetInt(LearntKey(hint), 1);
}

// --- Voices ---

Routine DoinkerManager::LoadDoinkerAudio(Ptr<DoinkerData> doinker) {
    if (!doinker || doinker->AudioReference.empty() || _doinkerAudioCreators.contains(doinker->ResourceId.Id))
        co_return;
    auto load = LocalizationManager::GetDoinkerAudio(doinker->AudioReference, 0);
    if (!load) {
        // Only some languages are spoken; the others are read.
        Log::Info(Format("Audio not found: {0}", doinker->AudioReference));
        co_return;
    }
    co_await load;
    // The copy is made before the load is released below, and hangs under this object.
    // GetDoinkerDuration later finds its clip by the same hint id.
    if (auto creator = load->GetAsset<ObjectTemplate>())
        _doinkerAudioCreators[doinker->ResourceId.Id] = SceneObject::Copy(creator, &Object());
    else
        Log::Error(Format("Audio creator object for {0} does not contain a game object", doinker->AudioReference));
    AssetBundleLoadAssetOperation::Unload(load);
}

void DoinkerManager::PlayVoice(const DoinkerData& doinker) {
    if (Ptr<SoundGroup> voice = SoundGroup::Find(doinker.AudioReference))
        voice->Play();
}

// A voice of 7.5 seconds keeps its hint for 7.5 seconds. Without a loaded voice, or with a source
// that lacks a clip, the result is 5; only the missing clip is logged, since a hint without a
// voice is normal.
float DoinkerManager::GetDoinkerDuration(const DoinkerData& doinker) const {
    auto creator = _doinkerAudioCreators.find(doinker.ResourceId.Id);
    if (creator == _doinkerAudioCreators.end())
        return DefaultDuration_;
    Ref<SoundSource> source = creator->second->GetComponentInChildren<SoundSource>();
    if (source && source->Clip())
        return source->Clip()->Length();
    if (source)
        Log::Error(
            Format("{0}.GetDoinkerDuration() doinkerData:{1}, doinkerData.AudioReference:{2}, audioSource:{3} has null "
                   "clip field. Going to use DefaultDuration_",
                   GetClass().Name(), doinker.ResourceId.UniqueName, doinker.AudioReference, source->Name()));
    return DefaultDuration_;
}

// --- Showing ---

auto DoinkerManager::AddStateData(Ptr<DoinkerData> show, Ptr<DoinkerData> hide, DoinkerClientEventType event,
                                  int32_t turn) -> StateData {
    // The list and the caller share one record, so what a caller sets on the result, such as
    // KeepActiveUntilHideTriggered, is seen by the later passes over the list.
    StateData state = _doinkerStateDatas.emplace_back(Make<DoinkerStateData>());
    state->DoinkerToShow = std::move(show);
    state->DoinkerToHide = std::move(hide);
    state->ClientEventType = event;
    state->TurnCount = turn;
    return state;
}

// Some hints only point at something.
static bool HasText(const DoinkerData& doinker) {
    return doinker.TextBoxStyle != TutorialTextBoxStyle::None && !doinker.TextBoxContentsKey.RawKey.empty();
}

Ref<TutorialTextBox> DoinkerManager::ShowTextBox(const DoinkerData& doinker) {
    // The mobile place needs both a hint that defines one and a mobile layout; otherwise the
    // common place is used on mobile too.
    const Vector2 position = doinker.HasMobileLocation && PlatformUtils::IsMobileLayout()
                                 ? Vector2(doinker.MobileTextBoxXLocation, doinker.MobileTextBoxYLocation)
                                 : Vector2(doinker.TextBoxXLocation, doinker.TextBoxYLocation);
    return TutorialTextBoxManager::Instance()->ShowTextBox(doinker.TextBoxStyle, position,
                                                           doinker.TextBoxContentsKey.RawKey);
}

void DoinkerManager::Activate(const StateData& state) {
    // A record may be activated again while it is still showing. Ending it first stops its old
    // routine and removes its arrows and box, whose ids would otherwise be mixed with the new
    // ones.
    Deactivate(*state);
    state->HasBeenActivated = true;
    OnActivated(*state);
    // A hiding record does its work at once and never becomes active itself. The match is by hint,
    // so several active records that show the same one all end.
    if (state->DoinkerToHide)
        return DeactivateAll([&](const auto& other) { return other.DoinkerToShow == state->DoinkerToHide; });

    const DoinkerData& doinker = *state->DoinkerToShow;
    // All hints share the one confirm box.
    if (doinker.TextBoxStyle == TutorialTextBoxStyle::Confirm)
        DeactivateAll([](const auto& other) { return other.ShowsConfirmBox(); });
    // Deactivate ignores records that are not active, so this must be set for a hint that is still
    // waiting to appear to be cancelled.
    state->IsActive = true;
    state->Timer = StartRoutine(ShowWhenSeen(state));
}

// What covers a hint also stops its time.
Routine DoinkerManager::ShowWhenSeen(StateData state) {
    // The routine holds its own pointer to the record, which keeps this reference valid across the
    // waits below.
    const DoinkerData& doinker = *state->DoinkerToShow;
    co_await WaitUntil([this] { return MayAppear(); });
    if (doinker.ArrowTargetType != DoinkerArrowTargetType::None)
        ShowArrows(*state);
    Ref<TutorialTextBox> box = HasText(doinker) ? ShowTextBox(doinker) : nullptr;
    if (box) {
        state->TextBoxInstanceId = box->Object().Id();
        _lastTextBoxShownTime = GameTime::Now();
    }
    OnShown(*state, box);
    PlayVoice(doinker);
    // These have no time limit. The test for the confirm box relies on TextBoxInstanceId, so it
    // has to come after the box is shown.
    if (state->KeepActiveUntilHideTriggered || state->ShowsConfirmBox())
        co_return;
    // Time under a cover is not subtracted: a hint of 5 seconds that is covered for 2 of them ends
    // after about 7.
    for (float left = GetDoinkerDuration(doinker); left > 0; co_await NextFrame())
        left -= TutorialTextBoxManager::Instance()->IsCovered() ? 0 : GameTime::Delta();
    Deactivate(*state);
}

void DoinkerManager::ShowArrow(DoinkerStateData& state, Ref<::Transform> target, DoinkerArrowDirection direction,
                               bool isInvisible) {
    DoinkerArrowManager& arrows = *DoinkerArrowManager::Instance();
    const DoinkerArrowTargetType type = state.DoinkerToShow->ArrowTargetType;
    // The arrow manager's own transform stands in, so an arrow is still requested and its id
    // recorded, but the player does not see it.
    if (!target) {
        Log::Warning(Format("{0}.ProcessDoinkerArrow needs to implement TargetTransform for TargetType:{1}",
                            GetClass().Name(), type));
        target = &arrows.Transform();
        isInvisible = true;
    }
    state.ArrowInstanceIds.push_back(arrows.ShowArrow({type, target}, direction, isInvisible));
}

// --- Ending ---

// Boxes and arrows are used again, so an ended record must forget them.
void DoinkerManager::Deactivate(DoinkerStateData& state) {
    // Clearing the flag first makes a second call do nothing, even one that comes from within
    // OnEnded. Activate sets the flag only on records with a DoinkerToShow, which is why that
    // pointer is read below without a test.
    if (!std::exchange(state.IsActive, false))
        return;
    // Records that point at the same thing share its arrow, and the first to end takes it away.
    if (auto arrows = DoinkerArrowManager::Instance()) {
        for (int32_t arrow : state.ArrowInstanceIds)
            arrows->HideArrowByInstanceId(arrow);
    }
    if (auto boxes = TutorialTextBoxManager::Instance(); boxes && state.ShowsConfirmBox())
        boxes->HideTextBoxByType(TutorialTextBoxStyle::Confirm);
    else if (boxes)
        boxes->HideTextBoxByInstanceId(state.TextBoxInstanceId);
    if (Ptr<SoundGroup> voice = SoundGroup::Find(state.DoinkerToShow->AudioReference))
        voice->Stop();
    // Runs before the ids are cleared, so a subclass can still tell which arrows and box belonged
    // to the record.
    OnEnded(state);
    state.ArrowInstanceIds.clear();
    state.TextBoxInstanceId = 0;
    // When the time has run out, this handle belongs to the very routine that made the call, so
    // the rest of the cleanup comes before it.
    state.Timer.Stop();
}

void DoinkerManager::DeactivateAll(FunctionRef<bool(const DoinkerStateData&)> isMeant) {
    // Walks the list itself, not a copy, so an OnEnded that is reached from here must not add or
    // remove records. The test also sees pending and ended records; Deactivate passes over them.
    for (const StateData& state : _doinkerStateDatas) {
        if (isMeant(*state))
            Deactivate(*state);
    }
}

void DoinkerManager::HandleTextBoxClickDetected() {
    // The time is that of the latest box of any hint. With a box shown at 10.0, a press at 10.6 is
    // ignored and one at 11.2 ends the hints chosen below.
    if (GameTime::Now() - _lastTextBoxShownTime < TextBoxClickIgnoreDuration_)
        return;
    DeactivateAll([](const DoinkerStateData& state) {
        return !state.KeepActiveUntilHideTriggered && state.TextBoxStyle() != TutorialTextBoxStyle::None &&
               state.TextBoxStyle() != TutorialTextBoxStyle::Confirm;
    });
}

void DoinkerManager::HandleTextBoxConfirmClick() {
    DeactivateAll([](const auto& state) { return state.TextBoxStyle() == TutorialTextBoxStyle::Confirm; });
    // The box that tells of a refused input has no record.
    if (TutorialTextBoxManager& boxes = *TutorialTextBoxManager::Instance(); boxes.IsConfirmTextboxVisible())
        boxes.HideTextBoxByType(TutorialTextBoxStyle::Confirm);
}
