#include "ui/windows/UiInputController.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <ranges>
#include <utility>

#include "engine/input/Keyboard.h"
#include "engine/input/Mouse.h"
#include "engine/input/Touches.h"
#include "engine/ui/Button.h"
#include "engine/ui/Selection.h"
#include "engine/ui/Toggle.h"
#include "ui/input/EventTriggers.h"
#include "ui/input/GamepadInputManager.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/loading/LoadingWin.h"
#include "ui/neighbours/Tutorial.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/DrawOrder.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(UiInputController) {}

// From the oldest on.
static std::vector<UiInputController::EscHandler*> escHandlers;

UiInputController::EscHandler::EscHandler() {
    escHandlers.push_back(this);
}

UiInputController::EscHandler::~EscHandler() {
    std::erase(escHandlers, this);
}

Ref<SceneObject> UiInputController::EscHandler::EscapeFace() const {
    auto component = dynamic_cast<const Component*>(this);
    return component ? &component->Object() : nullptr;
}

// The standard dialogs, which the window manager lends and takes back.
struct UiInputController::Dialogs : EscHandler {
    explicit Dialogs(UiInputController& controller) : Controller(controller) {}

    bool HandleEscape() override {
        return WinManager::Instance()->OnEscape([this] { Controller.OnOptions(); });
    }

    Ref<SceneObject> EscapeFace() const override {
        std::vector<Ref<SceneObject>> windows = WinManager::Instance()->GetCanvasTransform()->Children();
        auto top = std::ranges::find_if(windows.rbegin(), windows.rend(), [](const auto& window) {
            return window->IsActiveSelf() && window->template GetComponent<UIPopupWindow>();
        });
        return top == windows.rend() ? nullptr : *top;
    }

    UiInputController& Controller;
};

void UiInputController::RegisterUiRoot(SceneObject& rootUi) {
    _dialogs = std::make_unique<Dialogs>(*this);
    rootUi.AddComponent<CancelEventTrigger>()->Handler = [this](UiEvent& event) { HandleOnGamepadCancel(event); };
    auto forward = [](Move move, int step) { return [=](UiEvent& event) { HandleOnGamepadMove(event, move, step); }; };
    rootUi.AddComponent<TabLeftEventTrigger>()->Handler = forward(&MenuNavigation::MoveTab, -1);
    rootUi.AddComponent<TabRightEventTrigger>()->Handler = forward(&MenuNavigation::MoveTab, 1);
    rootUi.AddComponent<PageLeftEventTrigger>()->Handler = forward(&MenuNavigation::MovePage, -1);
    rootUi.AddComponent<PageRightEventTrigger>()->Handler = forward(&MenuNavigation::MovePage, 1);
}

// In this frame, with the mouse or a finger.
static bool WasPressed() {
    return Mouse::WentDown(MouseButton::Left) ||
           std::ranges::count(Touches::All(), TouchPhase::Began, &Touch::Phase) > 0;
}

void UiInputController::EachFrame() {
    DeselectButton();
    if (GamepadInputManager::Instance().GetActionThisFrame(GamepadInput::ActionType::Options))
        OnGamepadOptions();
    if (Keyboard::WentDown(Key::Escape) && !Selection::HasUsedEscape()) {
        if (AskEscHandlers())
            return;
        OnOptions();
    }
    const bool isReturn = Keyboard::WentDown(Key::Return) || Keyboard::WentDown(Key::KeypadEnter);
    if (isReturn && !WinManager::IsInputElementActive() && !WinManager::Instance()->OnReturn())
        OnEnter();
}

// Fields and sliders keep the selection; a pressed button or toggle shall not answer to Return later.
void UiInputController::DeselectButton() {
    if (SettingsManager::UseGamepad())
        return;
    Ref<SceneObject> selected = Selection::Current();
    const bool isNewButton = selected && selected != _lastSelectedGameObject && selected->GetComponent<Button>();
    if (isNewButton || (selected && selected->GetComponent<Toggle>() && WasPressed()))
        Selection::Clear();
    _lastSelectedGameObject = Selection::Current();
}

// --- Escape ---

namespace {

bool IsOnCanvas(const SceneObject* object) {
    Ref<SceneObject> canvas = WinManager::Instance()->GetCanvasTransform();
    return object && canvas && object->IsOrLiesUnder(*canvas);
}

bool IsAsked(const UiInputController::EscHandler& handler) {
    auto component = dynamic_cast<const Component*>(&handler);
    if (component && !component->IsActiveAndEnabled())
        return false;
    Ref<SceneObject> face = handler.EscapeFace();
    return !IsOnCanvas(face.Get()) || face->IsActive();
}

// None for what is not on the canvas, or not to be seen; that lies behind all else.
std::optional<DrawOrder::Place> VisiblePlaceOf(const SceneObject* object) {
    if (!IsOnCanvas(object) || !object->IsActive())
        return std::nullopt;
    return DrawOrder::PlaceOf(*object, WinManager::Instance()->GetCanvasTransform().Get());
}

std::optional<DrawOrder::Place> PlaceOfLoadingScreen() {
    auto screen = LoadingScreenManager::IsLoadingWinAvailable() ? LoadingScreenManager::Instance() : nullptr;
    return screen && screen->IsShown() ? VisiblePlaceOf(&screen->LoadingWin()->Object()) : std::nullopt;
}

std::vector<UiInputController::EscHandler*> FromFrontToBack() {
    std::vector<std::pair<std::optional<DrawOrder::Place>, UiInputController::EscHandler*>> seen;
    for (UiInputController::EscHandler* handler : std::views::reverse(escHandlers)) {
        if (IsAsked(*handler))
            seen.emplace_back(VisiblePlaceOf(handler->EscapeFace().Get()), handler);
    }
    std::ranges::stable_sort(seen, std::greater(), [](const auto& entry) { return entry.first; });
    auto handlers = std::views::values(seen);
    return {handlers.begin(), handlers.end()};
}

}  // namespace

bool UiInputController::AskEscHandlers() {
    const auto loadingScreen = PlaceOfLoadingScreen();
    for (EscHandler* handler : FromFrontToBack()) {
        // One that was asked may have closed others.
        if (std::ranges::count(escHandlers, handler) == 0 || !IsAsked(*handler))
            continue;
        // What lies behind the loading screen is on its way already.
        if (loadingScreen && VisiblePlaceOf(handler->EscapeFace().Get()) < loadingScreen)
            return true;
        if (handler->HandleEscape())
            return true;
    }
    return loadingScreen.has_value();
}

bool UiInputController::IsCovered(const SceneObject& object) const {
    const auto place = VisiblePlaceOf(&object);
    return place && std::ranges::any_of(FromFrontToBack(), [&](const EscHandler* handler) {
               Ref<SceneObject> face = handler->EscapeFace();
               return VisiblePlaceOf(face.Get()) > place && !face->IsOrLiesUnder(object);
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
