#include "ui/windows/UiInputController.h"

#include <algorithm>

#include "engine/input/Keyboard.h"
#include "engine/ui/Button.h"
#include "engine/ui/Selection.h"
#include "ui/input/EventTriggers.h"
#include "ui/input/GamepadInputManager.h"
#include "ui/neighbours/Tutorial.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/WinManager.h"

DESCRIBE(UiInputController) {}

UiInputController::EscHandler::~EscHandler() {
    auto manager = WinManager::Instance();
    if (auto controller = manager ? manager->GetUiInputController() : nullptr)
        controller->RemoveEscHandler(*this);
}

void UiInputController::RegisterUiRoot(SceneObject& rootUi) {
    rootUi.AddComponent<CancelEventTrigger>()->Handler = [this](UiEvent& event) { HandleOnGamepadCancel(event); };
    auto forward = [](Move move, int step) { return [=](UiEvent& event) { HandleOnGamepadMove(event, move, step); }; };
    rootUi.AddComponent<TabLeftEventTrigger>()->Handler = forward(&MenuNavigation::MoveTab, -1);
    rootUi.AddComponent<TabRightEventTrigger>()->Handler = forward(&MenuNavigation::MoveTab, 1);
    rootUi.AddComponent<PageLeftEventTrigger>()->Handler = forward(&MenuNavigation::MovePage, -1);
    rootUi.AddComponent<PageRightEventTrigger>()->Handler = forward(&MenuNavigation::MovePage, 1);
}

void UiInputController::EachFrame() {
    DeselectButton();
    if (GamepadInputManager::Instance().GetActionThisFrame(GamepadInput::ActionType::Options))
        OnGamepadOptions();
    if (Keyboard::WentDown(Key::Escape) && !Selection::HasUsedEscape()) {
        if (IsEscapeTaken())
            return;
        OnOptions();
    }
    if (Keyboard::WentDown(Key::Return) && !WinManager::IsInputElementActive())
        OnEnter();
}

// Fields and sliders keep the selection; a pressed button shall not answer to Return later.
void UiInputController::DeselectButton() {
    if (SettingsManager::UseGamepad())
        return;
    Ref<SceneObject> selected = Selection::Current();
    if (selected != _lastSelectedGameObject && selected && selected->GetComponent<Button>())
        Selection::Clear();
    _lastSelectedGameObject = Selection::Current();
}

bool UiInputController::IsEscapeTaken() {
    if (WinManager::Instance()->OnEscape([this] { OnOptions(); }))
        return true;
    if (Tutorial::Get().IsConfirmTextboxVisible()) {
        OnOptions();
        return true;
    }
    return AskEscHandlers();
}

bool UiInputController::AskEscHandlers() {
    // One that is asked may close screens, whose handlers then are no longer there.
    std::vector<EscHandler*> handlers = _escHandlers;
    return std::any_of(handlers.rbegin(), handlers.rend(), [this](EscHandler* handler) {
        return std::ranges::find(_escHandlers, handler) != _escHandlers.end() && handler->HandleEscape();
    });
}

void UiInputController::HandleOnGamepadCancel(UiEvent& event) {
    if (!SettingsManager::UseGamepad() || event.IsUsed())
        return;
    event.Use();
    if (!WinManager::Instance()->OnEscape() && !Tutorial::Get().IsConfirmTextboxVisible())
        AskEscHandlers();
}

void UiInputController::HandleOnGamepadMove(UiEvent& event, Move move, int step) {
    if (!SettingsManager::UseGamepad() || event.IsUsed())
        return;
    event.Use();
    (MenuNavigation::Get().*move)(step);
}
