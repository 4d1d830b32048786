#include "menu/hints/MenuOnboardingDoinkerManager.h"

#include "audio/ArenaVOManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "engine/GameTime.h"
#include "menu/hints/Guides.h"
#include "services/core/neighbours/StartUp.h"
#include "ui/controls/PressedInput.h"
#include "ui/windows/UiInputController.h"
#include "ui/windows/WinManager.h"

DESCRIBE(MenuOnboardingDoinkerManager) {}

Routine MenuOnboardingDoinkerManager::BuildRecords(std::vector<Ptr<DoinkerClientEventData>> rules) {
    co_await WaitUntil([] { return !StartUp::Get().IsIniting(); });
    for (const Ptr<DoinkerClientEventData>& rule : rules) {
        Ptr<DoinkerData> show = FindDoinker(rule->DoinkerToShow), hide = FindDoinker(rule->DoinkerToHide);
        if (!show && !hide)
            WarnOfUnknown("MenuOnboardingDoinkerManager.Init", rule->DoinkerToShow, rule->DoinkerToHide);
        co_await LoadDoinkerAudio(show);
        if (show)
            AddStateData(show, nullptr, rule->EventType, rule->TurnCount);
        if (!hide)
            continue;
        for (const StateData& state : _doinkerStateDatas)
            state->KeepActiveUntilHideTriggered |= state->DoinkerToShow == hide;
        AddStateData(nullptr, hide, rule->EventType, rule->TurnCount);
    }
    _isReady = true;
    for (DoinkerClientEventType event : std::exchange(_pendingClientEvents, {}))
        HandleOnClientEvent(event);
}

void MenuOnboardingDoinkerManager::HandleOnClientEvent(DoinkerClientEventType event,
                                                       std::initializer_list<Anchor> anchors) {
    for (const auto& [type, target] : anchors)
        _anchors[type] = target;
    if (!_isReady) {
        Log::Info(Format(
            "MenuOnboardingDoinkerManager.HandleOnClientEvent() not ready yet, adding clientEventType:{0} to pending "
            "list",
            event));
        return _pendingClientEvents.push_back(event);
    }
    // First ends the hints that this event hides, so that the next ones need not wait for them.
    for (const StateData& state : _doinkerStateDatas) {
        if (state->ClientEventType == event && state->DoinkerToHide && state->TurnCount == 0)
            End(state);
    }
    for (const StateData& state : _doinkerStateDatas) {
        if (state->ClientEventType != event)
            continue;
        // The hint is up already, but its target may have moved: the arrow is placed again.
        if (state->IsActive) {
            Activate(state);
            continue;
        }
        std::deque<StateData>& queue = state->TurnCount == 0 ? _waiting : _pendingTextBoxConfirmDoinkerDatas;
        if ((state->DoinkerToShow || state->TurnCount != 0) && std::ranges::count(queue, state) == 0)
            queue.push_back(state);
    }
    // A hint that need not wait shows at once.
    EachFrame();
}

void MenuOnboardingDoinkerManager::ShowWithDialog(DoinkerClientEventType event, std::initializer_list<Anchor> anchors) {
    DeactivateAllActiveDoinkers();
    for (const auto& [type, target] : anchors)
        _anchors[type] = target;
    for (const StateData& state : _doinkerStateDatas) {
        if (state->ClientEventType == event)
            Activate(state);
    }
}

void MenuOnboardingDoinkerManager::ShowInTurn(const std::string& hint, const Ref<::Transform>& target) {
    Ptr<DoinkerData> doinker = FindDoinker({UniqueResourceId::FromName(hint).Id});
    if (!doinker)
        return Log::Error("There is no hint " + hint);
    StartRoutine(LoadDoinkerAudio(doinker));
    _anchors[doinker->ArrowTargetType] = target;
    _waiting.push_back(AddStateData(doinker, nullptr, DoinkerClientEventType::None, 0));
}

void MenuOnboardingDoinkerManager::End(const StateData& hidingRule) {
    Activate(hidingRule);
    std::erase_if(_waiting, [&](const StateData& state) { return state->DoinkerToShow == hidingRule->DoinkerToHide; });
}

void MenuOnboardingDoinkerManager::EachFrame() {
    constexpr float Pause = 0.2f;
    // A box with a button keeps the pointer from all else, and would take the press from the button that is held.
    const bool wouldEndPress =
        !_waiting.empty() && _waiting.front()->TextBoxStyle() == TutorialTextBoxStyle::Confirm && IsMouseOrTouchHeld();
    const bool isTooEarly = DoinkerManager::HasAnyVisibleDoinkers() || wouldEndPress;
    if (isTooEarly)
        _silentUntil = GameTime::Now() + Pause;
    if (_waiting.empty() || isTooEarly || !Guides::MayHintSpeak())
        return;
    const StateData next = _waiting.front();
    // The press that ended the last hint may be opening a window, so events wait a moment. Hints that a screen shows
    // about itself need not.
    if (next->ClientEventType != DoinkerClientEventType::None && GameTime::Now() < _silentUntil)
        return;
    // Waits while something that the player has opened covers the hint's target.
    const Ref<::Transform>& target = _anchors[next->DoinkerToShow->ArrowTargetType];
    if (target && UiInputController::IsCovered(target->Object()))
        return;
    _waiting.pop_front();
    ArenaVOManager::StopCurrentAudio();
    Activate(next);
}

void MenuOnboardingDoinkerManager::HandleTextBoxConfirmClick() {
    DoinkerManager::HandleTextBoxConfirmClick();
    while (!_pendingTextBoxConfirmDoinkerDatas.empty()) {
        StateData state = _pendingTextBoxConfirmDoinkerDatas.front();
        _pendingTextBoxConfirmDoinkerDatas.pop_front();
        if (state->DoinkerToHide)
            End(state);
        else
            Activate(state);
        if (state->ShowsConfirmBox())
            return;
    }
}

void MenuOnboardingDoinkerManager::DeactivateAllActiveDoinkers() {
    _pendingClientEvents.clear();
    _pendingTextBoxConfirmDoinkerDatas.clear();
    _waiting.clear();
    DeactivateAll([](const auto&) { return true; });
}

void MenuOnboardingDoinkerManager::ResetDoinkersByClientEventType(DoinkerClientEventType event) {
    std::erase_if(_waiting, [event](const StateData& state) { return state->ClientEventType == event; });
    DeactivateAll([event](const auto& state) { return state.ClientEventType == event; });
}

void MenuOnboardingDoinkerManager::ShowArrows(DoinkerStateData& state) {
    using enum DoinkerArrowTargetType;
    const DoinkerData& doinker = *state.DoinkerToShow;
    const DoinkerArrowTargetType type = doinker.ArrowTargetType;
    // Whatever the content says, an arrow at one of these two buttons points down.
    const bool pointsDown = type == Menu_MainMenuState_ProfileButton || type == Menu_ShopButton;
    ShowArrow(state, _anchors[type], pointsDown ? DoinkerArrowDirection::Down : doinker.ArrowDirection);
}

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
