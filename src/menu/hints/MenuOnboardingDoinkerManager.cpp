/*
 * Waits for start-up to finish, then turns the rules into state records, some showing a hint and
 * some ending one, which client events activate by matching `ClientEventType`. Events that come
 * earlier are queued and replayed once the records exist. A matching record is activated at once
 * when its `TurnCount` is 0; otherwise it joins a second queue that the clicks on the confirm box
 * work off. Targets for arrows are remembered by type in `_anchors`, which events and `Show` fill
 * and `ShowArrows` reads.
 */
#include "menu/hints/MenuOnboardingDoinkerManager.h"

#include "audio/ArenaVOManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "services/core/neighbours/StartUp.h"
#include "ui/windows/WinManager.h"

DESCRIBE(MenuOnboardingDoinkerManager) {}

Routine MenuOnboardingDoinkerManager::BuildRecords(std::vector<Ptr<DoinkerClientEventData>> rules) {
    co_await WaitUntil([] { return !StartUp::Get().IsIniting(); });
    for (const Ptr<DoinkerClientEventData>& rule : rules) {
        Ptr<DoinkerData> show = FindDoinker(rule->DoinkerToShow), hide = FindDoinker(rule->DoinkerToHide);
        // One side may be missing, as a rule can just show or just end a hint. The warning is for
        // a rule where neither id finds a hint.
        if (!show && !hide)
            WarnOfUnknown("MenuOnboardingDoinkerManager.Init", rule->DoinkerToShow, rule->DoinkerToHide);
        co_await LoadDoinkerAudio(show);
        if (show)
            AddStateData(show, nullptr, rule->EventType, rule->TurnCount);
        if (!hide)
            continue;
        // A hint that some rule ends must stay until that rule fires, so the records already made
        // for it are marked, including the one this rule may have added just above.
        for (const StateData& state : _doinkerStateDatas)
            state->KeepActiveUntilHideTriggered |= state->DoinkerToShow == hide;
        AddStateData(nullptr, hide, rule->EventType, rule->TurnCount);
    }
    // Must be set before the replay, or `HandleOnClientEvent` would put each event straight back
    // into the pending list. The exchange empties that list first, so the loop runs over a list of
    // its own.
    _isReady = true;
    for (DoinkerClientEventType event : std::exchange(_pendingClientEvents, {}))
        HandleOnClientEvent(event);
}

void MenuOnboardingDoinkerManager::HandleOnClientEvent(DoinkerClientEventType event,
                                                       std::initializer_list<Anchor> anchors) {
    // Done before the check for readiness, because the pending list keeps just the event. The
    // replay passes no anchors and relies on those stored here. A later target for the same type
    // replaces the earlier one.
    for (const auto& [type, target] : anchors)
        _anchors[type] = target;
    if (!_isReady) {
        Log::Info(Format(
            "MenuOnboardingDoinkerManager.HandleOnClientEvent() not ready yet, adding clientEventType:{0} to pending "
            "list",
            event));
        return _pendingClientEvents.push_back(event);
    }
    bool isAnyActive = false;
    for (const StateData& state : _doinkerStateDatas) {
        if (state->ClientEventType != event)
            continue;
        if (state->TurnCount != 0)
            _pendingTextBoxConfirmDoinkerDatas.push_back(state);
        else
            Activate(state);
        // Also a rule that only ends a hint.
        isAnyActive |= state->IsActive || (state->DoinkerToHide && state->HasBeenActivated);
    }
    if (isAnyActive)
        ArenaVOManager::StopCurrentAudio();
}

void MenuOnboardingDoinkerManager::Show(const std::string& hint, const Ref<::Transform>& target) {
    Ptr<DoinkerData> doinker = FindDoinker({UniqueResourceId::FromName(hint).Id});
    if (!doinker)
        return Log::Error("There is no hint " + hint);
    _anchors[doinker->ArrowTargetType] = target;
    _showing = StartRoutine(ShowWithVoice(doinker));
}

Routine MenuOnboardingDoinkerManager::ShowWithVoice(Ptr<DoinkerData> doinker) {
    co_await LoadDoinkerAudio(doinker);
    Activate(AddStateData(doinker, nullptr, DoinkerClientEventType::None, 0));
}

void MenuOnboardingDoinkerManager::HandleTextBoxConfirmClick() {
    DoinkerManager::HandleTextBoxConfirmClick();
    // Activates waiting records in order up to and including the first that shows a confirm box,
    // since that one needs a click of its own. With A (no confirm box), B (confirm box) and C
    // waiting, one click activates A and B, and C stays for the next click.
    while (!_pendingTextBoxConfirmDoinkerDatas.empty()) {
        // Copied, not referenced, because `pop_front` destroys the element while the record is
        // still needed.
        const StateData state = _pendingTextBoxConfirmDoinkerDatas.front();
        _pendingTextBoxConfirmDoinkerDatas.pop_front();
        Activate(state);
        if (state->ShowsConfirmBox())
            return;
    }
}

void MenuOnboardingDoinkerManager::DeactivateAllActiveDoinkers() {
    // Whatever still waits goes first: queued events, records behind a confirmation and a hint
    // whose voice is loading. Otherwise one of them could bring up a hint after this call.
    _pendingClientEvents.clear();
    _pendingTextBoxConfirmDoinkerDatas.clear();
    _showing.Stop();
    DeactivateAll([](const auto&) { return true; });
}

void MenuOnboardingDoinkerManager::ResetDoinkersByClientEventType(DoinkerClientEventType event) {
    DeactivateAll([event](const auto& state) { return state.ClientEventType == event; });
}

void MenuOnboardingDoinkerManager::ShowArrows(DoinkerStateData& state) {
    using enum DoinkerArrowTargetType;
    const DoinkerData& doinker = *state.DoinkerToShow;
    const DoinkerArrowTargetType type = doinker.ArrowTargetType;
    // The types of the board of a match, and one that no screen has a target for.
    if (type <= OpponentBoardInspectionCardSpecific || type == Menu_PlayWin_EditDeckButton)
        Log::Warning(Format("MenuOnboardingDoinkerManager.ProcessDoinkerArrow() unhandled target type:{0}", type));
    // Whatever the content says, an arrow at one of these two buttons points down.
    const bool pointsDown = type == Menu_MainMenuState_ProfileButton || type == Menu_ShopButton;
    ShowArrow(state, _anchors[type], pointsDown ? DoinkerArrowDirection::Down : doinker.ArrowDirection);
}

// `OnShown` and `OnEnded` both come here. Switching on looks among active elements; switching off
// includes inactive ones, so an element whose menu was closed meanwhile still returns to `None`.
// The first element with the wanted name is used, and a name that is not found is passed over.
void MenuOnboardingDoinkerManager::SwitchVisualElements(const DoinkerStateData& state, bool isOn) {
    const auto& wanted = state.DoinkerToShow->VisualElementData;
    if (wanted.empty() || !WinManager::Instance())
        return;
    auto elements = WinManager::Instance()->GetCanvasTransform()->GetComponentsInChildren<TutorialVisualElement>(
        isOn ? Inactive::Skip : Inactive::Include);
    for (const TutorialVisualElementData& data : wanted) {
        if (auto element = std::ranges::find(elements, data.ElementName, &Component::Name); element != elements.end())
            (*element)->SetMode(isOn ? data.Mode : TutorialVisualElementMode::None);
    }
}
